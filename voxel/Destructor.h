#pragma once
#include "voxel/GrowingSphere.h"

namespace tarnwick
{

/// Hides the voxels of its volume from the middle of the sphere outwards, and may throw them towards it as particles.
class Destructor : public GrowingSphere
{
public:
    bool CreateParticles = false;

    static void Describe(TypeOf<Destructor>& type);
    void Destruct();

protected:
    void Step() override { Destruct(); }
};

/// Starts the Destructor on its child "Destructor".
class DestructorDelay : public EffectDelay
{
public:
    void OnStarted() override { ActivateLater("Destructor"); }
};

} // namespace tarnwick
