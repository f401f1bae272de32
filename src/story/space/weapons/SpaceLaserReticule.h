#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BattleCruiserController;
class BattleCruiserGatlingGun;
class BattleCruiserMountedWeapon;
class Image;
class Rectangle;

/// Shows the player where a weapon of their ship is pointing.
class SpaceLaserReticule : public Component
{
public:
    Colour IdleColor = Colour::White(), TargetLockColor = Colour::White();
    /// The distance of the aiming point ahead. The second value applies while aim assist is on.
    float IdleAimDistance = 0, IdleAimDistanceAutoAiming = 0;

    static void Describe(TypeOf<SpaceLaserReticule>& type);

    virtual void Initialize(BattleCruiserMountedWeapon& ownerLaser);
    void SetPositionFromLaserOrientation(const Vector3& position, const Vector3& forward);
    /// Does nothing if there is no main camera.
    void SetPositionFromWorldPosition(const Vector3& worldPosition);
    Vector2 GetAnchoredPosition() const;
    void SetTargetInSights(bool value);

    void OnCreated() override;
    void OnLateFrame() override;

protected:
    virtual void updatePosition();

    Ref<Rectangle> _rectTransform;
    Ref<Image> _image;
    Ref<BattleCruiserMountedWeapon> _ownerLaser;
};

/// Also shows where to aim for bullets to hit the enemy ahead.
class BattleCruiserGatlingGunReticule : public SpaceLaserReticule
{
public:
    Ref<Rectangle> AimPredictorTransform;

    static void Describe(TypeOf<BattleCruiserGatlingGunReticule>& type);
    void Initialize(BattleCruiserMountedWeapon& ownerLaser) override;

protected:
    void updatePosition() override;

private:
    Ref<BattleCruiserController> _closestEnemy;
    Ref<BattleCruiserGatlingGun> _gatlingGun;
    float _projectileTravelSpeed = 0;
};

} // namespace tarnwick
