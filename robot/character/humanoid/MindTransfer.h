#pragma once
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// The flight of a mind into another body: its player's, or that of the story's second human.
class MindTransfer : public Faculty
{
public:
    using Faculty::Faculty;

    /// Where the story allows it, a key takes its player into his ally.
    void Execute(const CommandStep& step);
    /// It is dying. Whoever is in it moves on if he may; a player who may not stays to watch.
    void OnDeath(Character* killer);

    // The old body.
    void TransferTo(FirstPersonMover& target);

    // The new one.
    void OnArrived();
    void BecomeSecondHuman();
    void MatchPlayer();

private:
    /// May be none.
    FirstPersonMover* findTarget(Character* killer) const;
    void moveSecondHumanOn(Character* killer);
    void movePlayerOn(Character* killer);
};

} // namespace tarnwick
