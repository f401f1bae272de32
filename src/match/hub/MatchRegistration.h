#pragma once
#include "engine/describe/Node.h"
#include "match/hub/MatchServer.h"
#include <map>

namespace tarnwick
{

struct BackendAnswer;

/// Registers this server's match with the backend while it lasts, so that players can find it, and looks up the
/// identity of players who join. Ends the match when nobody is left. If the backend does not respond, the match
/// continues.
class MatchRegistration
{
public:
    explicit MatchRegistration(MultiplayerMatchManager& match);

    /// Checks a ticket that admits the player to this server once.
    static void Identify(const ConnectProtocolToken& token, const MatchServerSettings::Introduction& whenKnown);
    void OnConnected(const PlayerIdentity& identity);
    /// The code by which friends find a private match; empty for a public one.
    const std::string& GetMatchID() const { return _matchID; }
    void OnFrame();
    /// Called when the session ends.
    void OnShutdown();
    /// Records a victory in Last Bot Standing.
    void AddWin(const std::string& playFabID);

private:
    void onReported(const BackendAnswer& answer);
    void readWins();
    void sendWins();
    void drawMatchID();
    void endWhenDone(bool isAnybodyThere);
    std::map<std::string, std::string> tags(const std::vector<std::string>& there) const;

    MultiplayerMatchManager& _match;
    std::string _matchID;
    std::string _reported;
    bool _isReporting = false, _isUnheard = false;
    double _nextLook = 0, _nextReport = 0, _started, _lastPlayed;
    bool _hasAnybodyCome = false;
    /// A victory that the backend has not confirmed yet. It is also stored in a file, so that a later program can
    /// report it.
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
