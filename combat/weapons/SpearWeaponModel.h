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
