#pragma once
#include "core/foundation/Singleton.h"
#include "engine/render/Material.h"

namespace tarnwick
{

class Sprite;

/// Provides one shared copy of a material per look, so that objects of the same colour can be drawn together.
class SharedMaterialManager : public Singleton<SharedMaterialManager>
{
public:
    /// The skins whose colour the author of a level can choose.
    std::shared_ptr<Material> SharedFlatColorMaterial, SharedEmissiveMaterial, SharedTransparentMaterial;
    /// Represents those three in a list of skins.
    std::shared_ptr<Sprite> LevelEditorColorPickerSprite;

    static void Describe(TypeOf<SharedMaterialManager>& type);

    std::shared_ptr<Material> GetSharedColorMaterial(const std::shared_ptr<Material>& originalMaterial,
                                                     const Colour& color, float metallic, float smoothness,
                                                     float alpha);
    std::shared_ptr<Material> GetSharedEmissiveMaterial(const std::shared_ptr<Material>& originalMaterial,
                                                        const Colour& color, float emission, float alpha);

private:
    /// Keyed by the original material and the changed values, rounded to steps too fine to see.
    using Copies = std::map<std::pair<std::shared_ptr<Material>, std::array<float, 6>>, std::shared_ptr<Material>>;
    Copies _colorMaterials, _emissiveMaterials;
};

} // namespace tarnwick
