#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BattleCruiserMissile;
class Character;
class FollowWorldTransform;
class MechBodyPart;
class RigidBody;

/// A voxel rock that floats in space and can break. Missiles seek only rocks that are marked on the player's screen.
class Asteroid : public Component
{
public:
    Ref<MechBodyPart> Body;
    Ref<FollowWorldTransform> LocationUIMarkerTemplate;
    /// The position of the marker, at scale 1.
    Vector3 LocationMarkerWorldOffset;

    static void Describe(TypeOf<Asteroid>& type);

    bool HasTakenDamage() const { return _hasTakenDamage; }
    /// While it cannot take damage, nothing pushes it away either.
    void SetCanTakeDamage(bool value);
    /// Does nothing in the editor and in cutscenes.
    void TryCreateLocationMarker();
    void DestroyLocationMarker();
    void OnHitByMissile(BattleCruiserMissile& missile);

    void OnCreated() override;
    void OnStarted() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    void onBodyDamaged(int attackID, const Vector3& impactDirection, Character* damageOrigin,
                       DamageSourceType damageSourceType);

    Ref<RigidBody> _rigidbody;
    Ref<FollowWorldTransform> _locationMarker;
    bool _hasTakenDamage = false;
};

} // namespace tarnwick
