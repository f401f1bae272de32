#include "level/sections/LevelSectionManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorInputManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/LevelSection.h"
#include "level/sections/SectionMember.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/LevelStreamingEvents.h"
#include "robot/character/Character.h"
#include "story/OutsideArenaSpawnPoint.h"
#include "story/StoryCheckpoint.h"

namespace tarnwick
{

namespace
{
void announceSections(bool someWereShown)
{
    DispatchEvent(GlobalEvents::SectionVisibilityChanged);
    if (someWereShown)
        DispatchEvent(GlobalEvents::SectionMadeVisible);
}

template <class Guids>
std::vector<ObjectPlacedInLevel*> membersOfAny(const Guids& guids)
{
    std::vector<ObjectPlacedInLevel*> objects;
    for (const SectionMember* member : App::Current().World.All<SectionMember>())
        if (std::ranges::any_of(guids, [&](const std::string& guid) { return member->BelongsTo(guid); }))
            if (ObjectPlacedInLevel* placed = member->Find<ObjectPlacedInLevel>())
                objects.push_back(placed);
    return objects;
}

/// The places where players of the story can continue, whether shown or not.
std::vector<const Component*> placesForPlayer()
{
    const World& world = App::Current().World;
    std::vector<const Component*> places;
    for (const StoryCheckpoint* checkpoint : world.All<StoryCheckpoint>(Look::Everywhere))
        if (!checkpoint->SpawnStoryAlly)
            places.push_back(checkpoint);
    for (const OutsideArenaSpawnPoint* point : world.All<OutsideArenaSpawnPoint>(Look::Everywhere))
        if (!point->DisableForInitialSpawning)
            places.push_back(point);
    return places;
}

bool isInShownSection(const Component* placed)
{
    const SectionMember* member = placed->Find<SectionMember>();
    return !member || member->ShouldShowSection();
}

void addTo(const std::string& sectionIDs, Character& robot)
{
    SectionMember* known = robot.Find<SectionMember>();
    SectionMember& member = known ? *known : robot.Self().Add<SectionMember>();
    member.SetScaleTransitionsDisabled(true);
    member.SetSectionIDs(sectionIDs);
}

/// A robot that is hidden cannot finish its construction, and would delay the fight when it appears.
Routine addWhenBuilt(std::string sectionIDs, Ref<Character> robot)
{
    co_await Until([&robot] { return !robot || robot->IsInitialized(); });
    if (robot)
        addTo(sectionIDs, *robot);
}
} // namespace

void LevelSectionManager::Describe(TypeOf<LevelSectionManager>& type)
{
    type.Field("ResourcesPathToLevelSectionTemplate", &LevelSectionManager::ResourcesPathToLevelSectionTemplate);
    type.Field("DisableAnimationHash", &LevelSectionManager::DisableAnimationHash);
    type.Field("EnableAnimationHash", &LevelSectionManager::EnableAnimationHash);
}

void LevelSectionManager::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &LevelSectionManager::onLevelSpawned);
    events.AddEventListener(GlobalEvents::LevelEditorLevelOpened, this, &LevelSectionManager::onLevelOpened);
}

void LevelSectionManager::showSavedSections(const std::vector<LevelSection*>& sections)
{
    for (const std::string& guid : GameDataManager::Instance()->GetSectionsVisible())
        for (const LevelSection* section : sections)
            if (section->SectionGuid == guid)
                _showingSections.insert(guid);
    // A saved run must not be a dead end. If the player could not be placed anywhere, the level starts from the
    // beginning.
    if (const auto places = placesForPlayer(); !places.empty() && std::ranges::none_of(places, isInShownSection))
        return _showingSections.clear();
    for (LevelSection* section : sections)
        if (section->EnabledOnLevelStart && IsShown(*section))
            section->MarkEnabledForLevelStart();
}

