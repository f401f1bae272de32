#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class SummonAllyAbility;
class VoxelVolumeConstructor;

/// A small pooled cube that carries voxels. It whirls around a point until it is sent off. It then flies to a robot,
/// following it if it moves, and turns into some of its voxels.
class ConstructionCube : public Component
{
public:
    /// The distance from the point at which it turns back.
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
    /// A factor for its speed while it whirls.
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
    /// Not reset between flights.
    float _speed = 0;
    Ref<SummonAllyAbility> _ownerAbility;
    /// -1 if it is not due.
    double _timeToSpawnVoxelsAndDestroyThis = -1;
};

} // namespace tarnwick
