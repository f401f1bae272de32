#include "core/util/PhysicsManager.h"

namespace tarnwick
{

PhysicsManager::Masks::Masks()
{
    const Layers& layers = App::Current().Layers;
    auto mask = [&](std::initializer_list<std::string_view> names) { return static_cast<int>(layers.Mask(names)); };
    Environment = mask({"Environment", "EnvironmentRigidBodies", "UnderArea", "CharacterOnlyCollider"});
    BodyPart = mask({"BodyPart"});
    BodyPartHitBox = mask({"BodyPartHitBox"});
    BattlecruiserShieldLayer = layers.Of("BattlecruiserShield");
}

void PhysicsManager::Describe(TypeOf<PhysicsManager>& type)
{
    type.Field("Gravity", &PhysicsManager::Gravity);
    type.Field("GroundFrictionMultiplier", &PhysicsManager::GroundFrictionMultiplier);
    type.Field("WallFrictionMultiplier", &PhysicsManager::WallFrictionMultiplier);
    type.Field("RigidbodyGravity", &PhysicsManager::RigidbodyGravity).AtLeast(0);
}

void PhysicsManager::OnCreated()
{
    Singleton::OnCreated();
    Physics& physics = App::Current().Get<Physics>();
    _usualGravity = Gravity;
    _defaultRigidBodyGravity = physics.Gravity = Vector3(0, -RigidbodyGravity, 0);
}

void PhysicsManager::OnDestroyed()
{
    RestoreRigidBodyGravity(); // otherwise the next scene would start with the override
}

Hit PhysicsManager::FindWallOrFloor(Cast cast)
{
    return App::Current().Get<Physics>().First(cast.In(static_cast<uint32_t>(GetEnvironmentLayerMask())));
}

std::span<const Hit> PhysicsManager::FindWallsAndFloors(Cast cast, std::span<Hit> into)
{
    return App::Current().Get<Physics>().All(cast.In(static_cast<uint32_t>(GetEnvironmentLayerMask())), into);
}

Vector3 PhysicsManager::GetVectorAlongVerticalWall(const Vector3& wallNormal, bool directionIsUp)
{
    Vector3 heading(wallNormal.X, 0, wallNormal.Z);
    float angle = std::atan2(wallNormal.Y, heading.Length()) + (directionIsUp ? Pi / 2 : -Pi / 2);
    return heading.Unit() * std::cos(angle) + Vector3::Up() * std::sin(angle);
}

int PhysicsManager::RaycastAgainstBodyPartsNonAlloc(const Vector3& startPos, const Vector3& endPos)
{
    Cast cast = Cast::Between(startPos, endPos).In(static_cast<uint32_t>(GetBodyPartsLayerMask())).WithTriggers();
    return static_cast<int>(App::Current().Get<Physics>().All(cast, _bodyPartRayCastHits).size());
}

bool PhysicsManager::IsPointInsideBoxcollider(const BoxCollider& boxCollider, const Vector3& point)
{
    Vector3 local = boxCollider.Self().PointToLocal(point) - boxCollider.Centre(), half = boxCollider.Size() / 2;
    return std::abs(local.X) < half.X && std::abs(local.Y) < half.Y && std::abs(local.Z) < half.Z;
}

void PhysicsManager::OverrideRigidbodyGravity(const Vector3& newGravity)
{
    App::Current().Get<Physics>().Gravity = newGravity;
    _hasGravityOverride = true;
}

void PhysicsManager::RestoreRigidBodyGravity()
{
    App::Current().Get<Physics>().Gravity = _defaultRigidBodyGravity;
    _hasGravityOverride = false;
}

} // namespace tarnwick
