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

/// Shows the player where a weapon of his ship points to.
class SpaceLaserReticule : public Component
{
public:
    Colour IdleColor = Colour::White(), TargetLockColor = Colour::White();
    /// How far ahead the point lies; the second while the ship helps aiming.
    float IdleAimDistance = 0, IdleAimDistanceAutoAiming = 0;

    static void Describe(TypeOf<SpaceLaserReticule>& type);

    virtual void Initialize(BattleCruiserMountedWeapon& ownerLaser);
    void SetPositionFromLaserOrientation(const Vector3& position, const Vector3& forward);
    /// Without a main camera it stays where it is.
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

/// It also shows where to aim so that bullets and the enemy in front meet.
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