void LevelSectionManager::onLevelSpawned()
{
    _showingSections.clear();
    const std::vector<LevelSection*> sections = App::Current().World.All<LevelSection>(Look::Everywhere);
    if (GameModeManager::ShouldPersistSectionData())
        showSavedSections(sections);

    const LevelManager& levels = *LevelManager::Instance();
    const Object* playtestStart = WorkshopLevelManager::Instance()->GetPlaytestOverrideSpawnPoint();
    const SectionMember* startMember = playtestStart ? playtestStart->Find<SectionMember>() : nullptr;
    const bool showsFirstSections = _showingSections.empty() || levels.HasLevelRootsWaitingForDestruction();
    for (LevelSection* section : sections)
    {
        const std::string& guid = section->SectionGuid;
        if (showsFirstSections && startMember && startMember->BelongsTo(guid))
            _showingSections.insert(guid);
        if (showsFirstSections && !startMember && section->EnabledOnLevelStart && !section->HasEnabledForLevelStart() &&
            section->IsForThisDifficulty())
        {
            _showingSections.insert(guid);
            section->MarkEnabledForLevelStart();
        }
        if (section->HasDisableAnimation)
            _sectionsWithDisableAnimation.insert(guid);
        if (section->HasEnableAnimation)
            _sectionsWithEnableAnimation.insert(guid);
    }

    for (const LevelSection* section : sections)
        if (const SectionDisableSelector* selector = section->Find<SectionDisableSelector>())
            if (IsShown(*section) && levels.IsChildOfPrimaryLevelRoot(section->Self()))
                if (std::ranges::any_of(selector->GetGUIDsToDisableSectionFor(),
                                        [&](const std::string& other) { return IsShown(other); }))
                    _showingSections.erase(section->SectionGuid);
    announceSections(true);
}

void LevelSectionManager::SetShowing(const std::string& sectionGuid, bool isOn)
{
    if (GameModeManager::IsInLevelEditor())
        LevelEditorObjectPlacementManager::Instance()->DeselectEverything();
    if (IsShown(sectionGuid) == isOn)
        return;
    if (isOn)
        _showingSections.insert(sectionGuid);
    else
        _showingSections.erase(sectionGuid);
    announceSections(isOn);
    if (GameModeManager::ShouldPersistSectionData())
        GameDataManager::Instance()->SetSectionsVisible({_showingSections.begin(), _showingSections.end()});
}

void LevelSectionManager::SetShowing(const LevelSection& levelSection, bool isOn)
{
    // Clients also hear of the zones that switch sections, but only of those that are there on their own side at that
    // moment.
    const ObjectPlacedInLevel* placed = levelSection.Find<ObjectPlacedInLevel>();
    if (placed && IsShown(levelSection) != isOn && TheSession().IsServer() && !TheSession().IsSinglePlayer())
        LevelObjectStateEvent::Post(GlobalTargets::AllClients, placed->GetNetworkIndex(), isOn);
    SetShowing(levelSection.SectionGuid, isOn);
    if (isOn)
        _lastSectionNameShown = levelSection.SectionName;
}

void LevelSectionManager::ShowNewSection(const std::string& sectionGuid)
{
    _showingSections.insert(sectionGuid);
    announceSections(true);
}

void LevelSectionManager::SetAllShowing(bool setAllOn)
{
    if (setAllOn)
        for (const LevelSection* section : GetSections())
            _showingSections.insert(section->SectionGuid);
    else
        _showingSections.clear();
    announceSections(setAllOn);
}

bool LevelSectionManager::IsShown(const LevelSection& levelSection) const { return IsShown(levelSection.SectionGuid); }

bool LevelSectionManager::AllSectionsShowing() const
{
    return std::ranges::all_of(GetSections(), [&](const LevelSection* section) { return IsShown(*section); });
}

void LevelSectionManager::AddRobot(Character& robot, const SectionMember& sections) const
{
    addTo(sections.Sections, robot);
    if (!robot.IsDetached() && !sections.Sections.empty())
        RobotSectionsEvent::Post(GlobalTargets::AllClients, robot.GetNetworkID(), sections.Sections);
}

void LevelSectionManager::OnEvent(ClientLoadedLevelEvent& event)
{
    Connection* client = event.Source();
    if (!client || !TheSession().IsServer())
        return;
    for (const SectionMember* member : App::Current().World.All<SectionMember>(Look::Everywhere))
        if (const Character* robot = member->Find<Character>();
            robot && robot->IsAttachedAndAlive() && !member->Sections.empty())
            RobotSectionsEvent::Post(*client, robot->GetNetworkID(), member->Sections);
}

