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
    SwordLineRenderManager* trails = SwordLineRenderManager::Instance();
    if (trails && IsDamageActive() && _addToLineRenderer)
        trails->AddPoints(GetAttackID(), EdgePoint1->Position(), EdgePoint2->Position());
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
    if (auto* wielder = dynamic_cast<FirstPersonMover*>(GetOwner()))
        wielder->OnStruckOpponent(opponent, GetAttackID());
    _addToLineRenderer = true;
}

} // namespace tarnwick
