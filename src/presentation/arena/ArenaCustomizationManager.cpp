#include "presentation/arena/ArenaCustomizationManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "engine/render/Light.h"
#include "flow/LevelManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "presentation/arena/LevelEditorArenaSettings.h"
#include "presentation/audience/AudienceManager.h"

namespace tarnwick
{

void ArenaCustomizationManager::Describe(TypeOf<ArenaCustomizationManager>& type)
{
    type.Field("ResourcePathToArenaSettings", &ArenaCustomizationManager::ResourcePathToArenaSettings);
    type.Field("SharedArenaWhiteLightsMaterial", &ArenaCustomizationManager::SharedArenaWhiteLightsMaterial);
    type.Field("SharedFloorMaterial", &ArenaCustomizationManager::SharedFloorMaterial);
    type.Field("SharedArenaMaterials", &ArenaCustomizationManager::SharedArenaMaterials);
    type.Field("SharedUpgradeRoomMaterials", &ArenaCustomizationManager::SharedUpgradeRoomMaterials);
    type.Field("UpgradeRoomMinEmission", &ArenaCustomizationManager::UpgradeRoomMinEmission);
    type.Field("UpgradeRoomColorChangeHash", &ArenaCustomizationManager::UpgradeRoomColorChangeHash);
    type.Field("ConstructionAreaTVLight", &ArenaCustomizationManager::ConstructionAreaTVLight);
}

void ArenaCustomizationManager::OnStarted()
{
    for (Event<> event : {GlobalEvents::LevelEditorLevelOpened, GlobalEvents::LevelSpawned})
        GlobalEventManager::Instance()->AddEventListener(event, this, &ArenaCustomizationManager::refreshSoon);
}

void ArenaCustomizationManager::refreshSoon()
{
    // Wait until the level's settings have started and those of the previous level have been removed.
    DelegateScheduler::Instance()->Schedule(Callback<>(*this, [this] { RefreshArenaAppearance(true); }), 0.1);
}

void ArenaCustomizationManager::RefreshArenaAppearanceNextFrame(bool refreshAudience)
{
    _refreshSettingsNextFrame = true;
    _refreshAudienceNextFrame = refreshAudience;
}

void ArenaCustomizationManager::OnFrame()
{
    if (std::exchange(_refreshSettingsNextFrame, false))
        RefreshArenaAppearance(_refreshAudienceNextFrame);
}

void ArenaCustomizationManager::RefreshArenaAppearance(bool shouldRefreshAudience)
{
    if (LevelManager::Instance()->IsCurrentLevelHidingTheArena())
        return;
    LevelEditorArenaSettings& look = GetActiveSettings();
    GetArenaSharedMaterial()->SetColour("_EmissionColor", look.HighlightColor * look.HighlightEmission);
    LerpUpgradeRoomMaterialTo(look.HighlightColor * std::max(UpgradeRoomMinEmission, look.HighlightEmission));
    SharedArenaWhiteLightsMaterial->SetColour("_EmissionColor", look.LightsColor * look.LightsEmission);
    SharedFloorMaterial->SetColour("_Color", look.FloorColor);
    SharedFloorMaterial->SetNumber("_Glossiness", look.FloorSmoothness);
    SharedFloorMaterial->SetNumber("_Metallic", look.FloorMetallic);
    ConstructionAreaTVLight->Colour = look.HighlightColor;
    if (shouldRefreshAudience)
        AudienceManager::Instance()->InitializeAudienceDataForLevel(look);
    DispatchEvent(GlobalEvents::ArenaSettingsRefreshed);
}

void ArenaCustomizationManager::LerpUpgradeRoomMaterialTo(const Colour& targetColor)
{
    _upgradeLightColorFrom = std::exchange(_upgradeLightColorTo, targetColor);
    auto show = [this](float part)
    {
        GetUpgradeRoomSharedMaterial()->SetColour("_EmissionColor",
                                                  Lerp(_upgradeLightColorFrom, _upgradeLightColorTo, part));
    };
    Tween::Value(Self(), "UpgradeRoomColour", 0.0f, 1.0f, UpgradeRoomColorChangeHash.GetHash(),
                 Callback<float>(*this, show));
}

void ArenaCustomizationManager::OnArenaSettingsLoaded(LevelEditorArenaSettings& arenaSettings)
{
    _arenaSettingsInLevel = &arenaSettings;
}

void ArenaCustomizationManager::OnArenaSettingsDestroyed(const LevelEditorArenaSettings& arenaSettings)
{
    if (_arenaSettingsInLevel.Get() == &arenaSettings)
        _arenaSettingsInLevel = nullptr;
}

LevelEditorArenaSettings& ArenaCustomizationManager::GetDefaultSettings()
{
    if (!_defaultArenaSettingsTemplate)
        _defaultArenaSettingsTemplate =
            App::Current().Resources.Template<LevelEditorArenaSettings>(ResourcePathToArenaSettings);
    return *_defaultArenaSettingsTemplate;
}

LevelEditorArenaSettings& ArenaCustomizationManager::GetActiveSettings()
{
    return _arenaSettingsInLevel ? *_arenaSettingsInLevel : GetDefaultSettings();
}

const std::shared_ptr<Material>&
ArenaCustomizationManager::ofStyle(const std::vector<std::shared_ptr<Material>>& materials)
{
    const int style = GetActiveSettings().ArenaStyle;
    return materials.at(style >= 0 && style < std::ssize(materials) ? static_cast<size_t>(style) : 0);
}

const std::shared_ptr<Material>& ArenaCustomizationManager::GetArenaSharedMaterial()
{
    return ofStyle(SharedArenaMaterials);
}

const std::shared_ptr<Material>& ArenaCustomizationManager::GetUpgradeRoomSharedMaterial()
{
    return ofStyle(SharedUpgradeRoomMaterials);
}

void ArenaCustomizationManager::OnArenaSettingsButtonClickedInLevelEditor()
{
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    ObjectPlacedInLevel* placed = nullptr;
    if (const auto all = App::Current().World.All<LevelEditorArenaSettings>(); !all.empty())
        placed = all.front()->Find<ObjectPlacedInLevel>();
    else
    {
        placed = placement.CreateObjectFromTemplatePath(ResourcePathToArenaSettings);
        if (!placed)
            return;
        placed->SetTunableValuesToObjectsCurrentState();
    }
    placement.DeselectEverything();
    LevelEditorToolManager::Instance()->SetActiveTool(LevelEditorToolType::DragFreely);
    placement.Select(*placed);
}

} // namespace tarnwick
