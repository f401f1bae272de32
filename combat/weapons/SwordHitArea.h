#pragma once
#include "combat/weapons/BladeCutArea.h"

namespace tarnwick
{

class BlockSwordEvent;

/// The blade of a sword in a hand. Once it has struck a robot its swing leaves a trail.
class SwordHitArea : public BladeCutArea
{
public:
    static void Describe(TypeOf<SwordHitArea>& type) { type.Base<BladeCutArea>(); }
    void SetDamageActive(bool value) override;
    /// It has met the blade or shield of another robot. The event, if there is one, tells the clients what came of it.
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
