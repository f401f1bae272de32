#pragma once
#include <set>
#include <string>

namespace tarnwick
{

/// Collects on the server which players want to play again after a match. Players who have left do not count.
class Rematch
{
public:
    void Want(const std::string& playFabID);
    void Clear() { _players.clear(); }

    bool DoAllWantIt() const;
    /// True if all players want it. Half of them are enough if the others have had time to decide, or if the match ends
    /// now. So idle players do not end it for everybody.
    bool IsDue(bool isTimeUp) const;

private:
    std::set<std::string> _players;
    /// The time of the first request.
    double _since = 0;
};

} // namespace tarnwick
