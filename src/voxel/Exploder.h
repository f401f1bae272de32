#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

enum class ExplodeTargets : int32_t
{
    All,
    AllButSelf, ///< everything except volumes under the exploder's own root object
    SelfOnly
};

/// Blows a hole into every volume in range and throws the voxels away from itself.
class Exploder : public Component
{
public:
    std::string Tag = "CubelithVolume";
    float ExplosionRadius = 2;
    float ParticleVelocity = 2;
    ExplodeTargets ExplodeTarget = ExplodeTargets::All;
    ExplodeValueFilterOperation ValueFilterOperation = ExplodeValueFilterOperation::GreaterThanOrEqualTo;
    int ValueFilter = 0;

    static void Describe(TypeOf<Exploder>& type);
    void Explode() { Explode({}); }
    void Explode(const Vector3& additionalVelocity);
};

} // namespace tarnwick
