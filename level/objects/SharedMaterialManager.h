#pragma once
#include "core/foundation/Singleton.h"
#include "engine/render/Material.h"

namespace tarnwick
{

class Sprite;

/// Hands out one copy of a material for each look, so that objects of one colour are drawn together.
class SharedMaterialManager : public Singleton<SharedMaterialManager>
{
public:
    /// The skins whose colour a level's author chooses.
    std::shared_ptr<Material> SharedFlatColorMaterial, SharedEmissiveMaterial, SharedTransparentMaterial;
    /// Stands for those three in a list of skins.
    std::shared_ptr<Sprite> LevelEditorColorPickerSprite;

    static void Describe(TypeOf<SharedMaterialManager>& type);

    std::shared_ptr<Material> GetSharedColorMaterial(const std::shared_ptr<Material>& originalMaterial,
                                                     const Colour& color, float metallic, float smoothness,
                                                     float alpha);
    std::shared_ptr<Material> GetSharedEmissiveMaterial(const std::shared_ptr<Material>& originalMaterial,
                                                        const Colour& color, float emission, float alpha);

private:
    /// By the material they were made of and what was changed, in steps too fine to see.
    using Copies = std::map<std::pair<std::shared_ptr<Material>, std::array<float, 6>>, std::shared_ptr<Material>>;
    Copies _colorMaterials, _emissiveMaterials;
};

} // namespace tarnwick