void LevelSectionManager::OnEvent(RobotSectionsEvent& event)
{
    Character* robot = CharacterTracker::Instance()->GetCharacterWithNetworkID(event.RobotID);
    if (robot && TheSession().IsClient())
        Start(addWhenBuilt(event.SectionIDs, robot));
}

std::string LevelSectionManager::GetDefaultSectionGuid() const
{
    // Guids of levels that were open before remain in the set, but new objects cannot join those sections.
    std::vector<LevelSection*> sections = GetSections();
    const size_t hidden = std::erase_if(sections, [&](const LevelSection* section) { return !IsShown(*section); });
    return hidden > 0 && sections.size() == 1 ? sections.front()->SectionGuid : std::string();
}

void LevelSectionManager::AddToDefaultSection(SectionMember& newMember) { _newMembers.emplace_back(newMember); }

void LevelSectionManager::OnLateFrame()
{
    if (_newMembers.empty())
        return;
    const std::string guid = GetDefaultSectionGuid();
    std::map<std::string, bool> isShown;
    for (const LevelSection* section : GetSections())
        isShown[section->SectionGuid] = IsShown(*section);
    for (const Ref<SectionMember>& member : std::exchange(_newMembers, {}))
    {
        if (!member)
            continue;
        std::vector<std::string> own = member->GetSectionGUIDs(); // a copy has those of its original
        std::erase_if(own, [&](const std::string& id) { return !isShown.contains(id); });
        const bool staysVisible = std::ranges::any_of(own, [&](const std::string& id) { return isShown[id]; });
        member->StoreSectionIDs(staysVisible ? Join(own, ",") : guid);
    }
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    DispatchEvent(GlobalEvents::LevelEditorSelectionChanged);
}

std::vector<LevelSection*> LevelSectionManager::GetSections() const { return App::Current().World.All<LevelSection>(); }

std::vector<ToggleListOption> LevelSectionManager::GetSectionOptions() const
{
    std::vector<ToggleListOption> options;
    for (const LevelSection* section : GetSections())
        options.push_back({.Value = section->SectionGuid, .DisplayName = section->SectionName});
    return options;
}

std::vector<ObjectPlacedInLevel*> LevelSectionManager::GetVisibleObjects() const
{
    return membersOfAny(_showingSections);
}

std::vector<ObjectPlacedInLevel*> LevelSectionManager::GetSectionMembers(const std::string& sectionID) const
{
    return membersOfAny(std::array{sectionID});
}

void LevelSectionManager::CreateSection() const
{
    LevelEditorObjectPlacementManager::Instance()->CreateObjectFromTemplatePath(ResourcesPathToLevelSectionTemplate);
}

void LevelSectionManager::InspectSection(LevelSection& levelSection) const
{
    LevelEditorToolManager::Instance()->SetActiveTool(LevelEditorToolType::DragFreely);
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    placement.TemporarilyDeselectEverything();
    placement.Select(*levelSection.Find<ObjectPlacedInLevel>());
}

void LevelSectionManager::DeleteSection(LevelSection& levelSection) const
{
    InspectSection(levelSection);
    LevelEditorObjectPlacementManager::Instance()->DeleteCurrentSelection();
}

void LevelSectionManager::OnFrame()
{
    const Input& input = App::Current().Get<Input>();
    if (!GameModeManager::IsInLevelEditor() || !input.WentDown(Key::H) || !LevelEditorInputManager::IsViewFree())
        return;
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    if (!placement.HasObjectsSelected())
        return DispatchEvent(GlobalEvents::LevelEditorUnhideTemporarilyHiddenItems);
    for (const ObjectPlacedInLevel* placed : std::vector(placement.GetSelectedSceneObjects()))
        if (SectionMember* member = placed->Find<SectionMember>())
            member->SetTemporarilyHidden();
    placement.DeselectEverything();
}

} // namespace tarnwick
