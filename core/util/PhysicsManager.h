#pragma once
#include "core/foundation/Singleton.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"

namespace tarnwick
{

/// What the game asks of physics in one place: masks of its layers, how robots fall and slow down, and the world's
/// gravity, which a level may override.
class PhysicsManager : public Singleton<PhysicsManager>
{
public:
    /// Of robots: added to their vertical speed, times their own multiplier, each second in the air.
    float Gravity = -45;
    /// The share of the horizontal speed that is lost in a second on the ground, and along a wall.
    float GroundFrictionMultiplier = 10;
    float WallFrictionMultiplier = 2;
    /// Of loose things, downwards: the default gravity of this scene.
    float RigidbodyGravity = -Physics::UsualGravity.Y;

    static void Describe(TypeOf<PhysicsManager>& type);
    void OnCreated() override;
    void OnDestroyed() override;

    static int GetEnvironmentLayerMask() { return masks().Environment; }
    static int GetBodyPartsLayerMask() { return masks().BodyPart; }
    static int GetBodyPartHitBoxMask() { return masks().BodyPartHitBox; }
    static int GetBattlecruiserShieldMask() { return 1 << masks().BattlecruiserShieldLayer; }
    static int GetBattleCruiserShieldLayer() { return masks().BattlecruiserShieldLayer; }
    static bool IsEnvironment(int layer) { return (masks().Environment >> layer & 1) != 0; }

    /// Up or down along the slope of a wall, of length one.
    static Vector3 GetVectorAlongVerticalWall(const Vector3& wallNormal, bool directionIsUp);

    /// How many body parts lie between two points. The hits are good until the next cast.
    int RaycastAgainstBodyPartsNonAlloc(const Vector3& startPos, const Vector3& endPos);
    std::span<const Hit> GetBodyPartRayCastHits() const { return _bodyPartRayCastHits; }
    /// A point on a face is outside.
    static bool IsPointInsideBoxcollider(const BoxCollider& boxCollider, const Vector3& point);

    /// Until it is restored or the scene ends. A second override replaces the first.
    void OverrideRigidbodyGravity(const Vector3& newGravity);
    void RestoreRigidBodyGravity();
    /// Lets robots weigh so much of what they usually do, until 1 is set again.
    void SetRobotWeight(float share) { Gravity = _usualGravity * share; }
    const Vector3& GetDefaultGravity() const { return _defaultRigidBodyGravity; }
    bool HasGravityOverride() const { return _hasGravityOverride; }

private:
    struct Masks
    {
        Masks();
        int Environment, BodyPart, BodyPartHitBox, BattlecruiserShieldLayer;
    };
    static const Masks& masks() { return App::Current().Kept<Masks>(); }

    std::array<Hit, 10> _bodyPartRayCastHits;
    Vector3 _defaultRigidBodyGravity;
    float _usualGravity = 0;
    bool _hasGravityOverride = false;
};

} // namespace tarnwick
