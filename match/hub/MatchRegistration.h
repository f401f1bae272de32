#pragma once
#include "engine/describe/Node.h"
#include "match/hub/MatchServer.h"
#include <map>

namespace tarnwick
{

struct BackendAnswer;

/// Tells the backend of this server's match for as long as it lasts, so that players find it, and asks who they are
/// that come. The match ends when nobody is there. A backend that does not answer ends nothing.
class MatchRegistration
{
public:
    explicit MatchRegistration(MultiplayerMatchManager& match);

    /// By a ticket that opens this server once.
    static void Identify(const ConnectProtocolToken& token, const MatchServerSettings::Introduction& whenKnown);
    void OnConnected(Connection& connection, const PlayerIdentity& identity);
    void OnFrame();
    /// The session ends.
    void OnShutdown();
    /// Last bot standing: he has won.
    void AddWin(const std::string& playFabID);

private:
    void onReported(const BackendAnswer& answer);
    void readWins();
    void sendWins();
    void drawMatchID();
    void sendMatchIDToHost() const;
    void endWhenDone(bool isAnybodyThere);
    std::map<std::string, std::string> tags(const std::vector<std::string>& there) const;

    MultiplayerMatchManager& _match;
    /// By which friends find a private match; empty for a public one.
    std::string _matchID;
    Ref<Connection> _host;
    /// By each player who has come.
    std::map<std::string, std::vector<std::string>> _blocked;
    std::string _reported;
    bool _isReporting = false, _isUnheard = false;
    double _nextLook = 0, _nextReport = 0, _started, _lastPlayed;
    bool _hasAnybodyCome = false;
    /// A victory that the backend has not confirmed. It lies in a file too, for the next program.
    struct Win
    {
        std::string File;
        Node Report;
    };
    std::vector<Win> _wins;
    bool _isSendingWin = false;
    double _nextWin = 0;
};

} // namespace tarnwick
