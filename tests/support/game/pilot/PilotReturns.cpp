#include "tests/support/game/pilot/PilotReturns.h"
#include "ai/CharacterTracker.h"
#include "engine/base/Text.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"
#include "story/OutsideArenaSpawnPoint.h"
#include "story/StoryCheckpoint.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "tests/support/game/pilot/PilotStory.h"
#include "tests/support/game/pilot/PilotStray.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/ChapterLoadingScreen.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/WinLoseDialog.h"

namespace tarnwick
{

namespace
{
/// Thrown to interrupt whatever the pilot is doing.
struct WayBack
{
    bool IsDeath;
};

/// Returns the name of the section that contains the checkpoint.
std::string nameOf(const Component& checkpoint)
{
    const SectionMember* member = checkpoint.Find<SectionMember>();
    for (const LevelSection* section : App::Current().World.All<LevelSection>())
        if (member && member->BelongsTo(section->SectionGuid) && LevelSectionManager::Instance()->IsShown(*section))
            return section->SectionName;
    return "the beginning";
}

/// Returns where a player who leaves now would continue. Empty if nowhere.
std::string activeCheckpoint()
{
    const LevelManager& levels = *LevelManager::Instance();
    if (const StoryCheckpoint* checkpoint = levels.GetActiveStoryCheckPointInLevel(false))
        return nameOf(*checkpoint);
    const OutsideArenaSpawnPoint *first = levels.GetOutsideArenaSpawnPointForInitialSpawn(true),
                                 *second = levels.GetOutsideArenaSpawnPointForInitialSpawn(false);
    return first && second ? nameOf(*first) : "";
}

/// True while the player sees the loading screen, which outlasts the loading itself a little.
bool isLoading()
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    return panels && panels->ChapterLoadingScreen->IsOpen();
}

bool isPlaying()
{
    const LevelManager* levels = LevelManager::Instance();
    const GameFlowManager* game = GameFlowManager::Instance();
    return levels && game && game->IsStoryMode() && !levels->IsSpawningCurrentLevel() && !isLoading() &&
           GameModeManager::IsCurrentLevelHidingTheArena() && game->HasRoundStarted();
}

bool hasLost() { return GameUIRoot::Instance()->WinLoseDialog->IsOpen(); }

Character* livingPlayer()
{
    const CharacterTracker* everybody = CharacterTracker::Instance();
    Character* player = everybody ? everybody->GetPlayer() : nullptr;
    return player && player->IsAlivePlayer() ? player : nullptr;
}

class Returns
{
public:
    explicit Returns(Pilot& pilot) : _pilot(pilot) {}

    void Watch()
    {
        if (!isPlaying() || hasLost())
            return;
        const std::string checkpoint = activeCheckpoint();
        if (checkpoint.empty())
            _pilot.Errors.push_back("There is no checkpoint to continue from");
        else if (checkpoint != _last)
            arriveAt(checkpoint);
        if (!_hasLeftSave && !isBeforeChapter() && Time().Now > _since + 1) // by then the game has written it
            leaveSave();
        Character* player = livingPlayer();
        const bool isNew = std::exchange(_player, player) != player; // nothing can kill it in its first frame
        if (!_pilot.Orders.Returns || returned() == std::size(plan) || Time().Now < _next || isNew || !mayLeave())
            return;
        throw WayBack{plan[returned()].IsDeath};
    }

    void GoBack(const WayBack& way)
    {
        std::string from = _last;
        tell(Format("{0} at {1}, {2} s after {3}", way.IsDeath ? "Dies" : "Quits", placeOfPlayer(),
                    static_cast<int>(Time().Now - _since), from));
        _pilot.Company = [&]
        {
            // The last enemy may fall after the player, and a robot that is running may still reach a checkpoint.
            if (isPlaying() && (hasLost() || GameUIRoot::Instance()->EscMenu->IsOpen()))
                from = activeCheckpoint();
        };
        way.IsDeath ? die() : quit();
        _pilot.Company = {};
        if (returned() < std::size(plan) / 2)
            leaveWhileLoading();
        ++returned();
        if (isBeforeChapter())
            return; // the chapter starts from the beginning
        _pilot.WaitFor("its next life", [] { return isPlaying() && !hasLost() && livingPlayer(); });
        if (const std::string now = activeCheckpoint(); now != from)
            _pilot.Errors.push_back(Format("The last checkpoint was {0}, but the game continues at {1}", from, now));
        _pilot.MovedOn();
        planNext();
    }

private:
    struct Return
    {
        bool IsDeath;
        float Soonest, Latest;
    };
    /// Seconds after the previous return.
    static constexpr Return plan[] = {{true, 2, 2}, {false, 2, 2}, {true, 4, 40}, {false, 4, 40}};

    size_t& returned() { return _returned[_last]; }

