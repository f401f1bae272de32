#pragma once
#include "core/foundation/Singleton.h"
#include "engine/render/Material.h"

namespace tarnwick
{

/// A material whose glow swells from its second intensity to its first and back.
class VoxelMaterialGlowPulse
{
public:
    std::shared_ptr<Material> SharedMaterial;
    float GlowIntensity1 = 0, GlowIntensity2 = 0;
    /// Seconds one way.
    float PulseDuration = 0;

    static void Describe(TypeOf<VoxelMaterialGlowPulse>& type);
    void Advance(float seconds);

private:
    float _pulseValue = 0;
    int _pulseDirection = 1;
};

/// What all voxel robots share: eye colours, the flash of dying eyes, pulsing materials, and copies of materials for
/// robots that animate their own.
class VoxelMaterialManager : public Singleton<VoxelMaterialManager>
{
public:
    float EyeDeathFlashTimeUp = 0, EyeDeathFlashTimeTotal = 0;
    float EyeDeathFlashGlowIntensityUp = 0, EyeDeathFlashGlowIntensityDown = 0;
    Colour EyeDeathColor, PlayerEyeColor, EnemyEyeColor;
    std::vector<VoxelMaterialGlowPulse> PulsingMaterials;

    static void Describe(TypeOf<VoxelMaterialManager>& type);
    /// With whatever values its last user left. Give it back with the next call.
    std::shared_ptr<Material> GetCachedCopyOfMaterial(const std::shared_ptr<Material>& material);
    void PutMaterialBackIntoObjectPool(const std::shared_ptr<Material>& originalMaterial,
                                       std::shared_ptr<Material> copiedMaterial);

    void OnFrame() override;

private:
    std::map<std::shared_ptr<Material>, std::vector<std::shared_ptr<Material>>> _reusableCopiesOfMaterial;
};

} // namespace tarnwick
