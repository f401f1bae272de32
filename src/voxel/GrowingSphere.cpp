/*
 * Drives an effect in steps: once its object is activated, each elapsed StepDelay widens the
 * radius and calls Step, until StopRadius is reached.
 */
#include "voxel/GrowingSphere.h"
#include "engine/world/App.h"

namespace tarnwick
{

void GrowingSphere::Describe(TypeOf<GrowingSphere>& type)
{
    type.Field("CubelithVolume", &GrowingSphere::CubelithVolume);
    type.Field("StepDelay", &GrowingSphere::StepDelay);
    type.Field("StartRadius", &GrowingSphere::StartRadius);
    type.Field("StopRadius", &GrowingSphere::StopRadius);
}

void GrowingSphere::OnStarted()
{
    _radius = StartRadius;
    Self().SetActive(false);
}

void GrowingSphere::OnFrame()
{
    if (!CubelithVolume)
        return;
    _currentTime += Time().Delta;
    if (_currentTime >= StepDelay)
    {
        _currentTime = 0;
        _radius += CubelithVolume->VoxelSize;
        Step();
    }
    // Checked after the step, so the last radius is still applied: from 0 to 1 with voxels of 0.5,
    // steps run at 0.5 and 1.
    if (_radius >= StopRadius)
        Self().SetActive(false);
}

bool GrowingSphere::IsInside(const Vector3& world) const { return Distance(world, Position()) <= _radius; }

void EffectDelay::Describe(TypeOf<EffectDelay>& type) { type.Field("Delay", &EffectDelay::Delay); }

void EffectDelay::ActivateLater(const char* child)
{
    // Only the pointer is kept, so the name must outlive the delay, as a string literal does.
    After(Delay, [this, child] { Self().ChildNamed(child)->SetActive(true); });
}

} // namespace tarnwick
