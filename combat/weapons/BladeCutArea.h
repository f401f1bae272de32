#pragma once
#include "combat/weapons/MeleeImpactArea.h"

namespace tarnwick
{

/// A hit volume with a cutting edge: it takes exactly the voxels that the edge passes from one tick to the next.
class BladeCutArea : public MeleeImpactArea
{
public:
    /// The ends of the edge; the second one is the tip.
    Ref<Object> EdgePoint1, EdgePoint2;
    /// What it cuts off flies the way the blade goes.
    bool KnockbackOnImpact = true;
    /// It cuts from one step further back.
    bool GoBackFurther = false;

    static void Describe(TypeOf<BladeCutArea>& type);

    Vector3 GetEdgePointCenter() const { return Lerp(EdgePoint1->Position(), EdgePoint2->Position(), 0.5f); }

    void SetDamageActive(bool value) override;
    Vector3 GetImpactDirection(const BaseBodyPart*) const override { return _moveDirectionLastFrame; }
    /// Whether some point of the edge has entered the box around it.
    bool DidHitAreaIntersectWithBlockAreaLastFrame(const SwordBlockArea& blockArea) const override;
    void OnPhysicsStep() override;

protected:
    virtual void onJustEnabledDamage() {}
    void OnBodyPartDamageEvaluationStarted() override;
    bool wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const override;
    bool tryDamageBodyPart(BaseBodyPart& bodyPart) override;
    /// From where it was in the last tick to where it is.
    SweptEdge sweptEdge() const;

private:
    void rememberEdge();
    bool mayStab(const BaseBodyPart& bodyPart) const;

    Vector3 _lastEdgePosition1, _lastEdgePosition2;
    Vector3 _moveDirectionLastFrame;
};

} // namespace tarnwick
