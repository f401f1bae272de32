#pragma once
#include "core/foundation/Singleton.h"
#include "engine/render/Material.h"

namespace tarnwick
{

class LevelLightSettings;

/// Sets the sky, ambient light and fog in the Environment on the same object.
class SkyBoxManager : public Singleton<SkyBoxManager>
{
public:
    Colour Chapter3AmbientColor;
    float Chapter2FogEndDistance = 0, Chapter2FogStartDistance = 0;
    /// Levels store an index into this list. An invalid index selects the first sky.
    std::vector<std::shared_ptr<Material>> LevelConfigurableSkyboxes;

    static void Describe(TypeOf<SkyBoxManager>& type);

    void Initialize() { _currentSkybox = nullptr; }
    void RefreshSkyboxAmbientLightAndFog(const LevelLightSettings& lightSettings);
    /// Remains until the light settings select a different sky than before.
    void SetSkyboxToChapter3Indoors();
    void SetChapter3IntroSkybox();
    void SetChapter2EscapeFog();

private:
    std::shared_ptr<Material> skyFor(const LevelLightSettings& settings);

    std::shared_ptr<Material> _customSkybox, _gradientSkybox, _currentSkybox;
};

} // namespace tarnwick
