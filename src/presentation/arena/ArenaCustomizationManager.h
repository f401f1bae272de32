#pragma once
#include "core/foundation/Singleton.h"
#include "core/input/TweenHash.h"
#include "engine/render/Material.h"

namespace tarnwick
{

class LevelEditorArenaSettings;
class Light;

/// Applies the level's colours to the stadium. All parts of the stadium share a few materials, so each change affects
/// all of them.
class ArenaCustomizationManager : public Singleton<ArenaCustomizationManager>
{
public:
    /// Path of the default settings, for levels that have none of their own. It is also their path in the editor's
    /// library.
    std::string ResourcePathToArenaSettings;
    std::shared_ptr<Material> SharedArenaWhiteLightsMaterial;
    std::shared_ptr<Material> SharedFloorMaterial;
    /// One for each ArenaStyle.
    std::vector<std::shared_ptr<Material>> SharedArenaMaterials, SharedUpgradeRoomMaterials;
    /// Minimum brightness of the upgrade room when a level dims the arena.
    float UpgradeRoomMinEmission = 1;
    TweenHash UpgradeRoomColorChangeHash;
    Ref<Light> ConstructionAreaTVLight;

    static void Describe(TypeOf<ArenaCustomizationManager>& type);

    void Initialize() { RefreshArenaAppearanceNextFrame(true); }
    /// Does nothing while the level hides the arena.
    void RefreshArenaAppearance(bool shouldRefreshAudience);
    /// If it is called several times in a frame, the last call counts.
    void RefreshArenaAppearanceNextFrame(bool refreshAudience);

    void OnArenaSettingsLoaded(LevelEditorArenaSettings& arenaSettings);
    void OnArenaSettingsDestroyed(const LevelEditorArenaSettings& arenaSettings);
    LevelEditorArenaSettings& GetDefaultSettings();
    /// The level's settings, or the default ones.
    LevelEditorArenaSettings& GetActiveSettings();

    const std::shared_ptr<Material>& GetArenaSharedMaterial();
    const std::shared_ptr<Material>& GetUpgradeRoomSharedMaterial();
    /// Fades from the colour of the previous call, even if the fade to that one did not finish.
    void LerpUpgradeRoomMaterialTo(const Colour& targetColor);

    /// Selects the level's settings in the editor, and adds them if there are none.
    void OnArenaSettingsButtonClickedInLevelEditor();

    void OnStarted() override;
    void OnFrame() override;

private:
    void refreshSoon();
    const std::shared_ptr<Material>& ofStyle(const std::vector<std::shared_ptr<Material>>& materials);

    Ref<LevelEditorArenaSettings> _defaultArenaSettingsTemplate, _arenaSettingsInLevel;
    bool _refreshSettingsNextFrame = false, _refreshAudienceNextFrame = false;
    Colour _upgradeLightColorFrom{0, 0, 0, 0}, _upgradeLightColorTo{0, 0, 0, 0};
};

} // namespace tarnwick
