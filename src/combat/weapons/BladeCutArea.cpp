#include "combat/weapons/BladeCutArea.h"
#include "combat/effects/SwordCutVisualizationManager.h"
#include "combat/weapons/SwordBlockArea.h"
#include "engine/physics/BoxCollider.h"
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
    if (!value)
        return;
    onJustEnabledDamage();
    rememberEdge();
}

void BladeCutArea::OnPhysicsStep()
{
    MeleeImpactArea::OnPhysicsStep();
    const SweptEdge edge = sweptEdge();
    _moveDirectionLastFrame = (edge.New1 - edge.Last1 + edge.New2 - edge.Last2).Unit();
    rememberEdge();
}

void BladeCutArea::OnBodyPartDamageEvaluationStarted()
{
    SwordCutVisualizationManager* lines = SwordCutVisualizationManager::Instance();
    if (!lines || !lines->IsSwordCutVisualizationEnabled())
        return;
    if (const FirstPersonMover* owner = GetOwner())
        lines->RegisterSwordCut(owner->Position(), owner->Position() + Vector3::Up());
    lines->RegisterSwordCut(EdgePoint1->Position(), EdgePoint2->Position());
}

bool BladeCutArea::DidHitAreaIntersectWithBlockAreaLastFrame(const SwordBlockArea& blockArea) const
{
    constexpr float raySpacing = 0.4f;
    const BoxCollider* box = blockArea.Find<BoxCollider>();
    if (!box)
        return false;
    const SweptEdge edge = sweptEdge();
    const int gaps = std::max(2, CutToInt(std::rint(Distance(edge.Last1, edge.Last2) / raySpacing)));
    for (int i = 0; i <= gaps; ++i)
    {
        const float t = static_cast<float>(i) / static_cast<float>(gaps);
        const Vector3 from = Lerp(edge.Last1, edge.Last2, t), motion = Lerp(edge.New1, edge.New2, t) - from;
        float distance = 0;
        if (motion.Length() > 0 && box->RayMeetsBox({from, motion.Unit()}, distance) && distance > 0 &&
            distance <= motion.Length())
            return true;
    }
    return false;
}

bool BladeCutArea::wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const
{
    return bodyPart.WouldCutVolume(sweptEdge());
}

bool BladeCutArea::mayStab(const BaseBodyPart& bodyPart) const
{
    const auto* part = dynamic_cast<const MechBodyPart*>(&bodyPart);
    return part && part->AutoSucceedCuttingForSpear && DamageSourceType == tarnwick::DamageSourceType::Spear &&
           isAllowedToDamage(*part, false);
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
    return bodyPart.TryCutVolume(edge, blow(), KnockbackOnImpact, fireSpreadDefinition(), canClientCalculateDamage());
}

} // namespace tarnwick
