#pragma once
#include "combat/weapons/MeleeImpactArea.h"

namespace tarnwick
{

/// A hit volume with a cutting edge. It cuts exactly the voxels that the edge passes between two ticks.
class BladeCutArea : public MeleeImpactArea
{
public:
    /// The ends of the edge. The second one is the tip.
    Ref<Object> EdgePoint1, EdgePoint2;
    /// If true, severed parts fly in the direction of the blade.
    bool KnockbackOnImpact = true;
    /// Starts the cut one step further back.
    bool GoBackFurther = false;

    static void Describe(TypeOf<BladeCutArea>& type);

    Vector3 GetEdgePointCenter() const { return Lerp(EdgePoint1->Position(), EdgePoint2->Position(), 0.5f); }

    void SetDamageActive(bool value) override;
    Vector3 GetImpactDirection(const BaseBodyPart*) const override { return _moveDirectionLastFrame; }
    /// True if any point of the edge has entered the box of the block area.
    bool DidHitAreaIntersectWithBlockAreaLastFrame(const SwordBlockArea& blockArea) const override;
    void OnPhysicsStep() override;

protected:
    virtual void onJustEnabledDamage() {}
    void OnBodyPartDamageEvaluationStarted() override;
    bool wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const override;
    bool tryDamageBodyPart(BaseBodyPart& bodyPart) override;
    /// The area between the edge's position in the last tick and its current one.
    SweptEdge sweptEdge() const;

private:
    void rememberEdge();
    bool mayStab(const BaseBodyPart& bodyPart) const;

    Vector3 _lastEdgePosition1, _lastEdgePosition2;
    Vector3 _moveDirectionLastFrame;
};

} // namespace tarnwick
