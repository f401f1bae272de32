#pragma once
#include "voxel/GrowingSphere.h"

namespace tarnwick
{

/// Hides the voxels of its volume from the centre of the sphere outwards. It can also throw them towards the centre as
/// particles.
class Destructor : public GrowingSphere
{
public:
    bool CreateParticles = false;

    static void Describe(TypeOf<Destructor>& type);
    void Destruct();

protected:
    void Step() override { Destruct(); }
};

/// Activates its child "Destructor" after the delay.
class DestructorDelay : public EffectDelay
{
public:
    void OnStarted() override { ActivateLater("Destructor"); }
};

} // namespace tarnwick
