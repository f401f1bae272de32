#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

/// Base of effects that work on a volume inside a sphere around their own object, which grows by one voxel a step. They
/// wait, inactive, until somebody activates that object, and deactivate it when they are done.
class GrowingSphere : public Component
{
public:
    Ref<Volume> CubelithVolume;
    float StepDelay = 0.1f;
    float StartRadius = 0, StopRadius = 0;

    static void Describe(TypeOf<GrowingSphere>& type);
    void OnStarted() override;
    void OnFrame() override;

protected:
    /// One step of the effect, over all voxels.
    virtual void Step() = 0;
    bool IsInside(const Vector3& world) const;

private:
    float _radius = 0, _currentTime = 0;
};

/// Activates the object of an effect that is its child, some time after it started itself.
class EffectDelay : public Component
{
public:
    float Delay = 0.5f;

    static void Describe(TypeOf<EffectDelay>& type);

protected:
    void ActivateLater(const char* child);
};

} // namespace tarnwick
