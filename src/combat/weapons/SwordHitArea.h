#pragma once
#include "combat/weapons/BladeCutArea.h"

namespace tarnwick
{

class BlockSwordEvent;

/// The blade of a sword in a robot's hand. A swing leaves a trail once it has hit a robot.
class SwordHitArea : public BladeCutArea
{
public:
    static void Describe(TypeOf<SwordHitArea>& type) { type.Base<BladeCutArea>(); }
    void SetDamageActive(bool value) override;
    /// Called when it hits another robot's blade or shield. The event, if not null, tells clients about the outcome.
    void OnCollidedWithSword(FirstPersonMover& opponent, BlockSwordEvent* blockSwordEvent, bool localIsPlayer1);
    void OnPhysicsStep() override;

protected:
    void onPlaySoundForBodyPart(BaseBodyPart& bodyPart) override;
    void onStruckOpponent(Character& opponent) override;

private:
    bool _addToLineRenderer = false;
    float _timeSinceAddedSwordPoints = 0;
};

} // namespace tarnwick
