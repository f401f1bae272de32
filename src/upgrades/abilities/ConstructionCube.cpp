#include "upgrades/abilities/ConstructionCube.h"
#include "core/util/PooledTemplateReference.h"
#include "upgrades/abilities/SummonAllyAbility.h"
#include "upgrades/abilities/VoxelVolumeConstructor.h"

namespace tarnwick
{

namespace
{
/// Beyond this distance, the cube arrives at once, because the robot has just been moved somewhere else.
constexpr float longestFlight = 120;
} // namespace

void ConstructionCube::Describe(TypeOf<ConstructionCube>& type)
{
    type.Field("IdleOrbitDistance", &ConstructionCube::IdleOrbitDistance);
    type.Field("IdleOrbitSpeed", &ConstructionCube::IdleOrbitSpeed);
    type.Field("AccelerationSpeed", &ConstructionCube::AccelerationSpeed);
    type.Field("WaitAfterArrive", &ConstructionCube::WaitAfterArrive);
    type.Field("MaxSpeed", &ConstructionCube::MaxSpeed);
    type.Field("ArrivedThreshold", &ConstructionCube::ArrivedThreshold);
}

void ConstructionCube::EnterIdleMode(Object& idleTarget)
{
    _isInIdleMode = true;
    _isFlyingToTarget = false;
    _accelerationMultiplier = 1;
    _targetConstructor = nullptr;
    _targetTransform = idleTarget;
    _velocity = Chance().Vector({-1, -1, -1}, {1, 1, 1}).Unit() * IdleOrbitSpeed.GetRandomValue();
    _timeToSpawnVoxelsAndDestroyThis = -1;
}

void ConstructionCube::FlyToPositionAndSpawnVoxels(SummonAllyAbility& allyAbility, const Vector3& targetPosition,
                                                   VoxelVolumeConstructor& targetConstructor, int voxelsToSpawn)
{
    _targetPosition = targetPosition;
    _targetConstructor = targetConstructor;
    _numVoxelsToSpawn = voxelsToSpawn;
    _isInIdleMode = false;
    _targetTransform = targetConstructor.Self();
    _targetTransformPositionLastFrame = targetConstructor.Position();
    _isFlyingToTarget = true;
    _ownerAbility = allyAbility;
    _timeToSpawnVoxelsAndDestroyThis = -1;
}

void ConstructionCube::DisableAndReturnToPool() { Find<PooledTemplateReference>()->DestroyOrReturnToPool(); }

void ConstructionCube::OnFrame()
{
    if (_timeToSpawnVoxelsAndDestroyThis > 0 && Time().Now > _timeToSpawnVoxelsAndDestroyThis)
        return spawnVoxelsAndDestroy();
    if (_isInIdleMode)
        whirl();
    if (_isFlyingToTarget)
        fly();
}

void ConstructionCube::whirl()
{
    if (!_targetTransform) // the robot that was building is gone, for example because the level starts again
        return DisableAndReturnToPool();
    const Vector3 back = _targetTransform->Position() - Position();
    if (back.Length() > IdleOrbitDistance)
    {
        const Vector3 way = back.Unit(), strewn = Chance().Vector({0.7f, 0.7f, 0.7f}, {1.3f, 1.3f, 1.3f});
        _velocity = Vector3(way.X * strewn.X, way.Y * strewn.Y, way.Z * strewn.Z) * IdleOrbitSpeed.GetRandomValue() *
                    _accelerationMultiplier;
    }
    Self().SetPosition(Position() + _velocity * Time().Delta);
}

void ConstructionCube::fly()
{
    if (!_targetTransform)
        return leave();
    const float seconds = Time().Delta;
    _speed = std::min(_speed + AccelerationSpeed * seconds, MaxSpeed);
    const Vector3 place = _targetTransform->Position();
    _targetPosition += place - _targetTransformPositionLastFrame;
    _targetTransformPositionLastFrame = place;
    const Vector3 way = _targetPosition - Position();
    const float distance = way.Length();
    const float step = distance > longestFlight ? distance : std::min(_speed * seconds, distance);
    Self().SetPosition(Position() + way.Unit() * step);
    if (distance >= ArrivedThreshold)
        return;
    _isFlyingToTarget = false;
    _timeToSpawnVoxelsAndDestroyThis = Time().Now + WaitAfterArrive;
}

void ConstructionCube::spawnVoxelsAndDestroy()
{
    _timeToSpawnVoxelsAndDestroyThis = -1;
    if (_targetConstructor)
        _targetConstructor->SpawnVoxels(_numVoxelsToSpawn);
    leave();
}

void ConstructionCube::leave()
{
    if (_ownerAbility)
        _ownerAbility->OnConstructionCubeDestroyed(*this);
    DisableAndReturnToPool();
}

} // namespace tarnwick
