#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class SummonAllyAbility;
class VoxelVolumeConstructor;

/// A small cube of a pool that carries voxels. It whirls around a place until it is sent off, follows a robot that
/// moves, and turns into some of its voxels there.
class ConstructionCube : public Component
{
public:
    /// So far from the place it turns back.
    float IdleOrbitDistance = 0;
    MinMaxRange IdleOrbitSpeed;
    float AccelerationSpeed = 0, MaxSpeed = 0;
    /// Seconds.
    float WaitAfterArrive = 0;
    float ArrivedThreshold = 0;

    static void Describe(TypeOf<ConstructionCube>& type);

    void EnterIdleMode(Object& idleTarget);
    void FlyToPositionAndSpawnVoxels(SummonAllyAbility& allyAbility, const Vector3& targetPosition,
                                     VoxelVolumeConstructor& targetConstructor, int voxelsToSpawn);
    /// Of its speed while it whirls.
    void SetAccelerationMultiplier(float value) { _accelerationMultiplier = value; }
    bool IsIdle() const { return _isInIdleMode; }
    void DisableAndReturnToPool();

    void OnFrame() override;

private:
    void whirl();
    void fly();
    void spawnVoxelsAndDestroy();
    void leave();

    Vector3 _targetPosition;
    bool _isInIdleMode = false, _isFlyingToTarget = false;
    Vector3 _velocity;
    Ref<VoxelVolumeConstructor> _targetConstructor;
    Ref<Object> _targetTransform;
    int _numVoxelsToSpawn = 0;
    float _accelerationMultiplier = 1;
    Vector3 _targetTransformPositionLastFrame;
    /// It keeps it for its next flight.
    float _speed = 0;
    Ref<SummonAllyAbility> _ownerAbility;
    /// -1 for none.
    double _timeToSpawnVoxelsAndDestroyThis = -1;
};

} // namespace tarnwick
