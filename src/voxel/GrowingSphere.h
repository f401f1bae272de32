#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

/// Base class of effects that work on a volume inside a sphere around their own object. The sphere grows by one voxel
/// per step. Effects stay inactive until someone activates their object, and deactivate it when they are done.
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
    /// Applies one step of the effect to all voxels.
    virtual void Step() = 0;
    bool IsInside(const Vector3& world) const;

private:
    float _radius = 0, _currentTime = 0;
};

/// Activates an effect on a child object, `Delay` seconds after it has started itself.
class EffectDelay : public Component
{
public:
    float Delay = 0.5f;

    static void Describe(TypeOf<EffectDelay>& type);

protected:
    void ActivateLater(const char* child);
};

} // namespace tarnwick
