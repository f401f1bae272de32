#include "presentation/arena/ArenaPieces.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Toggle.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "presentation/arena/ArenaCustomizationManager.h"
#include "presentation/arena/LevelEditorArenaSettings.h"
#include "voxel/Volume.h"

namespace tarnwick
{

namespace
{
constexpr Event<> eventsThatMayHideTheArena[] = {GlobalEvents::LevelEditorStarted, GlobalEvents::LevelEditorLevelOpened,
                                                 GlobalEvents::HideArenaToggleChanged, GlobalEvents::LevelSpawned};
}

void ArenaMaterialSwapper::Describe(TypeOf<ArenaMaterialSwapper>& type)
{
    type.Field("IsUpgradeRoom", &ArenaMaterialSwapper::IsUpgradeRoom);
}

void ArenaMaterialSwapper::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::ArenaSettingsRefreshed, this,
                                                     &ArenaMaterialSwapper::refresh);
}

void ArenaMaterialSwapper::refresh()
{
    ArenaCustomizationManager& looks = *ArenaCustomizationManager::Instance();
    if (_renderer)
        _renderer->Material = IsUpgradeRoom ? looks.GetUpgradeRoomSharedMaterial() : looks.GetArenaSharedMaterial();
}

void ArenaBannerSwapper::Describe(TypeOf<ArenaBannerSwapper>& type)
{
    type.Field("MeshAlternatives", &ArenaBannerSwapper::MeshAlternatives);
    type.Field("BannerMeshFilter", &ArenaBannerSwapper::BannerMeshFilter);
}

void ArenaBannerSwapper::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::ArenaSettingsRefreshed, this,
                                                     &ArenaBannerSwapper::refresh);
}

void ArenaBannerSwapper::refresh()
{
    const int style = ArenaCustomizationManager::Instance()->GetActiveSettings().BannerStyle;
    if (style >= 0 && style < std::ssize(MeshAlternatives))
        BannerMeshFilter->Mesh = MeshAlternatives[static_cast<size_t>(style)];
}

void ShowHideArenaMesh::Describe(TypeOf<ShowHideArenaMesh>& type)
{
    type.Field("IsSimpleLower", &ShowHideArenaMesh::IsSimpleLower);
    type.Field("IsSimpleUpper", &ShowHideArenaMesh::IsSimpleUpper);
    type.Field("IsDetailedLower", &ShowHideArenaMesh::IsDetailedLower);
    type.Field("IsDetailedUpper", &ShowHideArenaMesh::IsDetailedUpper);
}

void ShowHideArenaMesh::OnStarted()
{
    for (Event<> event : {GlobalEvents::LevelSpawned, GlobalEvents::ArenaSettingsRefreshed})
        GlobalEventManager::Instance()->AddEventListener(event, this, &ShowHideArenaMesh::refresh);
    refresh();
}

void ShowHideArenaMesh::refresh()
{
    const LevelEditorArenaSettings& look = ArenaCustomizationManager::Instance()->GetActiveSettings();
    Self().SetActive((look.SimpleLowerArena ? IsSimpleLower : IsDetailedLower) ||
                     (look.SimpleUpperArena ? IsSimpleUpper : IsDetailedUpper));
}

void HideIfLevelHidesArena::Describe(TypeOf<HideIfLevelHidesArena>& type)
{
    type.Field("HideOnlyInMultiplayer", &HideIfLevelHidesArena::HideOnlyInMultiplayer);
}

void HideIfLevelHidesArena::OnStarted()
{
    for (Event<> event : eventsThatMayHideTheArena)
        GlobalEventManager::Instance()->AddEventListener(event, this, &HideIfLevelHidesArena::refresh);
}

void SpreadsLayer::OnCreated()
{
    Self().Walk(
        [layer = Self().Layer()](Object& below)
        {
            if (below.Layer() == 0 && !below.Find<Collider>())
                below.SetLayer(layer);
            if (Volume* voxels = below.Find<Volume>(); voxels && voxels->ChunkLayer == 0)
                voxels->ChunkLayer = layer;
            return true;
        });
}

void HideIfLevelHidesArena::refresh()
{
    if (GameModeManager::IsInLevelEditor())
        Self().SetActive(!LevelEditorDataManager::Instance()->IsCurrentLevelHidingTheArena());
    else if (HideOnlyInMultiplayer)
        Self().SetActive(!GameModeManager::IsMultiplayer());
    else
        Self().SetActive(!LevelManager::Instance()->IsCurrentLevelHidingTheArena());
}

void HideArenaToggle::Describe(TypeOf<HideArenaToggle>& type)
{
    type.Method("OnToggleChanged", &HideArenaToggle::OnToggleChanged);
}

void HideArenaToggle::OnToggleChanged()
{
    LevelEditorDataManager::Instance()->SetArenaIsHidden(Find<Toggle>()->IsOn());
}

} // namespace tarnwick
