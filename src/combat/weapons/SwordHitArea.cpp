#include "combat/weapons/SwordHitArea.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/SwordLineRenderManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void SwordHitArea::SetDamageActive(bool value)
{
    BladeCutArea::SetDamageActive(value);
    _addToLineRenderer = false;
}

void SwordHitArea::OnPhysicsStep()
{
    BladeCutArea::OnPhysicsStep();
    if (!IsDamageActive() || !_addToLineRenderer)
        return;
    constexpr float betweenPoints = 0.01f;
    _timeSinceAddedSwordPoints += Time().Step;
    if (_timeSinceAddedSwordPoints < betweenPoints)
        return;
    _timeSinceAddedSwordPoints = 0;
    if (SwordLineRenderManager* trails = SwordLineRenderManager::Instance())
        trails->AddPoints(GetAttackID(), EdgePoint1->Position(), EdgePoint2->Position());
}

void SwordHitArea::OnCollidedWithSword(FirstPersonMover& opponent, BlockSwordEvent* blockSwordEvent,
                                       bool localIsPlayer1)
{
    if (FirstPersonMover* wielder = GetOwner())
        wielder->OnSwordHitSword(opponent, blockSwordEvent, localIsPlayer1);
}

void SwordHitArea::onPlaySoundForBodyPart(BaseBodyPart& bodyPart)
{
    const Vector3 blade = GetEdgePointCenter();
    const auto* part = dynamic_cast<const MechBodyPart*>(&bodyPart);
    AttackManager::Instance()->CreateSwordHitVFX(part ? part->GetClosestWorldPositionWithVoxelTo(blade)
                                                      : bodyPart.Position());
}

void SwordHitArea::onStruckOpponent(Character& opponent)
{
    if (FirstPersonMover* wielder = GetOwner())
        wielder->OnStruckOpponent(opponent, GetAttackID());
    _addToLineRenderer = true;
}

} // namespace tarnwick
