#include "combat/weapons/BladeCutArea.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void BladeCutArea::Describe(TypeOf<BladeCutArea>& type)
{
    type.Base<MeleeImpactArea>();
    type.Field("EdgePoint1", &BladeCutArea::EdgePoint1);
    type.Field("EdgePoint2", &BladeCutArea::EdgePoint2);
    type.Field("KnockbackOnImpact", &BladeCutArea::KnockbackOnImpact);
    type.Field("GoBackFurther", &BladeCutArea::GoBackFurther);
}

SweptEdge BladeCutArea::sweptEdge() const
{
    return {_lastEdgePosition1, _lastEdgePosition2, EdgePoint1->Position(), EdgePoint2->Position()};
}

void BladeCutArea::rememberEdge()
{
    _lastEdgePosition1 = EdgePoint1->Position();
    _lastEdgePosition2 = EdgePoint2->Position();
}

void BladeCutArea::SetDamageActive(bool value)
{
    MeleeImpactArea::SetDamageActive(value);
    if (value)
        rememberEdge();
}

void BladeCutArea::OnPhysicsStep()
{
    MeleeImpactArea::OnPhysicsStep();
    const SweptEdge edge = sweptEdge();
    _moveDirectionLastFrame = (edge.New1 - edge.Last1 + edge.New2 - edge.Last2).Unit();
    rememberEdge();
}

bool BladeCutArea::wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const
{
    return bodyPart.WouldCutVolume(sweptEdge());
}

bool BladeCutArea::mayStab(const BaseBodyPart& bodyPart) const
{
    const auto* part = dynamic_cast<const MechBodyPart*>(&bodyPart);
    const auto* attacker = dynamic_cast<const FirstPersonMover*>(blow().DamageOrigin);
    return part && part->AutoSucceedCuttingForSpear && DamageSourceType == tarnwick::DamageSourceType::Spear &&
           part->IsAllowedToCalculateDamage(attacker, false);
}

bool BladeCutArea::tryDamageBodyPart(BaseBodyPart& bodyPart)
{
    SweptEdge edge = sweptEdge();
    if (mayStab(bodyPart))
    {
        constexpr int radius = 1;
        const Vector3 from = static_cast<MechBodyPart&>(bodyPart).GetClosestWorldPositionWithVoxelTo(edge.Last2);
        Blow stab = blow();
        stab.DamageSourceType = DamageSourceType;
        SetDamageActive(false);
        return bodyPart.TryStabVolume(from, from + edge.New2 - edge.Last2, stab, radius, GetFireType(), false);
    }
    if (GoBackFurther)
    {
        edge.Last1 += edge.Last1 - edge.New1;
        edge.Last2 += edge.Last2 - edge.New2;
    }
    return bodyPart.TryCutVolume(edge, blow(), KnockbackOnImpact, fireSpreadDefinition(), true);
}

} // namespace tarnwick
