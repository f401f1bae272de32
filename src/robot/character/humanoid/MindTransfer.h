#pragma once
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// Moves a mind into another body: its player's, or that of the story's second human.
class MindTransfer : public Faculty
{
public:
    using Faculty::Faculty;

    /// Where the story allows it, a key moves its player into their ally.
    void Execute(const CommandStep& step);
    /// Called when it dies. The mind in it moves on if that is allowed. Otherwise the player stays to watch.
    void OnDeath(Character* killer);

    // Called on the old body.
    void TransferTo(FirstPersonMover& target);

    // Called on the new body.
    void OnArrived();
    void BecomeSecondHuman();
    void MatchPlayer();

private:
    /// Can be null.
    FirstPersonMover* findTarget(Character* killer) const;
    void moveSecondHumanOn(Character* killer);
    void movePlayerOn(Character* killer);
};

} // namespace tarnwick
