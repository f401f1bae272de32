#pragma once
#include "combat/weapons/WeaponModel.h"

namespace tarnwick
{

/// A spear. A thrust is hard to aim: the player sees where his will go, and it takes a wider slice than others'.
class SpearWeaponModel : public WeaponModel
{
public:
    /// A marker on the screen, and the point that it follows.
    Ref<Object> SpearCrossHairTemplate, CrossHairTarget;
    /// That point hangs on this, which tilts as the robot aims. On the chest it would swing with every step.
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
