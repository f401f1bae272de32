/*
 * Drives the complete game through a run, one step at a time. Each step triggers something, by a
 * call to a manager or by moving the robot, and then uses WaitFor to run frames until the game's
 * own state shows the result. A level goes through RideUp, Win and RideDown in this order, and
 * both rides share EnterLift. A wait that takes too long throws, with the logged errors in its
 * message.
 */
#include "tests/support/game/Gameplay.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/lift/ArenaLift.h"
#include "game/Game.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

Gameplay::Gameplay(const std::string& savesToCopy, EngineOptions options) : TestApp(options)
{
    // The saves are in place before the game is added and the scene loads, so both start from the
    // copied files.
    Files::CreateFolder(Settings.Saves);
    if (!savesToCopy.empty())
        Files::Copy(savesToCopy, Settings.Saves);
    AddGame(*this);
    World.LoadScene("Gameplay");
    waitForTitleScreen();
    SettingsManager::Instance()->MarkTutorialOverlaySeen();
}

FirstPersonMover& Gameplay::Player() const { return *Found(CharacterTracker::Instance()->GetPlayerRobot()); }

void Gameplay::WaitFor(const std::string& what, const std::function<bool()>& condition, double seconds)
{
    // Counts frames at 60 a second, so the default 20 seconds allow 1200. The condition is tested
    // before each frame and once more after the last one; if it holds at once, no frame runs and
    // EachFrame is not called.
    for (int left = static_cast<int>(seconds * 60); !condition(); --left)
    {
        if (left <= 0)
            throw std::runtime_error("Timed out waiting for " + what + ". " + Join(Errors, "\n"));
        Frames();
        if (EachFrame)
            EachFrame();
    }
}

void Gameplay::waitForTitleScreen()
{
    // The manager does not exist until the scene has created it, hence the test for null first.
    WaitFor("the title screen",
            [] { return GameFlowManager::Instance() && GameFlowManager::Instance()->IsOnTitleScreen(); });
}

void Gameplay::StartEndless()
{
    GameFlowManager::Instance()->StartEndlessModeGame();
    WaitFor("the robot", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); });
}

void Gameplay::WaitForControl()
{
    WaitFor("control",
            [this]
            {
                // The test for a living player has to come first, because Player() needs a robot
                // to return.
                return CharacterTracker::Instance()->IsAnyPlayerAlive() && Player().IsInitialized() &&
                       Player().IsPlayerInputEnabled();
            });
}

void Gameplay::EnterLift()
{
    const ArenaLiftManager& lift = *ArenaLiftManager::Instance();
    WaitForControl();
    // A robot still inside after a ride has to leave before it can enter again. It is put 12 units
    // away from the lift, and the wait lets the lift register the exit before the robot is moved
    // back in.
    if (lift.GetLiftTarget() != ArenaLiftPosition::Arena && lift.IsAnyoneInTheLift())
    {
        Player().Self().SetPosition(lift.GetLiftPosition() + Vector3(0, 0.1f, -12));
        WaitFor("the lift to notice", [&] { return lift.HasPlayerExitedLiftAfterItMoved(); });
    }
    Player().Self().SetPosition(lift.Lift->PlayerSpawnPoint->Position());
    WaitFor("the lift to leave", [&] { return lift.Lift->IsMoving(); });
}

void Gameplay::RideUp()
{
    EnterLift();
    WaitFor("the fight", [] { return GameFlowManager::Instance()->IsInCombat(); });
}

void Gameplay::Win()
{
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        enemy->Kill(&Player(), DamageSourceType::Sword, 1);
    WaitFor("the victory", [] { return GameFlowManager::Instance()->HasWonRound(); });
}

void Gameplay::RideDown()
{
    EnterLift();
    WaitFor("the next level",
            []
            {
                // The old victory must be over as well, or the wait could end before the next
                // level has replaced the one just won.
                return !GameFlowManager::Instance()->HasWonRound() &&
                       !LevelManager::Instance()->IsSpawningCurrentLevel() &&
                       CharacterTracker::Instance()->HasLivingEnemies();
            });
}

void Gameplay::KillPlayer() { Player().Kill(nullptr, DamageSourceType::Sword, 1); }

void Gameplay::LeaveForTitleScreen()
{
    const Ref<GameFlowManager> before = GameFlowManager::Instance();
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
    // The reference becomes empty when the old scene's manager is destroyed. Only then does the
    // wait for the title screen look at the new scene and not at the old one.
    WaitFor("the scene to end", [&] { return !before; });
    waitForTitleScreen();
}

} // namespace tarnwick
