#pragma once
#include "voxel/GrowingSphere.h"

namespace tarnwick
{

/// Empties its volume and rebuilds it from the centre of the sphere outwards.
class Constructor : public GrowingSphere
{
public:
    static void Describe(TypeOf<Constructor>& type);
    void Construct();
    void OnStarted() override;

protected:
    void Step() override { Construct(); }

private:
    std::vector<Voxel> _originalVoxels;
};

/// Activates its child "Constructor" after the delay.
class ConstructorDelay : public EffectDelay
{
public:
    void OnStarted() override { ActivateLater("Constructor"); }
};

} // namespace tarnwick
