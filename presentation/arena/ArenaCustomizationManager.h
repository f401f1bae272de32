#pragma once
#include "core/foundation/Singleton.h"
#include "core/input/TweenHash.h"
#include "engine/render/Material.h"

namespace tarnwick
{

class LevelEditorArenaSettings;
class Light;

/// Dresses the stadium in the colours of the level. All its pieces share a few materials, so one change shows on all.
class ArenaCustomizationManager : public Singleton<ArenaCustomizationManager>
{
public:
    /// The look of levels that have none of their own, and where the editor's library has it.
    std::string ResourcePathToArenaSettings;
    std::shared_ptr<Material> SharedArenaWhiteLightsMaterial;
    std::shared_ptr<Material> SharedFloorMaterial;
    /// One for each ArenaStyle.
    std::vector<std::shared_ptr<Material>> SharedArenaMaterials, SharedUpgradeRoomMaterials;
    /// The upgrade room stays so bright when a level dims the arena.
    float UpgradeRoomMinEmission = 1;
    TweenHash UpgradeRoomColorChangeHash;
    Ref<Light> ConstructionAreaTVLight;

    static void Describe(TypeOf<ArenaCustomizationManager>& type);

    void Initialize() { RefreshArenaAppearanceNextFrame(true); }
    /// Nothing while the level hides the arena.
    void RefreshArenaAppearance(bool shouldRefreshAudience);
    /// Of several calls in a frame the last one counts.
    void RefreshArenaAppearanceNextFrame(bool refreshAudience);

    void OnArenaSettingsLoaded(LevelEditorArenaSettings& arenaSettings);
    void OnArenaSettingsDestroyed(const LevelEditorArenaSettings& arenaSettings);
    LevelEditorArenaSettings& GetDefaultSettings();
    /// The level's, or the default ones.
    LevelEditorArenaSettings& GetActiveSettings();

    const std::shared_ptr<Material>& GetArenaSharedMaterial();
    const std::shared_ptr<Material>& GetUpgradeRoomSharedMaterial();
    /// Fades from the colour that was asked for last, even where that one was not reached.
    void LerpUpgradeRoomMaterialTo(const Colour& targetColor);

    /// Selects the level's settings, which it adds where there are none.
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
