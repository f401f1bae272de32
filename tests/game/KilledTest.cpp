#include "editor/LevelEditorCameraController.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/render/Camera.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "game/Game.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/pilot/PilotEditor.h"
#include "tests/support/game/pilot/PilotModes.h"
#include <csignal>
#include <ctime>
#include <gtest/gtest.h>
#include <iostream>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
EACH_TEST_RUNS_APART;

/// What a game has reported about its saves. Stored in memory that outlives the game's process.
class Diary
{
public:
    /// Call `Saving` before the state can be written, and `Saved` once it has been.
    void Saving(int state) { _next = state; }
    void Saved(int state) { _next = _last = state; }
    /// Allows both states, since the previous game may have been killed between the two calls.
    void ExpectToFind(int state) const
    {
        if (state != _last && state != _next)
            throw Pilot::GaveUp("Saved was " + std::to_string(_last) + " and maybe " + std::to_string(_next) +
                                ", but the game goes on with " + std::to_string(state));
    }
    int Last() const { return _last; }

private:
    std::atomic<int> _last = 0, _next = 0;
};

Diary* diary;
Random chance(0);

/// Kills this process within this many seconds of processor time, so that a busy machine makes no difference. The
/// system does it, wherever the program is at that moment.
void dieWithin(double seconds)
{
    sigevent how{};
    how.sigev_notify = SIGEV_SIGNAL;
    how.sigev_signo = SIGKILL;
    timer_t timer;
    const long nanoseconds = 1 + static_cast<long>(chance.Float(0, static_cast<float>(seconds)) * 1e9);
    const itimerspec when{{}, {nanoseconds / 1'000'000'000, nanoseconds % 1'000'000'000}};
    if (timer_create(CLOCK_PROCESS_CPUTIME_ID, &how, &timer) != 0 || timer_settime(timer, 0, &when, nullptr) != 0)
        throw std::runtime_error("Cannot create a timer");
}

/// Returns the save folder of that process's only TestApp.
std::string savesOf(pid_t process)
{
    return std::filesystem::temp_directory_path() / ("tarnwick-test-" + std::to_string(process) + "-1");
}

void removeSaves(std::string& saves)
{
    if (!saves.empty())
        std::filesystem::remove_all(saves);
    saves.clear();
}

void inherit(TestApp& app, const std::string& saves)
{
    setenv("XDG_CACHE_HOME", app.Settings.Saves.c_str(), 1);
    if (saves.empty())
        return;
    std::filesystem::rename(saves, app.Settings.Saves);
    app.Preferences = Preferences(app.Settings.Saves + "/preferences");
}

/// Plays several games one after the other. Each is killed, and the next one continues with its saves.
void expectNothingIsLost(void (*life)(Pilot&))
{
    constexpr int livesOfOneFolder = 40; // otherwise its run would get too hard
    const char *kills = std::getenv("TARNWICK_KILLS"), *seed = std::getenv("TARNWICK_FUZZ_SEED");
    const int count = kills ? std::atoi(kills) : std::getenv("TARNWICK_LONG") ? 50 : 2;
    std::string saves; // the previous game's folder
    void* shared = mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(shared, MAP_FAILED);
    chance.Seed(seed ? std::stoull(seed) : 1);
    for (int i = 0; i < count; ++i)
    {
        if (i % livesOfOneFolder == 0)
        {
            removeSaves(saves);
            diary = new (shared) Diary;
        }
        const uint64_t fate = static_cast<uint64_t>(chance.Int(1, 1'000'000));
        const pid_t game = fork();
        ASSERT_GE(game, 0);
        if (game == 0)
        {
            chance.Seed(fate);
            TestApp app;
            inherit(app, saves);
            Pilot pilot(app, {.Seed = fate, .Unhurt = true});
            AddGame(app);
            app.World.LoadScene("Gameplay");
            pilot.Fly(life);
            for (const std::string& error : pilot.Errors)
                std::cout << error << std::endl;
            _exit(1);
        }
        saves = savesOf(game);
        int end = 0;
        ASSERT_EQ(waitpid(game, &end, 0), game);
        ASSERT_TRUE(WIFSIGNALED(end) && WTERMSIG(end) == SIGKILL)
            << "after " << i << " kills; its saves are in " << saves;
    }
    std::cout << count << " kills; " << diary->Last() << " was the last saved value" << std::endl;
    removeSaves(saves);
}
} // namespace

TEST(KilledTest, ARunGoesOnWithAllLevelsThatWereWon)
{
    expectNothingIsLost(
        [](Pilot& pilot)
        {
            pilot.PressButton("OnPlaySingleplayerButtonClicked");
            pilot.PressLabel("Endless Mode");
            pilot.WaitFor("its run", [] { return GameModeManager::Is(GameMode::Endless); });
            const auto won = [] { return GameDataManager::Instance()->GetNumberOfLevelsWon(); };
            diary->ExpectToFind(won());
            diary->Saved(won());
            // A level won in one frame must be in the file by the end of the next.
            pilot.Company = [won, frames = 0]() mutable
            {
                frames = won() == diary->Last() ? 0 : frames + 1;
                diary->Saving(won());
                if (frames > 1)
                    diary->Saved(won());
            };
            dieWithin(2);
            FlyArenaRounds(pilot, 1000);
        });
}

TEST(KilledTest, TheEditorOpensTheLevelAsItWasSaved)
{
    expectNothingIsLost(
        [](Pilot& pilot)
        {
            EditorHands hands(pilot);
            hands.OpenEditor();
            const auto things = []
            { return static_cast<int>(LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel().size()); };
            if (diary->Last() > 0)
                diary->ExpectToFind(things());
            else
                hands.Press("Bar", "Save");
            diary->Saved(things());
            const auto& placement = *LevelEditorObjectPlacementManager::Instance();
            if (placement.GetAllObjectsInLevel().empty())
                hands.Place("Block", {-22, 0, -20});
            else // clicks whichever copy is in front
                pilot.Game.Click(EditorHands::OnScreen(
                    *EditorHands::Rig().Camera, placement.GetAllObjectsInLevel().back()->GetCenterOfBoundsPosition()));
            pilot.Wait(0.2);
            hands.Expect("something can be copied", !placement.GetSelectedSceneObjects().empty());
            dieWithin(0.6);
            while (true)
            {
                diary->Saving(things());
                hands.Press("Bar", "Save");
                hands.Expect("the level is saved", !LevelEditorDataManager::Instance()->CurrentLevelNeedsSaving());
                diary->Saved(things());
                hands.Strike(Key::D, true);
            }
        });
}

} // namespace tarnwick
