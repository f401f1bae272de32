#pragma once
#include "core/foundation/Singleton.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"

namespace tarnwick
{

/// The game's physics settings in one place: the masks of its layers, how robots fall and slow down, and the gravity of
/// the world, which a level can override.
class PhysicsManager : public Singleton<PhysicsManager>
{
public:
    /// For robots. In the air, this times the robot's own multiplier is added to its vertical speed every second.
    float Gravity = -45;
    /// How fast robots lose horizontal speed on the ground and along a wall, as a fraction per second.
    float GroundFrictionMultiplier = 10;
    float WallFrictionMultiplier = 2;
    /// For loose objects, downwards. This is the default gravity of the scene.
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

    /// Returns the nearest wall, floor or other part of the level that a ray or ball meets. If there is none, the
    /// result converts to false. The cast's own layers do not matter:
    ///   PhysicsManager::FindWallOrFloor(Cast::Along(eye, forward, 50).Ball(0.5f))
    static Hit FindWallOrFloor(Cast cast);
    /// Returns all of them, as Physics::All does.
    static std::span<const Hit> FindWallsAndFloors(Cast cast, std::span<Hit> into);

    /// Returns a unit vector up or down along the slope of a wall.
    static Vector3 GetVectorAlongVerticalWall(const Vector3& wallNormal, bool directionIsUp);

    /// Returns the number of body parts between two points. The hits are valid until the next call.
    int RaycastAgainstBodyPartsNonAlloc(const Vector3& startPos, const Vector3& endPos);
    std::span<const Hit> GetBodyPartRayCastHits() const { return _bodyPartRayCastHits; }
    /// A point exactly on a face counts as outside.
    static bool IsPointInsideBoxcollider(const BoxCollider& boxCollider, const Vector3& point);

    /// Lasts until it is restored or the scene ends. A second override replaces the first.
    void OverrideRigidbodyGravity(const Vector3& newGravity);
    void RestoreRigidBodyGravity();
    /// Sets the weight of all robots as a fraction of their normal weight. 1 restores it.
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
