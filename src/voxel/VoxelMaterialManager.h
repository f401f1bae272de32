#pragma once
#include "core/foundation/Singleton.h"
#include "engine/render/Material.h"

namespace tarnwick
{

/// A material whose glow pulses between two intensities.
class VoxelMaterialGlowPulse
{
public:
    std::shared_ptr<Material> SharedMaterial;
    float GlowIntensity1 = 0, GlowIntensity2 = 0;
    /// Seconds from one intensity to the other.
    float PulseDuration = 0;

    static void Describe(TypeOf<VoxelMaterialGlowPulse>& type);
    void Advance(float seconds);

private:
    float _pulseValue = 0;
    int _pulseDirection = 1;
};

/// Things that all voxel robots share: eye colours, the flash of dying eyes, pulsing materials, and copies of materials
/// for robots that animate their own.
class VoxelMaterialManager : public Singleton<VoxelMaterialManager>
{
public:
    float EyeDeathFlashTimeUp = 0, EyeDeathFlashTimeTotal = 0;
    float EyeDeathFlashGlowIntensityUp = 0, EyeDeathFlashGlowIntensityDown = 0;
    Colour EyeDeathColor, PlayerEyeColor, EnemyEyeColor;
    std::vector<VoxelMaterialGlowPulse> PulsingMaterials;

    static void Describe(TypeOf<VoxelMaterialManager>& type);
    /// Returns a copy that still has the values its last user set. Return it with PutMaterialBackIntoObjectPool.
    std::shared_ptr<Material> GetCachedCopyOfMaterial(const std::shared_ptr<Material>& material);
    void PutMaterialBackIntoObjectPool(const std::shared_ptr<Material>& originalMaterial,
                                       std::shared_ptr<Material> copiedMaterial);

    void OnFrame() override;

private:
    std::map<std::shared_ptr<Material>, std::vector<std::shared_ptr<Material>>> _reusableCopiesOfMaterial;
};

} // namespace tarnwick
