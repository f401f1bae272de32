#pragma once
#include <string>

namespace tarnwick
{

/// What lower folders ask of the challenge manager. Ask through Neighbour<Challenges>(); without one there are none.
class Challenges
{
public:
    virtual ~Challenges() = default;
    /// It draws levels from the endless mode's, until the player loses.
    virtual bool IsChallengeEndless(const std::string& /*challengeID*/) const { return false; }
    virtual bool IsCurrentChallengeEndless() const { return false; }
    /// Whoever kills the player becomes the player.
    virtual bool CurrentChallengeTransfersConsciousnessToKiller() const { return false; }
    virtual int GetNumStartMindTransfersForCurrentChallenge() const { return 0; }
};

} // namespace tarnwick
