#pragma once
#include "voxel/ReplaceVoxelColor.h"

namespace tarnwick
{

class Material;

/// Eyes in the voxels of a body part, which flash and go out when their robot dies. The eyes are the voxels with the
/// colour `New`. During a flash, the part shows a copy of its material from the pool of VoxelMaterialManager.
class ReplaceVoxelColorOnDeath : public ReplaceVoxelColor
{
public:
    /// Their colour after death.
    Colour DeathColor;

    static void Describe(TypeOf<ReplaceVoxelColorOnDeath>& type);

    void OverrideNewColor(const Colour& newColor);
    /// Does nothing if the robot is dead.
    void FlashEyeGlow();
    /// True during any flash. Until it ends, nothing else should change the part's material.
    bool IsPlayingDeathAnimation() const { return _secondsOfPlayingGlowAnimation >= 0; }
    /// null before the first flash.
    const std::shared_ptr<Material>& GetOriginalMaterial() const { return _originalMaterial; }
    void CopyValuesFrom(const ReplaceVoxelColorOnDeath& existingDeathReplacer);
    /// Gives a severed piece dead eyes immediately.
    void PutOutIn(Volume& severedPiece) const;

    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    /// The glow rises from `Base` by `Up`, jumps to `Down` above `Base`, and fades back to `Base`.
    struct Flash
    {
        float Base = 0, Up = 0, Down = 0;
        float TimeUp = 0, TimeTotal = 0;
    };

    void onDeath();
    void borrowMaterial();
    void returnMaterial();
    void finish();

    Flash _flash;
    float _secondsOfPlayingGlowAnimation = -1;
    bool _isDying = false;
    std::shared_ptr<Material> _materialToAnimate, _originalMaterial;
};

} // namespace tarnwick
