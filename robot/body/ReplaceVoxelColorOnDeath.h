#pragma once
#include "voxel/ReplaceVoxelColor.h"

namespace tarnwick
{

class Character;
class Material;

/// Eyes among the voxels of a body part, which flash and go out when its robot dies. They are the voxels of the colour
/// `New`. While they flash, the part shows a copy of its material from the pool of VoxelMaterialManager.
class ReplaceVoxelColorOnDeath : public ReplaceVoxelColor
{
public:
    /// What they keep.
    Colour DeathColor;

    static void Describe(TypeOf<ReplaceVoxelColorOnDeath>& type);

    void OverrideNewColor(const Colour& newColor);
    /// Of a living robot.
    void FlashEyeGlow();
    /// Any flash. Until it ends the part's material is theirs.
    bool IsPlayingDeathAnimation() const { return _secondsOfPlayingGlowAnimation >= 0; }
    /// None before the first flash.
    const std::shared_ptr<Material>& GetOriginalMaterial() const { return _originalMaterial; }
    void CopyValuesFrom(const ReplaceVoxelColorOnDeath& existingDeathReplacer);
    /// What is cut off has dead eyes at once.
    void PutOutIn(Volume& severedPiece) const;

    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    /// The glow rises by `Up` above `Base`, jumps to `Down` above it, and sinks back.
    struct Flash
    {
        float Base = 0, Up = 0, Down = 0;
        float TimeUp = 0, TimeTotal = 0;
    };

    void onDeath();
    void borrowMaterial();
    void returnMaterial();
    void finish();

    Ref<Character> _owner;
    Flash _flash;
    float _secondsOfPlayingGlowAnimation = -1;
    bool _isDying = false;
    std::shared_ptr<Material> _materialToAnimate, _originalMaterial;
};

} // namespace tarnwick
