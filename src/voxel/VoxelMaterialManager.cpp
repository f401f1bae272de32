/*
 * Moves the glow of pulsing materials back and forth, and lends out copies of materials from a
 * pool. OnFrame passes the frame time to each entry of PulsingMaterials, which writes its glow
 * straight into the shared material. The pool maps an original material to its idle copies; a copy
 * is out of the map while in use, and must come back under the same original to be found again.
 */
#include "voxel/VoxelMaterialManager.h"

namespace tarnwick
{

void VoxelMaterialGlowPulse::Describe(TypeOf<VoxelMaterialGlowPulse>& type)
{
    type.Field("SharedMaterial", &VoxelMaterialGlowPulse::SharedMaterial);
    type.Field("GlowIntensity1", &VoxelMaterialGlowPulse::GlowIntensity1);
    type.Field("GlowIntensity2", &VoxelMaterialGlowPulse::GlowIntensity2);
    type.Field("PulseDuration", &VoxelMaterialGlowPulse::PulseDuration);
}

void VoxelMaterialGlowPulse::Advance(float seconds)
{
    // A duration of zero would divide by zero below, so such an entry leaves its material alone.
    if (!SharedMaterial || PulseDuration <= 0)
        return;
    // With a PulseDuration of 2, a frame of 0.5 seconds moves the value by 0.25. Overshoot at
    // either end is dropped, which matters because LerpUnclamped would go past the intensities.
    _pulseValue += seconds * static_cast<float>(_pulseDirection) / PulseDuration;
    if (_pulseValue > 1)
        _pulseValue = 1, _pulseDirection = -1;
    else if (_pulseValue < 0)
        _pulseValue = 0, _pulseDirection = 1;
    // The value starts at 0, so a pulse begins at GlowIntensity2 and reaches GlowIntensity1 at 1.
    SharedMaterial->SetNumber("_GlowAmount", LerpUnclamped(GlowIntensity2, GlowIntensity1, _pulseValue));
}

void VoxelMaterialManager::Describe(TypeOf<VoxelMaterialManager>& type)
{
    type.StartStage(0);
    type.Field("EyeDeathFlashTimeUp", &VoxelMaterialManager::EyeDeathFlashTimeUp);
    type.Field("EyeDeathFlashTimeTotal", &VoxelMaterialManager::EyeDeathFlashTimeTotal);
    type.Field("EyeDeathFlashGlowIntensityUp", &VoxelMaterialManager::EyeDeathFlashGlowIntensityUp);
    type.Field("EyeDeathFlashGlowIntensityDown", &VoxelMaterialManager::EyeDeathFlashGlowIntensityDown);
    type.Field("EyeDeathColor", &VoxelMaterialManager::EyeDeathColor);
    type.Field("PlayerEyeColor", &VoxelMaterialManager::PlayerEyeColor);
    type.Field("EnemyEyeColor", &VoxelMaterialManager::EnemyEyeColor);
    type.Field("PulsingMaterials", &VoxelMaterialManager::PulsingMaterials);
}

std::shared_ptr<Material> VoxelMaterialManager::GetCachedCopyOfMaterial(const std::shared_ptr<Material>& material)
{
    // The first request for a material creates its empty list here.
    auto& copies = _reusableCopiesOfMaterial[material];
    if (copies.empty())
        return material->Copy();
    std::shared_ptr<Material> copy = std::move(copies.back());
    copies.pop_back();
    return copy;
}

void VoxelMaterialManager::PutMaterialBackIntoObjectPool(const std::shared_ptr<Material>& originalMaterial,
                                                         std::shared_ptr<Material> copiedMaterial)
{
    _reusableCopiesOfMaterial[originalMaterial].push_back(std::move(copiedMaterial));
}

void VoxelMaterialManager::OnFrame()
{
    for (VoxelMaterialGlowPulse& pulse : PulsingMaterials)
        pulse.Advance(Time().Delta);
}

} // namespace tarnwick
