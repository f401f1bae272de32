#pragma once
#include "combat/weapons/WeaponModel.h"

namespace tarnwick
{

/// A spear. Thrusts are hard to aim, so players see where theirs will go, and their spears have a wider hit volume than
/// other robots'.
class SpearWeaponModel : public WeaponModel
{
public:
    /// The template of the on-screen crosshair, and the point that it follows.
    Ref<Object> SpearCrossHairTemplate, CrossHairTarget;
    /// The parent of that point, which tilts as the robot aims. If the point were attached to the chest, it would sway
    /// with every step.
    Ref<Object> Sight;

    static void Describe(TypeOf<SpearWeaponModel>& type);
    void OnFrame() override;
    void OnDisabled() override { destroyCrossHair(); }

private:
    bool isAimedByPlayer() const;
    void createCrossHair();
    void destroyCrossHair();

    Ref<Object> _crossHair;
    bool _hasWidenedHitBoxForPlayer = false;
};

} // namespace tarnwick
