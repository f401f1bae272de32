#pragma once
#include "voxel/GrowingSphere.h"

namespace tarnwick
{

/// Empties its volume and builds it up again from the middle of the sphere outwards.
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

/// Starts the Constructor on its child "Constructor".
class ConstructorDelay : public EffectDelay
{
public:
    void OnStarted() override { ActivateLater("Constructor"); }
};

} // namespace tarnwick
