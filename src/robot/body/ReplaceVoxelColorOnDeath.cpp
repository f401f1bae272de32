/*
 * Plays glow flashes on the eyes of a body part and puts the eyes out at death. FlashEyeGlow and
 * onDeath both call borrowMaterial, which puts a pooled copy on the volume and starts the clock.
 * OnFrame then writes the glow to that copy until finish restores the original. After a death
 * flash, finish also recolours the eyes and removes this component.
 */
#include "robot/body/ReplaceVoxelColorOnDeath.h"
#include "engine/render/Material.h"
#include "robot/body/OverrideBodyPartMaterials.h"
#include "robot/character/Character.h"
#include "voxel/VoxelMaterialManager.h"

namespace tarnwick
{

void ReplaceVoxelColorOnDeath::Describe(TypeOf<ReplaceVoxelColorOnDeath>& type)
{
    type.Base<ReplaceVoxelColor>();
    type.Field("DeathColor", &ReplaceVoxelColorOnDeath::DeathColor);
}

void ReplaceVoxelColorOnDeath::OnStarted()
{
    ReplaceVoxelColor::OnStarted();
    if (Character* owner = FindAbove<Character>())
        owner->AddDeathListener({this, &ReplaceVoxelColorOnDeath::onDeath});
}

void ReplaceVoxelColorOnDeath::OnDestroyed()
{
    // The volume must not keep a copy that is about to return to the pool. If the whole object is
    // doomed, its volume goes too and needs no other material.
    if (Volume* volume = Find<Volume>(); volume && _materialToAnimate && !Self().IsDoomed())
    {
        volume->Material = _originalMaterial;
        volume->RefreshMaterial();
    }
    returnMaterial();
}

void ReplaceVoxelColorOnDeath::OverrideNewColor(const Colour& newColor)
{
    // `New` has to change together with the voxels, since onDeath and PutOutIn find the eyes by
    // this colour.
    ReplaceColors(*Find<Volume>(), New, newColor, false);
    New = newColor;
}

void ReplaceVoxelColorOnDeath::CopyValuesFrom(const ReplaceVoxelColorOnDeath& existingDeathReplacer)
{
    ReplaceVoxelColor::CopyValuesFrom(existingDeathReplacer);
    DeathColor = existingDeathReplacer.DeathColor;
}

void ReplaceVoxelColorOnDeath::PutOutIn(Volume& severedPiece) const
{
    const OverrideBodyPartMaterials* materials = Find<OverrideBodyPartMaterials>();
    if (materials && materials->NotTakingDamage)
        severedPiece.Material = materials->NotTakingDamage;
    else if (_materialToAnimate) // the current material is a copy that returns to its pool
        severedPiece.Material = _originalMaterial;
    severedPiece.RefreshMaterial();
    // If the piece comes off during the death flash, its eyes already have EyeDeathColor; before
    // that they have `New`. Both are replaced to cover either case.
    ReplaceColors(severedPiece, VoxelMaterialManager::Instance()->EyeDeathColor, DeathColor, false);
    ReplaceColors(severedPiece, New, DeathColor, false);
}

// --- Flashes ---

void ReplaceVoxelColorOnDeath::FlashEyeGlow()
{
    const Character* robot = FindAbove<Character>();
    if (!Self().IsActive() || !robot || !robot->IsAlive())
        return;
    borrowMaterial();
    _flash = {_originalMaterial ? _originalMaterial->Number("_GlowAmount") : 0, 20, 10, 0.5f, 1.5f};
}

void ReplaceVoxelColorOnDeath::onDeath()
{
    if (!Self().IsActive())
        return;
    const VoxelMaterialManager& looks = *VoxelMaterialManager::Instance();
    _isDying = true;
    ReplaceColors(*Find<Volume>(), New, looks.EyeDeathColor, false);
    borrowMaterial();
    _flash = {0, looks.EyeDeathFlashGlowIntensityUp, looks.EyeDeathFlashGlowIntensityDown, looks.EyeDeathFlashTimeUp,
              looks.EyeDeathFlashTimeTotal};
}

void ReplaceVoxelColorOnDeath::borrowMaterial()
{
    Volume& volume = *Find<Volume>();
    returnMaterial(); // from a flash that is still running
    // Read only once. During a running flash the volume still shows the copy, which would
    // otherwise be taken for the original.
    if (!_originalMaterial)
        _originalMaterial = volume.Material;
    // The clock starts even if there is no material, so that finish still gives dying eyes their
    // last colour.
    _secondsOfPlayingGlowAnimation = 0;
    if (!_originalMaterial)
        return;
    volume.Material = _materialToAnimate = VoxelMaterialManager::Instance()->GetCachedCopyOfMaterial(_originalMaterial);
    volume.RefreshMaterial();
}

void ReplaceVoxelColorOnDeath::returnMaterial()
{
    VoxelMaterialManager* looks = VoxelMaterialManager::Instance();
    if (looks && _materialToAnimate)
        looks->PutMaterialBackIntoObjectPool(_originalMaterial, _materialToAnimate);
    _materialToAnimate.reset();
}

void ReplaceVoxelColorOnDeath::OnFrame()
{
    const float time = _secondsOfPlayingGlowAnimation;
    if (time < 0)
        return;
    // Checking both limits also protects the divisions below: the rise is only computed if TimeUp
    // is above zero, and the fade only if TimeTotal is greater than TimeUp.
    if (time >= _flash.TimeUp && time >= _flash.TimeTotal)
        return finish();
    // In a flash from FlashEyeGlow, 0.25 seconds gives 0.25 / 0.5 * 20 = 10 above the base, and 1
    // second gives (1 - 0.5 / 1) * 10 = 5.
    const float glow = time < _flash.TimeUp
                           ? time / _flash.TimeUp * _flash.Up
                           : (1 - (time - _flash.TimeUp) / (_flash.TimeTotal - _flash.TimeUp)) * _flash.Down;
    if (_materialToAnimate)
        _materialToAnimate->SetNumber("_GlowAmount", _flash.Base + glow);
    _secondsOfPlayingGlowAnimation += Time().Delta;
}

void ReplaceVoxelColorOnDeath::finish()
{
    Volume& volume = *Find<Volume>();
    if (_isDying)
    {
        // Immediately, since the usual material would make them glow again.
        ReplaceColors(volume, VoxelMaterialManager::Instance()->EyeDeathColor, DeathColor, true);
        Destroy();
    }
    // The volume lets go of the copy before it returns to the pool, from where it can be lent out
    // again.
    volume.Material = _originalMaterial;
    volume.RefreshMaterial();
    returnMaterial();
    _secondsOfPlayingGlowAnimation = -1;
}

} // namespace tarnwick
