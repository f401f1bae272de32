#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class LevelLightSettings;

/// Chooses which of the light settings in the scene applies, and applies it, both in play and in the editor.
class LevelEditorLightManager : public Singleton<LevelEditorLightManager>
{
public:
    /// The template for a level's own settings. A level without any is lit by the values of this template.
    std::string ResourcePathToLightSettings;

    static void Describe(TypeOf<LevelEditorLightManager>& type);
    void OnStarted() override;
    void OnFrame() override;

    void AddLightSettingInScene(LevelLightSettings& lightSettings);
    void RemoveLightSettingInScene(LevelLightSettings& lightSettings);
    void RefreshLightInScene(bool onlyRefreshForNewLightSettings = false);
    void RefreshLightInSceneNextFrame() { _refreshLightSettingsNextFrame = true; }
    LevelLightSettings& GetActiveLightSettings();
    LevelLightSettings& GetDefaultLightSettings() const;
    /// Switches off the settings of levels that were loaded in addition to the main one.
    void SwitchToMainLevelLightSettings();
    /// Selects the level's own settings. Creates them if the level has none.
    void OnLightSettingsButtonClickedInLevelEditor();

private:
    LevelLightSettings& choose() const;
    void onLevelCame();

    std::vector<Ref<LevelLightSettings>> _lightSettingsInScene;
    Ref<LevelLightSettings> _selectedLightSettings;
    bool _refreshLightSettingsNextFrame = false;
};

} // namespace tarnwick
