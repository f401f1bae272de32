/*
 * Hands out changed copies of a material, and the same copy again when the original and the
 * rounded values are the same. Both getters build a key and leave the search to sharedCopy, which
 * calls their lambda only for a fresh copy. Rounding affects the key alone: the copy has the exact
 * values of whoever asked first. The two tables are separate because the six numbers of a key mean
 * different things in each.
 */
#include "level/objects/SharedMaterialManager.h"
#include "editor/inspector/CustomInspectorColorField.h"
#include "engine/ui/Sprite.h"

namespace tarnwick
{

namespace
{
// Makes nearly equal values meet in one key: 0.496 and 0.504 both become 50.
float hundredths(float value) { return std::rint(value * 100); }

// The original must not be null, because a miss copies it through the key. While the colour picker
// is open, stored copies are still found, but each miss returns a copy that the table doesn't
// know.
template <class Copies, class Change>
std::shared_ptr<Material> sharedCopy(Copies& copies, const typename Copies::key_type& key, Change change)
{
    if (auto known = copies.find(key); known != copies.end())
        return known->second;
    std::shared_ptr<Material> copy = key.first->Copy();
    change(*copy);
    // Not stored while a colour is being picked, because every colour on the way would fill the table.
    if (!CustomInspectorColorField::ColorPickerPopupExists())
        copies.emplace(key, copy);
    return copy;
}
} // namespace

void SharedMaterialManager::Describe(TypeOf<SharedMaterialManager>& type)
{
    type.Field("SharedFlatColorMaterial", &SharedMaterialManager::SharedFlatColorMaterial);
    type.Field("SharedEmissiveMaterial", &SharedMaterialManager::SharedEmissiveMaterial);
    type.Field("SharedTransparentMaterial", &SharedMaterialManager::SharedTransparentMaterial);
    type.Field("LevelEditorColorPickerSprite", &SharedMaterialManager::LevelEditorColorPickerSprite);
}

std::shared_ptr<Material>
SharedMaterialManager::GetSharedColorMaterial(const std::shared_ptr<Material>& originalMaterial, const Colour& color,
                                              float metallic, float smoothness, float alpha)
{
    // A part of 0.5 becomes 127. The alpha of the colour is left out, because the separate alpha
    // replaces it.
    auto byte = [](float part) { return std::trunc(part * 255); };
    const std::array look{byte(color.R),        byte(color.G),          byte(color.B),
                          hundredths(metallic), hundredths(smoothness), hundredths(alpha)};
    return sharedCopy(_colorMaterials, {originalMaterial, look},
                      [&](Material& copy)
                      {
                          copy.SetColour("_Color", color.WithAlpha(alpha));
                          copy.SetNumber("_Metallic", metallic);
                          copy.SetNumber("_Glossiness", smoothness);
                      });
}

std::shared_ptr<Material>
SharedMaterialManager::GetSharedEmissiveMaterial(const std::shared_ptr<Material>& originalMaterial, const Colour& color,
                                                 float emission, float alpha)
{
    auto fine = [](float part) { return std::round(part * 1000); };
    // The emission is not rounded, so the slightest difference in it leads to a separate copy.
    const std::array look{fine(color.R), fine(color.G), fine(color.B), fine(color.A), emission, hundredths(alpha)};
    return sharedCopy(_emissiveMaterials, {originalMaterial, look},
                      [&](Material& copy)
                      {
                          copy.SetColour("_Color", color.WithAlpha(alpha));
                          copy.SetColour("_EmissionColor", color.WithAlpha(1) * emission);
                      });
}

} // namespace tarnwick
