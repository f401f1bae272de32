#include "tests/support/game/pilot/PilotStory.h"
#include "ai/CharacterTracker.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/describe/Record.h"
#include "engine/render/Camera.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Toggle.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/levels/LevelLists.h"
#include "flow/records/GameData.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "tests/support/game/pilot/PilotModes.h"
#include "tests/support/game/pilot/PilotReturns.h"
#include "ui/GameUIRoot.h"
#include "ui/story/StoryModeChapterSelect.h"
#include "ui/title/TitleScreenUI.h"

namespace tarnwick
{

namespace
{
constexpr int anyNumber = 1000;

/// The first two chapters are fought in the arena, level by level. After the last fight there is no ride in the lift.
void flyArenaChapter(Pilot& pilot, void (*leave)(Pilot&))
{
    FlyArenaRounds(pilot, pilot.Orders.Levels.value_or(anyNumber));
    if (GameFlowManager::Instance()->HasWonRound() && !GameFlowManager::Instance()->HasLostRound() &&
        !LevelManager::Instance()->ShouldReturnToElevatorAfterVictory())
        leave(pilot);
}

void flyChapter1(Pilot& pilot) { flyArenaChapter(pilot, LeaveThroughGarbageGate); }
void flyChapter2(Pilot& pilot) { flyArenaChapter(pilot, LetGarbageRobotsCarryOff); }

constexpr void (*chapters[])(Pilot&) = {flyChapter1, flyChapter2, FlyChapter3, FlyChapter4, FlyChapter5};

/// Returns the first chapter to play. Null if the pilot does not know that chapter.
std::optional<int> chapterOf(const PilotOrders& orders)
{
    const int chapter = orders.Which.empty() ? 1 : ToInt(orders.Which).value_or(0);
    return chapter < 1 || chapter > static_cast<int>(std::size(chapters)) ? std::nullopt : std::optional(chapter);
}

void chooseDifficulty(Pilot& pilot, const Dropdown& dropdown)
{
    if (SettingsManager::Instance()->GetStoryDifficultyLevel() == pilot.Orders.Difficulty)
        return;
    pilot.Wait(0.5);
    pilot.Hands.Click(dropdown.Self());
    pilot.Wait(0.5);
    const std::vector<Toggle*> rows = dropdown.Self().ChildNamed("Dropdown List")->AllBelow<Toggle>();
    pilot.Hands.Click(rows.at(static_cast<size_t>(pilot.Orders.Difficulty))->Self());
    pilot.Wait(0.5);
}

using Texts = std::map<std::string, std::string>;

bool isAmong(const std::string& id, const std::string& ids) { return ids.find(id) != std::string::npos; }

/// Returns the section ids that the save of a player in that section would contain. In chapter 3 these are all the
/// sections that the zones on the way have shown by then. Its zones are listed in the order of the way.
std::vector<std::string> sectionsAt(const std::string& level, const PilotOrders& orders)
{
    std::vector<Texts> sections;
    std::vector<std::string> zones;
    const std::shared_ptr<LevelEditorLevelData> document = LevelEditorLevelData::LoadBuiltIn(level);
    if (document && document->RootLevelObject)
        for (const LevelEditorLevelObject& object : document->RootLevelObject->Children)
        {
            Texts texts;
            if (object.CustomInspectorStringValues)
                for (const auto& value : *object.CustomInspectorStringValues)
                    texts[value->FieldName] = value->Value.value_or("");
            if (object.CustomInspectorBoolValues)
                for (const auto& value : *object.CustomInspectorBoolValues)
                    texts[value->FieldName] = value->Value ? "yes" : "no";
            if (texts.contains("ZoneID"))
                zones.push_back(texts["ZoneID"]);
            const std::string& difficulties = texts["Difficulties"];
            if (texts.contains("SectionGuid") &&
                (difficulties.empty() || isAmong(ToText(static_cast<int>(orders.Difficulty)), difficulties)))
                sections.push_back(texts);
        }
    const auto goal =
        std::ranges::find_if(sections, [&](Texts& texts) { return texts["SectionName"] == orders.Section; });
    if (goal == sections.end())
        throw Pilot::GaveUp(Format("{0} has no section {1}", level, orders.Section));
    const std::string& wanted = (*goal)["SectionGuid"];
    if (chapterOf(orders) != 3)
    {
        std::vector<std::string> visible{wanted};
        // Checkpoints are listed from last to first. At the first one of chapter 4, the player still stands in the
        // place where the level has started.
        const bool isFirst =
            chapterOf(orders) == 4 &&
            std::none_of(goal + 1, sections.end(), [](Texts& texts) { return texts["SectionName"].starts_with("at"); });
        for (Texts& texts : sections)
            if (isFirst && texts["EnabledOnLevelStart"] == "yes" &&
                !isAmong((*goal)["EnableOnTriggers"], texts["DisableOnTriggers"]))
                visible.push_back(texts["SectionGuid"]);
        return visible;
    }
    std::set<std::string> shown;
    for (size_t i = 0; i < zones.size() && !shown.contains(wanted); ++i)
        for (Texts& texts : sections)
        {
            if (isAmong(zones[i], texts["DisableOnTriggers"]))
                shown.erase(texts["SectionGuid"]);
            else if (isAmong(zones[i], texts["EnableOnTriggers"]))
                shown.insert(texts["SectionGuid"]);
        }
    return {shown.begin(), shown.end()};
}

/// Uses the panel at the end of the chapter, which reloads the scene.
void leaveChapter(Pilot& pilot)
{
    const Ref<GameFlowManager> before = GameFlowManager::Instance();
    pilot.PressButton("OnMainMenuClicked");
    pilot.WaitFor("the next chapter",
                  [&]
                  {
                      const LevelManager* levels = LevelManager::Instance();
                      return !before && levels && GameFlowManager::Instance()->IsStoryMode() &&
                             !levels->GetLastSpawnedLevelID().empty() && !levels->IsSpawningCurrentLevel();
                  });
    pilot.MovedOn();
}

/// A player whom the story has taken to the next chapter may not have a robot yet. That is not a defeat.
bool isOver(const Pilot& pilot, int chapter)
{
    return (GameFlowManager::Instance()->HasLostRound() && !HasStoryReached(BeginOfChapter(chapter + 1))) ||
           pilot.LevelsWon >= pilot.Orders.Levels.value_or(anyNumber);
}
} // namespace

MetagameProgress BeginOfChapter(int chapter)
{
    using enum MetagameProgress;
    constexpr MetagameProgress begins[] = {P0_None,
                                           P2_FirstHumanEscaped,
                                           P5_DestroyedAlphaCentauri,
                                           P7_CompletedTowerAssault,
                                           P10_ConqueredBattlecruiser,
                                           P12_DefeatedStoryMode};
    return begins[chapter - 1];
}

bool HasStoryReached(MetagameProgress progress)
{
    const MetagameProgressManager* story = MetagameProgressManager::Instance();
    return story && story->CurrentProgressHasReached(progress);
}

void SaveStoryToGoOnWith(App& game, const PilotOrders& orders)
{
    MetagameProgressManager::MetagameData story;
    // With a chapter's first value, the game would start the chapter from the beginning.
    const int begin = static_cast<int>(BeginOfChapter(chapterOf(orders).value_or(1))),
              past = orders.Section.empty() ? 0 : 1;
    story.CurrentProgress = story.HighestProgressReached = static_cast<MetagameProgress>(begin + past);
    Files::WriteText(game.Settings.Saves + "/MetagameData.json", WriteRecord(game.Types, story));
    if (orders.Arena.empty())
        return;
    GameData run;
    run.CurentLevelID = orders.Arena;
    const std::string list = "flow/lists/Story";
    bool isThere = false;
    for (const auto& level : LevelLists::Parse(game.Resources.Text(list).value(), list))
    {
        // Each later chapter starts a new run, and its first level names the progress that it begins with.
        if (level->FirstLevelIfProgressReached == story.CurrentProgress &&
            story.CurrentProgress != MetagameProgress::P0_None)
            run.LevelIDsBeatenThisPlaythrough.clear();
        if (level->LevelID == orders.Arena)
        {
            isThere = true;
            if (!orders.Section.empty())
                run.CurrentLevelSectionsVisible = sectionsAt(level->TemplateName, orders);
            break;
        }
        run.LevelIDsBeatenThisPlaythrough.push_back(level->LevelID);
    }
    if (!isThere)
        throw Pilot::GaveUp("The story has no level " + orders.Arena);
    run.AvailableSkillPoints = static_cast<int>(run.LevelIDsBeatenThisPlaythrough.size());
    Files::WriteText(game.Settings.Saves + "/StoryModeData.json", WriteRecord(game.Types, run));
}

void StartChapter(Pilot& pilot)
{
    const std::optional<int> chapter = chapterOf(pilot.Orders);
    if (!chapter)
        throw Pilot::GaveUp("The pilot does not know chapter " + pilot.Orders.Which);
    pilot.PressButton("OnPlaySingleplayerButtonClicked");
    pilot.PressLabel("Story Mode");
    chooseDifficulty(pilot, *GameUIRoot::Instance()->TitleScreenUI->ChapterSelectUI->StoryModeDifficultyDropDown);
    const bool goesOn = *chapter == 1 || !pilot.Orders.Arena.empty() || !pilot.Orders.Section.empty();
    pilot.PressButton(goesOn ? "OnContinueClicked" : Format("OnChapter{0}Clicked", *chapter));
}

void FlyStory(Pilot& pilot)
{
    // Waits at the title screen as people do. A ship's second shield is not charged until some time after the program
    // starts.
    pilot.Wait(pilot.Orders.Levels ? 15 : 0);
    StartChapter(pilot);
    int chapter = *chapterOf(pilot.Orders);
    for (const bool playsAll = pilot.Orders.Which.empty(); chapter <= static_cast<int>(std::size(chapters)); ++chapter)
    {
        chapter < 3 ? chapters[chapter - 1](pilot) : FlyFromCheckpointToCheckpoint(pilot, chapters[chapter - 1]);
        if (isOver(pilot, chapter))
            return;
        pilot.WaitFor("the end of the chapter", [&] { return HasStoryReached(BeginOfChapter(chapter + 1)); });
        pilot.MovedOn();
        if (chapter >= 2 && chapter <= 4) // the first chapter ends with a goodbye, the last one with the credits
            leaveChapter(pilot);
        if (pilot.Orders.Tell)
            pilot.Orders.Tell(Format("Chapter {0} is over", chapter));
        if (!playsAll)
            return;
    }
}

bool FightHunter(Pilot& pilot, const FirstPersonMover& robot, float near, bool alsoBeyondReach)
{
    constexpr int patience = 90; // with an enemy that it never hits
    if (pilot.SecondsSinceItMovedOn() > patience)
        return false;
    Character* hunter = nullptr;
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        if (enemy && enemy->IsAlive() && enemy->Self().IsActive() && enemy->IsAIEnabled())
            if (const float distance = Distance(enemy->Position(), robot.Position());
                distance < near && (alsoBeyondReach || pilot.Legs.CanCharge(robot.Position(), enemy->Position())))
            {
                hunter = enemy;
                near = distance;
            }
    if (hunter)
        pilot.Fighter.FightWith(robot, *hunter);
    return hunter;
}

void BreakThing(Pilot& pilot, const FirstPersonMover& robot, const Vector3& thing)
{
    constexpr double stroke = 1.333;
    const double now = Time().UnscaledNow, strokes = std::floor(now / stroke);
    const WeaponType weapon = robot.GetEquippedWeaponType();
    const Vector3 way = (thing - robot.Position()).Flat();
    const float distance = way.Length(), farthest = weapon == WeaponType::Hammer ? 7 : 5,
                reach = farthest - 0.7f * static_cast<float>(static_cast<int>(strokes) % 4);
    const Camera* camera = weapon == WeaponType::Bow ? robot.GetPlayerCamera() : nullptr; // it aims from there
    pilot.Hands.Look(robot, YawOf(camera ? thing - camera->Position() : way));
    pilot.Hands.Step(0, distance > reach ? 1 : distance < reach - 1.5f ? -1 : 0);
    if (robot.HaveBowEquiped())
        pilot.Hands.Draw(now - strokes * stroke > 0.18);
    else if (IsTimeFor(stroke))
        weapon == WeaponType::None ? pilot.Hands.Use() : pilot.Hands.Strike();
}

} // namespace tarnwick
