/*
 * Starts the real server as a child process and lets complete games connect to it over the network
 * on this machine. ServerProgram owns the process and its save folder, and a Guest owns one game
 * that joins, chooses upgrades and waits for its robot without anybody at the controls. The games
 * all live in the test's process, so a Guest enters its own App before it touches a singleton. The
 * server keeps its own clock, so until() advances the guests in real time.
 */
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "engine/session/EnetTransport.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "net/schema/ConnectProtocolToken.h"
#include "online/MultiplayerLoginManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/upgrades/UpgradeUIIcon.h"
#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace tarnwick
{

namespace
{
EACH_TEST_RUNS_APART;

/// Runs tarnwick-server as a separate program. Ended by the destructor.
class ServerProgram
{
public:
    enum class Log
    {
        Shown,
        ReaderHasEnded
    };
    ServerProgram(const std::string& mode, std::string address, Log log = Log::Shown) : Address(std::move(address))
    {
        // The server is found relative to the test program, two folders up: a test at
        // /build/tests/runner leads to /build/game/tarnwick-server.
        const std::string program =
            std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "game/tarnwick-server";
        // Address and _saves are members, so they are complete before the fork, and parent and
        // child agree on the folder although their process IDs differ.
        _process = fork();
        if (_process == 0)
        {
            int ends[2];
            // The pipe is made in the child, so nobody else holds its reading end. Once that is
            // closed, whatever the server writes to its output meets a pipe without a reader.
            if (log == Log::ReaderHasEnded && pipe(ends) == 0)
            {
                dup2(ends[1], STDOUT_FILENO);
                dup2(ends[1], STDERR_FILENO);
                close(ends[0]);
                close(ends[1]);
            }
            execl(program.c_str(), program.c_str(), ("-game_mode=" + mode).c_str(), "--guests", "--listen",
                  Address.c_str(), "--saves", _saves.c_str(), nullptr);
            // Reached just when execl fails. _exit ends the child at once, so it cannot go on as a
            // second copy of the test program.
            _exit(127);
        }
    }
    ~ServerProgram()
    {
        kill(_process, SIGKILL);
        // Waits until the process has really ended, so that it can no longer write into the folder
        // that is removed next.
        waitpid(_process, nullptr, 0);
        std::filesystem::remove_all(_saves);
    }
    // With WNOHANG, waitpid returns 0 while the child runs, and its process ID or an error after
    // that.
    bool IsRunning() const { return waitpid(_process, nullptr, WNOHANG) == 0; }
    const std::string Address;

private:
    const std::string _saves =
        std::filesystem::temp_directory_path() / ("tarnwick-test-server-" + std::to_string(getpid()));
    pid_t _process = -1;
};

/// The whole game of a player who connects directly to that server.
class Guest
{
public:
    Guest(const std::string& name, const ServerProgram& server)
    {
        App::Entered here(Game);
        MultiplayerLoginManager::Instance()->OnLoggedIn(name);
        GameFlowManager::Instance()->StartConnectingToMultiplayerGame(GameMode::BattleRoyale);
        _token->MatchMakingTicket = name;
        _token->GameRequestType = GameRequestType::RandomBattleRoyale;
        TheSession().StartClient(EnetTransport::Client({server.Address}));
    }
    Gameplay Game;

    void Frame()
    {
        App::Entered here(Game);
        // Offers arrive some time after the client has started, so joining is tried in each frame
        // until one is there. The flag keeps it to a single request.
        if (!_hasAsked && !TheSession().Offers().empty())
            _hasAsked = true, TheSession().Join(TheSession().Offers()[0].Id, _token);
        // Takes the first upgrade on offer that can be had, one in a frame, because a click may
        // change what the remaining icons allow.
        if (const UpgradeUI* screen = UpgradeUI::OfScene(); screen && screen->IsVisible())
            for (UpgradeUIIcon* icon : screen->GetIcons())
                if (icon->GetCanUpgradeRightNow(MultiplayerLoginManager::Instance()->GetLocalPlayFabID()))
                {
                    icon->OnButtonClicked(false);
                    break;
                }
        Game.Frames();
    }
    /// Returns the robot once the player controls it.
    Found<FirstPersonMover> Robot()
    {
        App::Entered here(Game);
        FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot();
        // Existing is not enough: the robot must also be attached, alive, fully built and open to
        // input. Callers get null until all of this holds.
        return robot && robot->IsAttachedAndAlive() && robot->HasConstructionFinished() && robot->IsPlayerInputEnabled()
                   ? robot
                   : nullptr;
    }

private:
    std::shared_ptr<ConnectProtocolToken> _token = std::make_shared<ConnectProtocolToken>();
    bool _hasAsked = false;
};

/// The player's own client computes the damage of a blade, and reports it to the server.
void cutHeadOff(Guest& guest)
{
    // Call this after Robot() has returned a robot, since it is used here without a test.
    FirstPersonMover& robot = *guest.Robot();
    App::Entered here(guest.Game);
    const Ref<MechBodyPart> head = robot.GetBodyPart(MechBodyPartType::Head);
    // Sweeps a level blade, a square of 4 by 4 units, upwards through the head in about a dozen
    // cuts. It stops as soon as the robot is dead or the head is gone, which one of the cuts may
    // bring about.
    for (float height = -0.6f; height < 0.6f && robot.IsAlive() && head; height += 0.1f)
    {
        const Vector3 at = head->GetVolumeWorldCenterPosition() + Vector3(0, height, 0);
        head->TryCutVolume(
            {at + Vector3(-2, 0, -2), at + Vector3(2, 0, -2), at + Vector3(-2, 0, 2), at + Vector3(2, 0, 2)},
            {AttackManager::Instance()->GetNextAttackID(), nullptr, DamageSourceType::Sword}, false, nullptr, true);
    }
}

/// Runs in real time, since the server has its own clock.
bool until(std::initializer_list<Guest*> guests, const std::function<bool()>& condition, int seconds = 40)
{
    auto next = std::chrono::steady_clock::now();
    for (int left = seconds * 60; left > 0 && !condition(); --left)
    {
        for (Guest* guest : guests)
            guest->Frame();
        // The next time is counted from the one before and not from now, so a slow frame is made
        // up for and the rate stays near 60 per second. The default 40 seconds allow 2400 frames.
        std::this_thread::sleep_until(next += std::chrono::microseconds(16667));
    }
    return condition();
}
} // namespace

TEST(ServerProgramTest, BuildsRobotsForGuestsWhoeverDiesOrComesBack)
{
    // The port comes from the process ID, so that test programs running side by side rarely meet:
    // 41234 gives 20000 + 1234 = 21234.
    const ServerProgram server("BattleRoyale", "127.0.0.1:" + std::to_string(20000 + getpid() % 20000));
    // Gives the server time to open its port, as nothing here reads a sign that it is ready.
    std::this_thread::sleep_for(std::chrono::seconds(1));
    Guest bob("bob", server);
    auto ada = std::make_unique<Guest>("ada", server);
    ASSERT_TRUE(until({&*ada, &bob}, [&] { return ada->Robot() && bob.Robot(); })) << server.IsRunning();
    const NetworkId first = ada->Robot()->GetNetworkID();
    // Looks through Bob's game and not Ada's, so a change seen here has travelled through the
    // server.
    const auto seenByBob = [&](NetworkId id)
    {
        App::Entered here(bob.Game);
        const Character* robot = CharacterTracker::Instance()->GetCharacterWithNetworkID(id);
        return robot && robot->IsAlive();
    };
    EXPECT_TRUE(seenByBob(first));

    // In the practice area, anyone who dies gets a new robot.
    cutHeadOff(*ada);
    EXPECT_TRUE(until({&*ada, &bob}, [&] { return !seenByBob(first); }));
    EXPECT_TRUE(until({&*ada, &bob}, [&] { return ada->Robot(); }));

    // Her connection fails, and she returns.
    EXPECT_EQ(ada->Game.Errors, std::vector<std::string>());
    // Destroys her whole game without leaving the session first. Its errors go with it, which is
    // why they are checked beforehand.
    ada.reset();
    ada = std::make_unique<Guest>("ada", server);
    // Bob's game stood still while hers was being created, so the server may have disconnected him.
    EXPECT_TRUE(until({&*ada, &bob}, [&] { return ada->Robot(); }));
    EXPECT_TRUE(server.IsRunning());
    EXPECT_EQ(ada->Game.Errors, std::vector<std::string>());
    EXPECT_EQ(bob.Game.Errors, std::vector<std::string>());
}

TEST(ServerProgramTest, GoesOnWhenNobodyReadsItsLogAnyMore)
{
    const ServerProgram server("BattleRoyale", "127.0.0.1:" + std::to_string(20000 + getpid() % 20000),
                               ServerProgram::Log::ReaderHasEnded);
    std::this_thread::sleep_for(std::chrono::seconds(1));
    Guest ada("ada", server);
    auto bob = std::make_unique<Guest>("bob", server);
    ASSERT_TRUE(until({&ada, &*bob}, [&] { return ada.Robot() && bob->Robot(); }));
    bob.reset(); // the server logs this
    bob = std::make_unique<Guest>("bob", server);
    // A server that had ended while writing its log could not give Bob a robot again.
    EXPECT_TRUE(until({&ada, &*bob}, [&] { return bob->Robot(); }));
}

} // namespace tarnwick
