#pragma once
#include "combat/weapons/WeaponModel.h"

namespace tarnwick
{

class LineRenderer;

/// The hand that throws grenades. Players see where their grenade would fly.
class GrenadeWeaponModel : public WeaponModel
{
public:
    Ref<LineRenderer> AimLineRenderer;

    static void Describe(TypeOf<GrenadeWeaponModel>& type);
    void SetOwner(FirstPersonMover& owner) override;
    void OnFrame() override;

private:
    void drawAimLine();

    Ref<FirstPersonMover> _owner;
};

} // namespace tarnwick
