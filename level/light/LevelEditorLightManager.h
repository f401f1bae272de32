#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class LevelLightSettings;

/// Chooses which of the light settings in the scene counts, and applies it; in play as in the editor.
class LevelEditorLightManager : public Singleton<LevelEditorLightManager>
{
public:
    /// The template of a level's own settings. Its values are the light of a level that has none.
    std::string ResourcePathToLightSettings;

    static void Describe(TypeOf<LevelEditorLightManager>& type);
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void AddLightSettingInScene(LevelLightSettings& lightSettings);
    void RemoveLightSettingInScene(LevelLightSettings& lightSettings);
    void RefreshLightInScene(bool onlyRefreshForNewLightSettings = false);
    void RefreshLightInSceneNextFrame() { _refreshLightSettingsNextFrame = true; }
    LevelLightSettings& GetActiveLightSettings();
    LevelLightSettings& GetDefaultLightSettings() const;
    /// Switches those of levels off that were loaded beside it.
    void SwitchToMainLevelLightSettings();
    /// Selects the level's own settings; a level without any gets them.
    void OnLightSettingsButtonClickedInLevelEditor();

private:
    LevelLightSettings& choose() const;
    void onLevelCame();

    std::vector<Ref<LevelLightSettings>> _lightSettingsInScene;
    Ref<LevelLightSettings> _selectedLightSettings;
    bool _refreshLightSettingsNextFrame = false;
};

} // namespace tarnwick
