#pragma once
#include "combat/weapons/BladeCutArea.h"

namespace tarnwick
{

class ArrowProjectile;

/// The blade of an arrow.
class ArrowCutArea : public BladeCutArea
{
public:
    Ref<tarnwick::ArrowProjectile> ArrowProjectile;

    static void Describe(TypeOf<ArrowCutArea>& type);
    void OnPhysicsStep() override;

protected:
    void onJustEnabledDamage() override { _justEnabledDamage = true; }

private:
    void touchAllBetween(const Vector3& from, const Vector3& to);

    bool _justEnabledDamage = false;
};

} // namespace tarnwick