    /// True if the story is at a chapter's first value.
    static bool isBeforeChapter()
    {
        using enum MetagameProgress;
        return std::ranges::any_of(
            std::array{P5_DestroyedAlphaCentauri, P7_CompletedTowerAssault, P10_ConqueredBattlecruiser},
            [](MetagameProgress begin) { return MetagameProgressManager::Instance()->CurrentProgressEquals(begin); });
    }

    void tell(const std::string& line) const
    {
        if (_pilot.Orders.Tell)
            _pilot.Orders.Tell(line);
    }

    static std::string placeOfPlayer()
    {
        const Character* player = livingPlayer();
        return Pilot::PlaceOf(player ? player->Position() : Vector3());
    }

    void arriveAt(const std::string& checkpoint)
    {
        tell("Checkpoint " + checkpoint);
        if (_pilot.Orders.EndsAtCheckpoint && !_last.empty())
            throw Pilot::Landed();
        _last = checkpoint;
        _since = Time().Now;
        _hasLeftSave = _pilot.Orders.Saves.empty();
        planNext();
        if (_pilot.Stray && _pilot.Robot())
            _pilot.Stray->LookForEdges(*_pilot.Robot());
    }

    void leaveSave()
    {
        _hasLeftSave = true;
        const std::string folder =
            Format("{0}/{1}-{2}", _pilot.Orders.Saves, LevelManager::Instance()->GetLastSpawnedLevelID(), _last);
        std::filesystem::create_directories(folder);
        for (const char* file : SavedStory)
            std::filesystem::copy_file(_pilot.Game.Settings.Saves + "/" + file, folder + "/" + file,
                                       std::filesystem::copy_options::overwrite_existing);
    }

    void planNext()
    {
        if (returned() < std::size(plan))
            _next = Time().Now + _pilot.Whim.Float(plan[returned()].Soonest, plan[returned()].Latest);
    }

    /// Nobody can die before the test at the beginning of chapter 4, and cutscenes continue even if somebody dies in
    /// them.
    bool mayLeave()
    {
        if (!livingPlayer() || Time().Scale == 0)
            return false;
        return !plan[returned()].IsDeath || (!CutSceneManager::Instance()->ShouldGameIgnoreCharactersDying() &&
                                             !MetagameProgressManager::Instance()->CurrentProgressEquals(
                                                 MetagameProgress::P7_CompletedTowerAssault));
    }

    /// Kills the player repeatedly, since the mind can move to another body.
    void die()
    {
        _pilot.WaitFor("its end", hasLost,
                       []
                       {
                           if (Character* player = livingPlayer())
                               player->Kill(nullptr, DamageSourceType::ScriptedKill, 0);
                       });
        _pilot.PressButton("OnRestartButtonClicked");
    }

    void quit()
    {
        _pilot.Hands.Step(0, 0);
        _pilot.WaitFor(
            "the menu", [] { return GameUIRoot::Instance()->EscMenu->IsOpen(); },
            [&]
            {
                if (IsTimeFor(1))
                    _pilot.Hands.Cancel();
            });
        _pilot.PressButton("OnMainMenuClicked");
        const Ref<GameFlowManager> before = GameFlowManager::Instance();
        _pilot.PressButton("OnMainMenuConfirmClicked");
        continueFromTitle(before);
    }

    /// Escape leaves the loading screen for the title screen. Nothing may be lost by that.
    void leaveWhileLoading()
    {
        _pilot.Wait(_pilot.Whim.Float(0, 3));
        if (!isLoading())
            return;
        tell("Leaves the loading screen");
        const Ref<GameFlowManager> before = GameFlowManager::Instance();
        _pilot.Hands.Cancel();
        continueFromTitle(before);
    }

    /// Call it with the game that the player is leaving.
    void continueFromTitle(const Ref<GameFlowManager>& before)
    {
        _pilot.WaitFor(
            "the title screen",
            [&] { return !before && GameFlowManager::Instance() && GameFlowManager::Instance()->IsOnTitleScreen(); });
        _pilot.PressButton("OnPlaySingleplayerButtonClicked");
        _pilot.PressLabel("Story Mode");
        _pilot.PressButton("OnContinueClicked");
    }

    Pilot& _pilot;
    std::string _last;
    /// The number of returns at each checkpoint.
    std::map<std::string, size_t> _returned;
    double _next = 0, _since = 0;
    bool _hasLeftSave = false;
    Ref<Character> _player;
};
} // namespace

void FlyFromCheckpointToCheckpoint(Pilot& pilot, void (*chapter)(Pilot&))
{
    Returns returns(pilot);
    for (bool isOver = false; !isOver;)
    {
        pilot.Company = [&] { returns.Watch(); };
        std::optional<WayBack> way;
        try
        {
            chapter(pilot);
            isOver = true;
        }
        catch (const WayBack& chosen)
        {
            way = chosen;
        }
        pilot.Company = {};
        if (way)
            returns.GoBack(*way);
    }
}

} // namespace tarnwick
