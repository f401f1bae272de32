#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "combat/effects/AttackManager.h"
#include "combat/weapons/WeaponModel.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Slider.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/TimeAttackManager.h"
#include "flow/levels/LevelLists.h"
#include "flow/lift/ArenaLift.h"
#include "flow/records/GameDataManager.h"
#include "flow/run/RoundShow.h"
#include "game/Game.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "match/MultiplayerDamageManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpectateManager.h"
#include "match/hub/MatchServer.h"
#include "modes/ArenaCoopManager.h"
#include "modes/CoopReferee.h"
#include "net/schema/CustomGameEvents.h"
#include "net/schema/MatchEvents.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/MindSpaceBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/RidableCharacter.h"
#include "robot/model/CharacterModel.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengeCompleteScreen.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include "ui/online/custom/CustomGameSettingsPanels.h"
#include "ui/results/EndlessCoopResultScreen.h"
#include "ui/upgrades/CrosshairsUI.h"
#include "ui/upgrades/EnergyUI.h"
#include "ui/upgrades/UpgradeUI.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeDescription.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"
#include "upgrades/abilities/GiveArmorAbility.h"
#include "upgrades/abilities/VoxelVolumeConstructor.h"
#include <cstdlib>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// An App set up like the server program's.
class ServerApp : public App
{
public:
    explicit ServerApp(const std::string& mode) : App(settings(mode))
    {
        App::Entered here(*this);
        Time.FixedFrame = 1.0f / 60;
        Log.Subscribe(
            [this](const LogEntry& entry)
            {
                if (entry.Kind >= LogKind::Error)
                    Errors.push_back(entry.Text + (entry.Trace.empty() ? "" : "\n  in " + entry.Trace));
            });
        GameVersionManager::SetMultiplayerServerBuild(*this);
        AddEngine(*this);
        AddGame(*this);
    }
    ~ServerApp() override
    {
        App::Entered here(*this);
        World.Clear();
        std::error_code error;
        std::filesystem::remove_all(Settings.Saves, error);
    }
    std::vector<std::string> Errors;

private:
    static AppSettings settings(const std::string& mode)
    {
        AppSettings settings;
        settings.Data = DataFolders();
        settings.Saves =
            (std::filesystem::temp_directory_path() / ("tarnwick-run-" + std::to_string(getpid()))).string();
        settings.Seed = 1;
        settings.IsQuiet = true;
        settings.CommandLine = {"-game_mode=" + mode};
        return settings;
    }
};

/// A server that leads a run, and whole games that take part. Robots are moved to where they have to be, and enemies
/// die on command.
class CoopRunTest : public testing::Test
{
protected:
    /// If TARNWICK_PICTURES names a folder, the tests save pictures there.
    const char* const folder = std::getenv("TARNWICK_PICTURES");
    const std::shared_ptr<LocalNetwork> network = LocalNetwork::Make();
    std::unique_ptr<ServerApp> server;
    /// In the order in which they joined. Players who have left stay in the list.
    std::vector<std::unique_ptr<Gameplay>> games;
    std::map<std::string, Gameplay*> clients;

    template <class F>
    auto atServer(F&& call)
    {
        App::Entered here(*server);
        return call();
    }
    template <class F>
    auto at(const std::string& id, F&& call)
    {
        App::Entered here(*clients.at(id));
        return call();
    }
    void serve(const std::string& mode, const std::string& challenge = {})
    {
        server = std::make_unique<ServerApp>(mode);
        App::Entered here(*server);
        MatchServerSettings& settings = MatchServer::Settings();
        settings.Listen = [this] { return network->Server(); };
        settings.AtBackend.Address = "127.0.0.1:7777";
        settings.AtBackend.ChallengeID = challenge;
        settings.Identify = [](const ConnectProtocolToken& token, const auto& whenKnown) {
            whenKnown(PlayerIdentity{token.MatchMakingTicket, token.MatchMakingTicket});
        };
        server->World.LoadScene("Gameplay");
        ticks(30);
    }
    void join(const std::string& id, GameMode mode, GameRequestType request)
    {
        const EngineOptions options{.Window = folder && games.empty(), .Width = 1280, .Height = 720};
        Gameplay& game = *games.emplace_back(std::make_unique<Gameplay>(std::string(), options));
        if (options.Window)
            game.Get<Renderer>().SkipsFrames = true;
        clients[id] = &game;
        App::Entered here(game);
        MultiplayerLoginManager::Instance()->OnLoggedIn(id);
        GameFlowManager::Instance()->StartConnectingToMultiplayerGame(mode);
        Session& session = TheSession();
        session.StartClient(network->Client());
        waitFor("an offer", [&] { return !session.Offers().empty(); });
        auto token = std::make_shared<ConnectProtocolToken>();
        token->MatchMakingTicket = id;
        token->GameRequestType = request;
        session.Join(session.Offers()[0].Id, token);
        waitFor("being let in", [&] { return session.IsConnected(); });
    }
    void leave(const std::string& id)
    {
        {
            App::Entered here(*clients.at(id));
            TheSession().Leave();
            clients.at(id)->Frames(2);
        }
        EXPECT_EQ(clients.at(id)->Errors, std::vector<std::string>()) << id;
        clients.erase(id);
        ticks(10);
    }
    void TearDown() override
    {
        EXPECT_EQ(server->Errors, std::vector<std::string>());
        for (const auto& [id, game] : clients)
            EXPECT_EQ(game->Errors, std::vector<std::string>()) << id;
        while (!games.empty()) // in reverse order, since each one restores the App that was current before it
            games.pop_back();
    }

    /// Saves a picture of the first player's screen.
    void picture(const std::string& name)
    {
        if (!folder)
            return;
        Renderer& renderer = games.front()->Get<Renderer>();
        renderer.SkipsFrames = false;
        ticks(2);
        renderer.ReadPixels()->WritePng(std::filesystem::path(folder) / (name + ".png"));
        renderer.SkipsFrames = true;
    }
    void ticks(int count)
    {
        for (; count > 0; --count)
        {
            network->Pass(1.0 / 60);
            atServer([this] { server->Frame(1.0 / 60); });
            for (const auto& [id, game] : clients)
                at(id, [&game] { game->Frames(); });
        }
    }
    void waitFor(const std::string& what, const std::function<bool()>& condition, double seconds = 20)
    {
        for (int left = static_cast<int>(seconds * 60); !condition(); --left)
        {
            if (left <= 0)
                throw std::runtime_error("Timed out waiting for " + what + ". " + Join(server->Errors, "\n"));
            ticks(1);
        }
    }
    template <class F>
    void waitForRun(const std::string& what, F&& condition, double seconds = 20)
    {
        waitFor(
            what,
            [&] {
                return atServer([&]
                                { return ArenaCoopManager::Instance() && condition(*ArenaCoopManager::Instance()); });
            },
            seconds);
    }
    Found<FirstPersonMover> robotOf(const std::string& id)
    {
        return atServer(
            [&] {
                return dynamic_cast<FirstPersonMover*>(
                    CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(id));
            });
    }
    void waitForRobots()
    {
        for (const auto& [id, game] : clients)
        {
            waitFor(id + "'s robot", [&] { return robotOf(id) && robotOf(id)->HasConstructionFinished(); });
            waitFor(id + "'s control",
                    [&]
                    {
                        return at(id,
                                  [] {
                                      return CharacterTracker::Instance()->IsAnyPlayerAlive() &&
                                             CharacterTracker::Instance()->GetPlayerRobot();
                                  });
                    });
        }
    }
    /// What this player is told at the top of the picture.
    std::string noticeOf(const std::string& id)
    {
        return at(id, [] { return ArenaCoopManager::Instance()->DescribeWait(); });
    }
    int skillPoints(const std::string& id)
    {
        return atServer([&] { return MultiplayerPlayerInfoManager::Instance()->GetSkillPoints(id); });
    }
    void fell(const std::string& id)
    {
        const Found<FirstPersonMover> robot = robotOf(id);
        atServer([&] { robot->Kill(nullptr, DamageSourceType::Sword, 1); });
    }
    void win()
    {
        waitForRun("the victory",
                   [&](ArenaCoopManager&)
                   {
                       for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                           enemy->Kill(nullptr, DamageSourceType::Sword, 1);
                       return GameFlowManager::Instance()->HasWonRound();
                   });
    }
    void enterLift()
    {
        atServer(
            []
            {
                for (FirstPersonMover* player : CharacterTracker::Instance()->GetAllPlayers())
                    player->Self().SetPosition(ArenaLiftManager::Instance()->Lift->PlayerSpawnPoint->Position());
            });
    }
    /// Ada has invited friends, and waits alone.
    void openRun()
    {
        serve("CoopInvite");
        join("ada", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeCreate);
        waitForRun("the run", [](ArenaCoopManager& run) { return run.IsWaitingToStartInviteMatch(); });
        at("ada", [] { ClientCustomizeCoopGameEvent::Create(GlobalTargets::OnlyServer)->Send(); });
        waitForRobots();
    }
    /// Returns when the lift has gone down.
    void startFirstLevel()
    {
        at("ada", [] { ClientRequestsStartingLevelNowEvent::Post(GlobalTargets::OnlyServer); });
        waitForRun("the way down", [](ArenaCoopManager&) { return GameFlowManager::Instance()->HasWonRound(); });
    }
    void rideDown()
    {
        enterLift();
        waitForRun("the next level",
                   [](ArenaCoopManager& run)
                   {
                       return run.HasServerSpawnedLevelBeyondWaitingRoom() &&
                              !GameFlowManager::Instance()->HasWonRound() &&
                              ArenaLiftManager::Instance()->GetLiftTarget() == ArenaLiftPosition::UpgradeRoom &&
                              !LevelManager::Instance()->IsSpawningCurrentLevel() &&
                              CharacterTracker::Instance()->HasLivingEnemies();
                   });
    }
    /// Returns when the fight in this level has begun.
    void openRunAt(const std::string& levelID, DifficultyTier tier)
    {
        serve("CoopInvite");
        join("ada", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeCreate);
        at("ada",
           [tier]
           {
               auto rules = ClientCustomizeCoopGameEvent::Create(GlobalTargets::OnlyServer);
               rules->DifficultyTierIndex = EndlessModeManager::Instance()->GetDifficultyIndex(tier);
               rules->Send();
           });
        waitForRobots();
        atServer(
            [&]
            {
                const std::string list = "flow/lists/Endless";
                for (const auto& level : LevelLists::Parse(server->Resources.Text(list).value(), list))
                    if (level->LevelID != levelID)
                        GameDataManager::Instance()->MarkLevelAsExcluded(level->LevelID);
            });
        startFirstLevel();
        rideDown();
        rideUp();
        ASSERT_EQ(levelOf(*server), levelID);
    }
    void stepOutOfLift()
    {
        atServer(
            []
            {
                for (FirstPersonMover* player : CharacterTracker::Instance()->GetAllPlayers())
                    player->Self().SetPosition(ArenaLiftManager::Instance()->GetLiftPosition() + Vector3(0, 0.1f, -12));
            });
        ticks(20);
    }
    /// If `seconds` is 0, the players step out of the lift and back in. Otherwise the lift must leave by itself.
    void rideUp(double seconds = 0)
    {
        if (seconds == 0)
        {
            stepOutOfLift();
            enterLift();
        }
        waitForRun(
            "the fight", [](ArenaCoopManager& run) { return run.IsCombatActive(); }, seconds + 10);
        ticks(10);
        const std::string level = levelOf(*server);
        for (const auto& [id, game] : clients)
        {
            EXPECT_EQ(levelOf(*game), level) << id;
            EXPECT_TRUE(at(id, [] { return GameFlowManager::Instance()->IsInCombat(); })) << id;
        }
    }
    static std::string levelOf(App& game)
    {
        App::Entered here(game);
        return LevelManager::Instance()->GetLastSpawnedLevelID();
    }
};

TEST_F(CoopRunTest, TwoWinLevelsLoseTogetherAndBeginAnew)
{
    serve("CoopInvite");
    join("ada", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeCreate);
    waitForRun("the run", [](ArenaCoopManager& run) { return run.IsWaitingToStartInviteMatch(); });
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    ticks(60);
    EXPECT_FALSE(robotOf("bob")) << "the host has not chosen the rules";
    at("ada",
       []
       {
           auto rules = ClientCustomizeCoopGameEvent::Create(GlobalTargets::OnlyServer);
           rules->StartSkillpoints = 5;
           rules->Send();
       });
    waitForRobots();
    EXPECT_EQ(skillPoints("bob"), 5);
    picture("WaitingRoom");
    waitForRun("somebody to practise with",
               [](ArenaCoopManager&) { return CharacterTracker::Instance()->HasLivingEnemies(); });
    ticks(10);
    EXPECT_TRUE(atServer([] { return CharacterTracker::Instance()->HasLivingEnabledAIAwareEnemies(); }));
    at("ada", [] { ClientRequestsStartingLevelNowEvent::Post(GlobalTargets::OnlyServer); });
    waitForRun("the start", [](ArenaCoopManager& run) { return run.IsMatchStarted(); });
    const auto timesHeard = [](const std::string& speech)
    {
        int times = 0;
        for (int variant = 0; variant < 10; ++variant)
            times += SpeechAudioManager::Instance()->GetPlayCount(speech + "-" + std::to_string(variant));
        return times;
    };
    for (int level = 0; level < 2; ++level)
    {
        if (level == 0) // the enemies in the waiting room do not have to be beaten
            waitForRun(
                "the way down", [](ArenaCoopManager&) { return GameFlowManager::Instance()->HasWonRound(); }, 3);
        else
            win();
        EXPECT_EQ(atServer([] { return ArenaCoopManager::Instance()->GetNumberOfLevelsWon(); }), level);
        EXPECT_EQ(skillPoints("ada"), 5 + level);
        rideDown();
        EXPECT_GT(atServer([] { return ArenaCoopManager::Instance()->GetSecondsLeftOfUpgradeTime(); }), 50);
        picture("UpgradeRoom" + std::to_string(level));
        const std::string introduction = atServer([] { return RoundShow::GetIntroSequenceName(); });
        waitFor(introduction, [&] { return at("ada", [&] { return timesHeard(introduction) > 0; }); });
        rideUp();
        picture("Fight" + std::to_string(level));
    }
    fell("bob");
    ticks(60);
    EXPECT_FALSE(atServer([] { return ArenaCoopManager::Instance()->HasLostGame(); }));
    fell("ada");
    waitForRun("the end", [](ArenaCoopManager& run) { return run.HasLostGame(); });
    ticks(20);
    picture("Lost");
    int banners = 0;
    at("ada",
       [&]
       {
           GlobalEventManager::Instance()->AddEventListener(GlobalEvents::EndlessDifficultyShiftPresented,
                                                            Callback<>([&] { ++banners; }));
       });
    for (const char* id : {"ada", "bob"})
        at(id,
           [&]
           {
               EXPECT_TRUE(GameUIRoot::Instance()->EndlessCoopResultScreen->IsOpen()) << id;
               ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone);
           });
    waitForRun("another run", [](ArenaCoopManager& run) { return !run.HasLostGame() && !run.IsMatchStarted(); });
    waitForRobots();
    startFirstLevel();
    rideDown();
    rideUp();
    EXPECT_EQ(banners, 1) << "the first tier is announced once more";
}

TEST_F(CoopRunTest, ARunWaitsForAHostWhoseLineHasBroken)
{
    openRun();
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    ticks(60 * 50); // with its host, a run waits for minutes
    leave("ada");
    const auto hasBegun = [] { return ArenaCoopManager::Instance()->IsMatchStarted(); };
    ticks(60 * 20);
    EXPECT_FALSE(atServer(hasBegun));
    waitForRun(
        "the start without the host", [&](ArenaCoopManager&) { return hasBegun(); }, 40);
}

TEST_F(CoopRunTest, WhoeverIsBackBeforeAnybodyNoticesKeepsTheRobotAndItsUpgrades)
{
    openRun();
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    const auto hammer = [this]
    {
        return atServer(
            [] { return MultiplayerPlayerInfoManager::Instance()->GetUgradeLevel("bob", UpgradeType::Hammer); });
    };
    atServer([] { MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("bob", UpgradeType::Hammer, 1); });
    const Ref<FirstPersonMover> before = robotOf("bob");
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin); // the first game stands still from now on
    waitForRobots();
    EXPECT_EQ(robotOf("bob"), before.Get());
    EXPECT_EQ(hammer(), 1);
}

TEST_F(CoopRunTest, ARunBeginsAlsoWhenAllHaveJustFallenInTheWaitingRoom)
{
    openRun();
    fell("ada");
    ticks(10);
    startFirstLevel();
    fell("ada");
    waitForRobots();
    EXPECT_LT(robotOf("ada")->Position().Y, -20) << "nobody comes back among the enemies of the first level";
    EXPECT_GT(atServer([] { return ArenaCoopManager::Instance()->GetSecondsLeftOfUpgradeTime(); }), 50);
    ticks(60 * 3);
    EXPECT_LT(robotOf("ada")->Position().Y, -20) << "the lift leaves him time to buy something";
    rideUp();
}

TEST_F(CoopRunTest, WhoeverComesBackIntoTheLiftHasTimeToBuySomething)
{
    openRun();
    startFirstLevel();
    rideDown();
    leave("ada");
    EXPECT_TRUE(atServer([] { return ArenaCoopManager::Instance()->IsOpenForMatchmaking(); }))
        << "friends can still join a private run";
    ticks(60);
    join("ada", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    ticks(60 * 3);
    EXPECT_LT(robotOf("ada")->Position().Y, -20);
    stepOutOfLift();
    fell("ada");
    waitForRobots();
    ticks(60 * 3);
    EXPECT_LT(robotOf("ada")->Position().Y, -20);
    rideUp();
}

TEST_F(CoopRunTest, PlayersWhoFallBetweenTwoFightsTakePartInTheNextOne)
{
    openRun();
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    startFirstLevel();
    enterLift();
    waitForRun("the end of the waiting room",
               [](ArenaCoopManager&) { return !GameFlowManager::Instance()->HasWonRound(); });
    atServer([] { ArenaCoopManager::Instance()->CreateSharedClone(); });
    fell("bob"), fell("ada"); // while the next level is being built
    waitForRobots();
    rideUp();
    EXPECT_TRUE(robotOf("bob"));
    EXPECT_EQ(atServer([] { return ArenaCoopManager::Instance()->GetNumSharedClones(); }), 1) << "it was no defeat";

    win();
    atServer([this] { robotOf("bob")->Self().SetPosition({0, 1, 0}); });
    waitForRun("ada's way down", [](ArenaCoopManager&) { return ArenaLiftManager::Instance()->IsLiftWaitingBelow(); });
    fell("bob");
    waitForRobots();
    atServer([] { ArenaCoopManager::Instance()->State()->SharedNumClones = 0; });
    waitForRun(
        "the way up", [](ArenaCoopManager&) { return ArenaLiftManager::Instance()->IsEnRouteToArena(); }, 80);
    fell("bob"), fell("ada");
    waitForRobots();
    EXPECT_GT(robotOf("ada")->Position().Y, -2) << "the fight has begun";
    fell("bob");
    ticks(60 * 4);
    EXPECT_FALSE(robotOf("bob")) << "he has fallen in the fight";
    fell("ada");
    waitForRun("the end", [](ArenaCoopManager& run) { return run.HasLostGame(); });
}

TEST_F(CoopRunTest, WhoeverComesInTheMiddleSeesAndHearsTheSameAsTheOthers)
{
    openRun();
    startFirstLevel();
    rideDown();
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    const auto hearsUpgradeRoom = []
    {
        return std::ranges::count(AudioLibrary::Instance()->UpgradeRoomMusic,
                                  AudioManager::Instance()->MusicAudioSource->Clip, &AudioClipDefinition::Clip) > 0;
    };
    EXPECT_TRUE(at("ada", hearsUpgradeRoom));
    EXPECT_TRUE(at("bob", hearsUpgradeRoom));
    EXPECT_GT(
        at("bob", [] { return MultiplayerPlayerInfoManager::Instance()->GetTimeLeftForLocalPlayerToSelectUpgrades(); }),
        30)
        << "the upgrade screen shows it";

    rideUp();
    leave("bob");
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    const auto watched = []
    {
        return Camera::Main() ? MultiplayerSpectateManager::Instance()->GetCurrentlySpectatingCharacter()
                              : std::string("nothing");
    };
    waitFor("the level", [&] { return at("bob", [] { return GameFlowManager::Instance()->IsInCombat(); }); });
    ticks(60 * 4);
    EXPECT_FALSE(robotOf("bob")) << "he would be whole again";
    EXPECT_EQ(at("bob", watched), "ada");
    EXPECT_EQ(noticeOf("bob"), "You come back after this fight.");
    EXPECT_EQ(noticeOf("ada"), "");
    win();
    rideDown();
    waitForRobots();
    ticks(10);
    EXPECT_EQ(at("bob", watched), "");

    rideUp();
    leave("bob");
    fell("ada");
    waitForRun("the end", [](ArenaCoopManager& run) { return run.HasLostGame(); });
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    ticks(60 * 4);
    EXPECT_TRUE(at("bob", [] { return GameUIRoot::Instance()->EndlessCoopResultScreen->IsOpen(); }));
    EXPECT_EQ(at("bob", watched), "") << "he sees the arena";
}

TEST_F(CoopRunTest, NewcomersAreNotToldToWaitForTheEndOfTheFight)
{
    openRunAt("Ziggurat_Bronze", DifficultyTier::Bronze); // takes long to build, so they watch meanwhile
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitFor("the run", [&] { return at("bob", [] { return ArenaCoopManager::Instance() != nullptr; }); });
    int told = 0;
    waitFor("bob's robot",
            [&]
            {
                told += !noticeOf("bob").empty();
                return robotOf("bob") && robotOf("bob")->HasConstructionFinished();
            });
    EXPECT_LT(told, 30) << "from then on, the notice is shown";
}

TEST_F(CoopRunTest, ADeathWhileTheNextLevelIsBuiltDoesNotWinIt)
{
    openRun();
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    startFirstLevel();
    enterLift();
    waitForRun("the end of the waiting room",
               [](ArenaCoopManager&) { return !GameFlowManager::Instance()->HasWonRound(); });
    ticks(4);
    ASSERT_FALSE(atServer([] { return CharacterTracker::Instance()->HasLivingEnemies(); }));
    fell("bob");
    ticks(60);
    EXPECT_FALSE(atServer([] { return GameFlowManager::Instance()->HasWonRound(); }));
    EXPECT_EQ(atServer([] { return ArenaCoopManager::Instance()->GetNumberOfLevelsWon(); }), 0);
    waitForRun("the enemies", [](ArenaCoopManager&) { return CharacterTracker::Instance()->HasLivingEnemies(); });
    rideUp();
}

TEST_F(CoopRunTest, ALevelWhoseEnemiesDieWhileItIsBuiltIsWon)
{
    openRun();
    startFirstLevel();
    enterLift();
    waitForRun("the end of the waiting room",
               [](ArenaCoopManager&) { return !GameFlowManager::Instance()->HasWonRound(); });
    int killed = 0;
    waitForRun("the level",
               [&](ArenaCoopManager&)
               {
                   for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                       enemy->Kill(nullptr, DamageSourceType::Sword, 1), ++killed;
                   return killed > 0 && !MultiplayerMatchManager::Instance()->IsLoadingLevel();
               });
    waitForRun(
        "the victory", [](ArenaCoopManager& run) { return run.GetNumberOfLevelsWon() == 1; }, 5);
    rideDown();
    fell("ada");
    atServer(
        []
        {
            for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                enemy->Kill(nullptr, DamageSourceType::Lava, -1);
        });
    waitForRun(
        "the victory after ada's return", [](ArenaCoopManager& run) { return run.GetNumberOfLevelsWon() == 2; }, 5);
    rideDown();
    rideUp();
}

TEST_F(CoopRunTest, SomebodyCanAlwaysStartAPrivateRun)
{
    openRun();
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    const auto isHost = [] { return MultiplayerMatchmakingManager::Instance()->IsLocalPlayerHostOfCustomMatch(); };
    EXPECT_TRUE(at("ada", isHost));
    EXPECT_FALSE(at("bob", isHost));
    for (const GameRequestType request : {GameRequestType::CoopInviteCodeJoin, GameRequestType::CoopInviteCodeCreate})
    {
        leave("ada");
        waitFor(
            "a new host", [&] { return at("bob", isHost); }, 2);
        join("ada", GameMode::EndlessCoop, request);
        waitForRobots();
        EXPECT_TRUE(at("ada", isHost)) << "she has opened the game";
        EXPECT_FALSE(at("bob", isHost));
        for (const char* id : {"ada", "bob"})
            EXPECT_FALSE(at(id, [] { return GameUIRoot::Instance()->MultiplayerInviteCodeUI->IsOpen(); }))
                << id << " sees rules that have long been chosen";
    }
    leave("ada");
    ticks(30);
    at("bob", [] { ClientRequestsStartingLevelNowEvent::Post(GlobalTargets::OnlyServer); });
    waitForRun(
        "the start", [](ArenaCoopManager& run) { return run.IsMatchStarted(); }, 2);
}

TEST_F(CoopRunTest, AHostWhoReturnsBetweenTwoRunsIsNotAskedForRules)
{
    openRun();
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    startFirstLevel();
    rideDown();
    rideUp();
    for (const char* id : {"ada", "bob"})
        fell(id);
    waitForRun("the end", [](ArenaCoopManager& run) { return run.HasLostGame(); });
    leave("ada");
    at("bob", [] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone); });
    waitFor("the end of the first run", [this] { return atServer([] { return !ArenaCoopManager::Instance(); }); });
    join("ada", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    EXPECT_FALSE(at("ada", [] { return GameUIRoot::Instance()->MultiplayerInviteCodeUI->IsOpen(); }));
}

TEST_F(CoopRunTest, AHostWhoseLineBreaksWhileChoosingTheRulesIsAskedAgain)
{
    serve("CoopInvite");
    join("ada", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeCreate);
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRun("the run", [](ArenaCoopManager& run) { return run.IsWaitingToStartInviteMatch(); });
    leave("ada");
    waitForRun("somebody to practise with",
               [](ArenaCoopManager&) { return CharacterTracker::Instance()->HasLivingEnemies(); });
    join("ada", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    const GameUIRoot& panels = *at("ada", [] { return GameUIRoot::Instance(); });
    MultiplayerCoopCustomGameSettingsPanel& rules = *panels.MultiplayerInviteCodeUI->CoopSettingsPanel;
    waitFor("the rules", [&] { return rules.StartGameButton->IsActive(); });
    waitFor("bob's notice", [&] { return noticeOf("bob") == "ada is choosing the rules…"; });
    // Meanwhile, the waiting room stays open for everybody.
    fell("bob");
    join("eve", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    for (const char* id : {"ada", "bob", "eve"})
        EXPECT_FALSE(at(id, [] { return GameUIRoot::Instance()->MultiplayerConnectingScreen->IsOpen(); })) << id;
    EXPECT_FALSE(atServer([] { return CharacterTracker::Instance()->HasLivingEnemies(); }))
        << "ada cannot defend herself";
    EXPECT_FALSE(at("ada", [] { return ArenaCoopManager::Instance()->CanHostStartNow(); })) << "the rules come first";
    at("ada",
       [&]
       {
           rules.StartingSkillPointsSlider->SetValue(7);
           rules.OnStartGameClicked();
       });
    waitFor("the points", [&] { return skillPoints("bob") == 7; });
    waitFor("the end of the rules", [&] { return !panels.MultiplayerInviteCodeUI->IsOpen(); });
}

/// A modified client can send anything it likes.
TEST_F(CoopRunTest, NobodyWinsALevelFromTheRoomsBelowIt)
{
    openRun();
    startFirstLevel();
    const auto levelsWonByClaims = [this]
    {
        at("ada",
           []
           {
               const NetworkId own = Found(CharacterTracker::Instance()->GetPlayerRobot())->GetNetworkID();
               for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                   for (MechBodyPart* part : enemy->GetAllBodyParts())
                   {
                       auto claim = BodyPartDamageClientEvent::Create(GlobalTargets::OnlyServer);
                       claim->OwnerID = enemy->GetNetworkID();
                       claim->BodyPartName = part->GetBodyPartID().Name;
                       claim->BodyPartType = part->GetBodyPartID().Type;
                       claim->VoxelPositionsToken = std::make_shared<VoxelPositionsToken>(part->GetLivingVoxels());
                       claim->DamageOriginID = own;
                       claim->DamageSourceType = DamageSourceType::Sword;
                       claim->IsCuttingDamage = true;
                       claim->ClientEventID = MultiplayerDamageManager::GetRandomClientEventID();
                       claim->Send();
                   }
           });
        ticks(60);
        return atServer([] { return ArenaCoopManager::Instance()->GetNumberOfLevelsWon(); });
    };
    rideDown();
    ticks(60);
    EXPECT_EQ(levelsWonByClaims(), 0);
    atServer([this] { robotOf("ada")->Self().SetPosition({0, -8, -52}); });
    EXPECT_EQ(levelsWonByClaims(), 0) << "a player in the lift's shaft must not be able to win levels either";
    rideUp();
    EXPECT_EQ(levelsWonByClaims(), 1);
}

TEST_F(CoopRunTest, WhoeverComesLateSeesWhatIsLeftOfTheOthersArmour)
{
    serve("EndlessCoop");
    join("ada", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    waitForRobots();
    const auto armour = []
    {
        const Character* ada = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID("ada");
        return ada ? ada->GetBodyPartTypesCoveredByArmor() : std::set<MechBodyPartType>();
    };
    atServer([] { ArmorManager::Instance()->SendArmorAppliedInMultiplayerEvent("ada"); });
    ticks(10);
    const size_t whole = atServer(armour).size();
    atServer(
        [&]
        {
            robotOf("ada")
                ->GetBodyPart(MechBodyPartType::Torso)
                ->DestroyArmor(Vector3::Up(), {.PlaySound = false, .CreateVFX = false});
        });
    EXPECT_EQ(atServer(armour).size(), whole - 1);
    join("bob", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    waitForRobots();
    EXPECT_EQ(at("bob", armour), atServer(armour));
}

TEST_F(CoopRunTest, WhatIsWeldedOnInAFightProtectsOnEveryPeer)
{
    serve("EndlessCoop");
    join("ada", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    join("bob", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    waitForRobots();
    atServer(
        []
        {
            MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("ada", UpgradeType::EnergyCapacity, 3);
            MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("ada", UpgradeType::GiveArmor, 1);
        });
    const NetworkId bob = atServer([&] { return robotOf("bob")->GetNetworkID(); });
    const auto platesOf = [](NetworkId id)
    {
        return [id]
        {
            std::vector<std::string> parts;
            if (const Character* robot = CharacterTracker::Instance()->GetCharacterWithNetworkID(id))
                for (const MechBodyPart* part : robot->GetAllBodyParts())
                    if (part->IsProtectedByArmor())
                        parts.push_back(part->GetBodyPartID().Name);
            std::ranges::sort(parts);
            return parts;
        };
    };
    for (int plates = 0; plates < 3; ++plates)
    {
        const auto before = atServer(platesOf(bob));
        waitFor("a plate",
                [&]
                {
                    at("ada", [] { CharacterTracker::Instance()->GetPlayerRobot()->SetUseAbilityButtonDown(true); });
                    return atServer(platesOf(bob)) != before;
                });
        ticks(40);
        for (const char* peer : {"ada", "bob"})
            EXPECT_EQ(at(peer, platesOf(bob)), atServer(platesOf(bob))) << peer;
    }

    // The same among enemies.
    const NetworkId friendOfWelder = atServer(
        []
        {
            EnemyFactory& factory = *EnemyFactory::Instance();
            const Character& wearer = *factory.SpawnEnemy(EnemyType::Swordsman1, {3, 0.1f, 40}, {})->Find<Character>();
            Character& welder = *factory.SpawnEnemy(EnemyType::FleetAnalysisBot2, {0, 0.1f, 40}, {})->Find<Character>();
            welder.As<FirstPersonMover>()->MaxOutCurrentEnergy();
            return wearer.GetNetworkID();
        });
    ticks(60);
    atServer(
        []
        {
            for (Character* each :
                 CharacterTracker::Instance()->GetAllLivingCharactersOfType(EnemyType::FleetAnalysisBot2))
                each->As<FirstPersonMover>()->GetAbility<GiveArmorAbility>()->TryActivateAbility(Time().ServerFrame);
        });
    ticks(20);
    EXPECT_GT(atServer(platesOf(friendOfWelder)).size(), 0u);
    for (const char* peer : {"ada", "bob"})
        EXPECT_EQ(at(peer, platesOf(friendOfWelder)), atServer(platesOf(friendOfWelder))) << peer;
    join("cleo", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    waitForRobots();
    EXPECT_EQ(at("cleo", platesOf(bob)), atServer(platesOf(bob)));
}

TEST_F(CoopRunTest, WhoeverComesLateSeesWhichAbilityTheOthersUse)
{
    serve("EndlessCoop");
    join("ada", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    join("bob", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    waitForRobots();
    const auto selected = []
    {
        Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID("ada");
        const Ability* ability = robot ? robot->As<FirstPersonMover>()->GetCurrentAbility() : nullptr;
        return ability ? ability->GetUpgradeType() : UpgradeType::None;
    };
    const auto allSee = [&](UpgradeType wanted)
    {
        EXPECT_EQ(atServer(selected), wanted);
        for (const auto& [id, game] : clients)
            EXPECT_EQ(at(id, selected), wanted) << id;
    };
    for (UpgradeType bought : {UpgradeType::GiveArmor, UpgradeType::FlameBreath, UpgradeType::SummonAlly})
    {
        atServer([&] { MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("ada", bought, 1); });
        ticks(20);
        allSee(UpgradeType::GiveArmor);
    }
    join("cleo", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    waitForRobots();
    for (UpgradeType wanted :
         {UpgradeType::GiveArmor, UpgradeType::FlameBreath, UpgradeType::SummonAlly, UpgradeType::GiveArmor})
    {
        allSee(wanted);
        at("ada", [] { CharacterTracker::Instance()->GetPlayerRobot()->SetNextAbilityButtonDown(true); });
        ticks(20);
    }
}

/// What a player sees of each robot: what it holds and does, and the voxels and armour of all of its parts.
std::map<NetworkId, std::string> looksOfRobots()
{
    std::map<NetworkId, std::string> looks;
    for (const Ref<Character>& robot : CharacterTracker::Instance()->GetAllLivingCharacters())
    {
        if (!robot || !robot->IsAttachedAndAlive() || !robot->Self().IsActive()) // it waits for a later act
            continue;
        std::string& look = looks[robot->GetNetworkID()] = robot->Self().Name;
        if (const FirstPersonMover* humanoid = robot->As<FirstPersonMover>())
        {
            const WeaponModel* weapon = humanoid->GetEquippedWeaponModel();
            look +=
                Format(", weapon {0}{1}{2}{3}{4}", static_cast<int>(humanoid->GetEquippedWeaponType()),
                       weapon && weapon->Self().IsActive() ? "" : " unseen", humanoid->HasLegDamage() ? ", lame" : "",
                       !humanoid->IsRidingOtherCharacter()                      ? ""
                       : humanoid->GetCharacterModel()->GetLegsBool("IsRiding") ? ", rides"
                                                                                : ", stands on its mount",
                       humanoid->IsUsingAnyAbility() ? ", uses its ability" : "");
        }
        std::set<std::string> parts;
        for (const MechBodyPart* part : robot->GetAllBodyParts())
            if (const size_t voxels = part->GetLivingVoxels().size(); voxels > 0)
                parts.insert(Format(", {0} {1}{2}", part->GetBodyPartID().Name, static_cast<int>(voxels),
                                    part->IsProtectedByArmor() ? " armoured" : ""));
        for (const std::string& part : parts)
            look += part;
    }
    return looks;
}

/// Half of the joint's voxels are lost on the limb's side, and the others on the robot's side.
void cutOff(MechBodyPart& limb)
{
    const BodyPartConnection joint = limb.ParentConnection;
    const auto half = static_cast<std::ptrdiff_t>(joint.PositionsInChild.size() / 2);
    const Blow blow{AttackManager::Instance()->GetNextAttackID()};
    limb.Lose({joint.PositionsInChild.begin(), joint.PositionsInChild.begin() + half}, blow, Vector3::Up());
    joint.ParentBodyPart->Lose({joint.PositionsInParent.begin() + half, joint.PositionsInParent.end()}, blow,
                               Vector3::Up());
}

std::vector<std::string> shownSections()
{
    std::vector<std::string> names;
    for (const LevelSection* section : LevelSectionManager::Instance()->GetSections())
        if (LevelSectionManager::Instance()->IsShown(*section))
            names.push_back(section->SectionName);
    return names;
}

TEST_F(CoopRunTest, LatecomersSeeAllRobotsAndTheLevelAsTheServerHasThem)
{
    openRunAt("Theatre_Silver", DifficultyTier::Silver);
    atServer([this] { robotOf("ada")->MakeImmuneToDamage(); });
    at("ada", [] { CharacterTracker::Instance()->GetPlayerRobot()->MakeImmuneToDamage(); });
    const std::vector<std::string> before = atServer(shownSections);
    waitForRun("the second act",
               [&](ArenaCoopManager&)
               {
                   if (const auto enemies = CharacterTracker::Instance()->GetEnemyCharacters(); !enemies.empty())
                       enemies.front()->Kill(nullptr, DamageSourceType::Sword, 1);
                   return shownSections() != before;
               });
    atServer(
        [this]
        {
            const Vector3 middle = robotOf("ada")->Position();
            int place = 0;
            for (const EnemyType kind :
                 {EnemyType::Swordsman1, EnemyType::Swordsman4, EnemyType::Hammer2, EnemyType::Spear3,
                  EnemyType::Bowman2, EnemyType::FireRaptor, EnemyType::FleetCaptain, EnemyType::FleetAnalysisBot1,
                  EnemyType::KickBot, EnemyType::JetpackHammer})
            {
                const Vector3 away =
                    Quaternion::FromEuler({0, 36 * static_cast<float>(place), 0}) * Vector3(0, 0.1f, 6);
                Character& enemy =
                    *EnemyFactory::Instance()->SpawnEnemy(kind, middle + away, middle)->Find<Character>();
                enemy.EnableAI();
                if (place++ % 2 == 0)
                    ArmorManager::Instance()->SendArmorAppliedInMultiplayerEvent(enemy.GetNetworkID());
            }
        });
    ticks(60);
    atServer(
        [this]
        {
            for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                if (RidableCharacter* raptor = enemy->Find<RidableCharacter>())
                {
                    enemy->MakeImmuneToDamage();
                    return robotOf("ada")->StartRiding(*raptor);
                }
            FAIL() << "there is no raptor";
        });
    Random chance(5);
    for (const char* late : {"bob", "cleo", "dan", "eve", "fay", "gus"})
    {
        atServer(
            [&]
            {
                for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                {
                    enemy->MakeNotImmuneToDamage();
                    if (MechBodyPart* arm = enemy->GetBodyPart(MechBodyPartType::LeftArm);
                        arm && arm->ParentConnection.ParentBodyPart && chance.Int(0, 4) == 0)
                        cutOff(*arm);
                    for (const MechBodyPartType type :
                         {MechBodyPartType::LeftArm, MechBodyPartType::RightLeg, MechBodyPartType::Torso})
                        if (MechBodyPart* part = chance.Int(0, 6) == 0 ? enemy->GetBodyPart(type) : nullptr)
                            part->CrackVolumeAround(part->Position(), Vector3::Up(),
                                                    {AttackManager::Instance()->GetNextAttackID()}, 2, nullptr);
                    enemy->MakeImmuneToDamage(); // so that they do not wipe each other out
                }
            });
        ticks(20 + chance.Int(0, 60));
        join(late, GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
        waitForRobots();
        const auto differences = [&]
        {
            std::vector<std::string> found;
            auto seen = at(late, looksOfRobots);
            for (const auto& [id, look] : atServer(looksOfRobots))
                if (seen[id] != look)
                    found.push_back("A robot is " + look + "\nand " + late + " sees " + seen[id]);
            return found;
        };
        for (int left = 60; left > 0 && !differences().empty(); --left) // the latest blows are still on their way
            ticks(1);
        EXPECT_EQ(Join(differences(), "\n"), "");
        EXPECT_EQ(at(late, shownSections), atServer(shownSections)) << late;
        leave(late);
    }
}

TEST_F(CoopRunTest, NobodySeesOrHurtsTheRobotsOfALaterAct)
{
    openRunAt("Theatre_Silver", DifficultyTier::Silver);
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    for (const char* id : {"ada", "bob"})
    {
        at(id, [] { CharacterTracker::Instance()->GetPlayerRobot()->MakeImmuneToDamage(); });
        atServer([&] { robotOf(id)->MakeImmuneToDamage(); });
    }
    const auto enemies = [](bool areShown)
    {
        std::set<NetworkId> ids;
        for (const Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
            if (enemy->IsAttachedAndAlive() && enemy->Self().IsActive() == areShown)
                ids.insert(enemy->GetNetworkID());
        return ids;
    };
    const auto shown = [&] { return enemies(true); };
    const auto hidden = [&] { return enemies(false); };
    const auto beheadHidden = [&]
    {
        for (const NetworkId id : hidden())
        {
            const MechBodyPart* head =
                CharacterTracker::Instance()->GetCharacterWithNetworkID(id)->GetBodyPart(MechBodyPartType::Head);
            auto claim = BodyPartDamageClientEvent::Create(GlobalTargets::OnlyServer);
            claim->OwnerID = id;
            claim->BodyPartName = head->GetBodyPartID().Name;
            claim->BodyPartType = head->GetBodyPartID().Type;
            claim->DamageOriginID = CharacterTracker::Instance()->GetPlayerRobot()->GetNetworkID();
            claim->ClientEventID = static_cast<int>(id.Entity);
            claim->IsCuttingDamage = true;
            claim->VoxelPositionsToken = std::make_shared<VoxelPositionsToken>(head->GetLivingVoxels());
            claim->Send();
        }
    };
    for (int act = 1; act <= 3; ++act)
    {
        waitFor(
            "the same robots for all",
            [&] { return at("ada", shown) == atServer(shown) && at("bob", shown) == atServer(shown); }, 5);
        const std::set<NetworkId> later = atServer(hidden);
        EXPECT_EQ(later.empty(), act == 3);
        EXPECT_EQ(at("bob", hidden), later);
        at("ada", beheadHidden);
        ticks(30);
        EXPECT_EQ(atServer(hidden), later) << "the act would never end";
        // Bob's line hangs until the next act has begun.
        auto bob = clients.extract("bob");
        const std::vector<std::string> before = atServer(shownSections);
        atServer(
            [&]
            {
                for (const NetworkId id : shown())
                    CharacterTracker::Instance()->GetCharacterWithNetworkID(id)->Kill(nullptr, DamageSourceType::Sword,
                                                                                      1);
            });
        waitForRun("the next act", [&](ArenaCoopManager&)
                   { return GameFlowManager::Instance()->HasWonRound() || shownSections() != before; });
        ticks(60);
        clients.insert(std::move(bob));
        ticks(10);
        EXPECT_EQ(at("bob", shownSections), atServer(shownSections));
    }
    EXPECT_TRUE(atServer([] { return GameFlowManager::Instance()->HasWonRound(); }));
}

TEST_F(CoopRunTest, ATrainIsInTheSamePlaceForAll)
{
    openRunAt("Terminal_Titanium", DifficultyTier::Titanium);
    const auto train = []
    {
        for (const ObjectPlacedInLevel* placed : App::Current().World.All<ObjectPlacedInLevel>())
            if (placed->Self().Name == "express")
                return placed->Position().X;
        throw std::runtime_error("There is no train");
    };
    const float waits = atServer(train);
    waitFor("the train", [&] { return std::abs(atServer(train) - waits) > 50; });
    EXPECT_NEAR(at("ada", train), atServer(train), 5); // it covers 75 in a second
}

TEST_F(CoopRunTest, NobodyHangsAtAStationThatTheLiftHasLeft)
{
    openRun();
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    startFirstLevel();
    rideDown();
    const auto goToStation = [this]
    {
        atServer(
            [this]
            {
                const Vector3 place = UpgradeManager::Instance()->CoopUpgradeStations.front()->PressETarget->Position();
                robotOf("bob")->Self().SetPosition({place.X, robotOf("bob")->Position().Y, place.Z});
            });
        ticks(10);
    };
    const auto press = [this]
    {
        at("bob", [] { CharacterTracker::Instance()->GetPlayerRobot()->SetUseKeyDown(true); });
        ticks(10);
    };
    const auto isHeld = []
    {
        return std::ranges::any_of(UpgradeManager::Instance()->CoopUpgradeStations,
                                   [](const UpgradeStation* each) { return each->GetGrabbedPlayer(); });
    };
    const auto isFreeInArena = [&]
    {
        waitForRun("the fight", [](ArenaCoopManager& run) { return run.IsCombatActive(); });
        ticks(30);
        EXPECT_FALSE(atServer(isHeld) || at("bob", isHeld) || at("ada", isHeld));
        EXPECT_FALSE(at("bob", [] { return UpgradeUI::OfScene()->IsVisible(); }));
        EXPECT_GT(robotOf("bob")->Position().Y, -1);
        EXPECT_FALSE(robotOf("bob")->IsImmuneToDamage());
        const Vector3 start = robotOf("bob")->Position();
        clients.at("bob")->Hold(Key::W);
        ticks(40);
        clients.at("bob")->Release(Key::W);
        EXPECT_GT(Distance(robotOf("bob")->Position(), start), 1) << "he cannot move";
    };

    goToStation();
    atServer([] { ArenaLiftManager::Instance()->SendLiftToArena(); });
    for (int i = 0; i < 12; ++i)
    {
        press();
        EXPECT_FALSE(atServer(isHeld)) << i;
    }
    isFreeInArena();

    // The lift leaves while he is being held and has just bought something.
    win();
    rideDown();
    goToStation();
    press();
    ASSERT_TRUE(atServer(isHeld));
    waitFor("his screen", [&] { return at("bob", [] { return UpgradeUI::OfScene()->IsVisible(); }); });
    atServer([] { ArenaLiftManager::Instance()->SendLiftToArena(); });
    ticks(150);
    at("bob", [] { DispatchEvent(GlobalEvents::MultiplayerUpgradesAwaitingServerConfirmationChanged); });
    at("bob", [] { UpgradeUI::OfScene()->Hide(); });
    isFreeInArena();
}

TEST_F(CoopRunTest, SpecialistsTakeUpTheWeaponsThatTheyBuyAndLeaveThemToOthers)
{
    serve("CoopChallengeInvite");
    join("ada", GameMode::CoopChallenge, GameRequestType::CoopChallengeInviteCreate);
    at("ada", [] { ClientPicksChallengeEvent::Post(GlobalTargets::OnlyServer, "SpecialistsCoop"); });
    at("ada", [] { ClientCustomizeCoopGameEvent::Create(GlobalTargets::OnlyServer)->Send(); });
    join("bob", GameMode::CoopChallenge, GameRequestType::CoopChallengeInviteJoin);
    waitForRobots();
    startFirstLevel();
    rideDown();
    EXPECT_EQ(robotOf("ada")->GetEquippedWeaponType(), WeaponType::None);
    atServer([] { MultiplayerPlayerInfoManager::Instance()->IncreaseSkillPointsForAllPlayers(5); });
    ticks(10);
    const auto buy = [this](const std::string& id, UpgradeType weapon)
    {
        return at(id,
                  [weapon]
                  {
                      UpgradeManager& shop = *UpgradeManager::Instance();
                      return shop.TryRequestMultiplayerUpgradeFromServer(*shop.GetUpgrade(weapon, 1), false);
                  });
    };
    const auto expectInHand = [this](const std::string& id, WeaponType weapon)
    {
        const auto holds = [&]
        {
            Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(id);
            const FirstPersonMover* his = robot ? robot->As<FirstPersonMover>() : nullptr;
            return his && his->GetEquippedWeaponType() == weapon &&
                   his->GetCharacterModel()->IsWeaponModelVisibleAndNotDropped(weapon);
        };
        ticks(30);
        EXPECT_TRUE(atServer(holds)) << id;
        for (const auto& [watcher, game] : clients)
            EXPECT_TRUE(at(watcher, holds)) << id << "'s weapon, as " << watcher << " sees it";
    };
    EXPECT_TRUE(buy("ada", UpgradeType::Hammer));
    expectInHand("ada", WeaponType::Hammer);
    EXPECT_TRUE(buy("bob", UpgradeType::SwordUnlock));
    expectInHand("bob", WeaponType::Sword);
    picture("Specialists");

    leave("bob");
    join("cid", GameMode::CoopChallenge, GameRequestType::CoopChallengeInviteJoin);
    waitForRobots();
    expectInHand("ada", WeaponType::Hammer);
    atServer([] { MultiplayerPlayerInfoManager::Instance()->IncreaseSkillPointsForAllPlayers(5); });
    ticks(10);
    EXPECT_FALSE(buy("cid", UpgradeType::Hammer));
    EXPECT_TRUE(buy("cid", UpgradeType::SwordUnlock)) << "its owner has left";
    expectInHand("cid", WeaponType::Sword);

    join("bob", GameMode::CoopChallenge, GameRequestType::CoopChallengeInviteJoin);
    waitForRobots();
    EXPECT_FALSE(buy("bob", UpgradeType::SwordUnlock)) << "somebody else has it now";
    EXPECT_TRUE(buy("bob", UpgradeType::SpearUnlock));
    expectInHand("bob", WeaponType::Spear);
}

TEST_F(CoopRunTest, AllPeersKnowAlliesAndBrokenFences)
{
    openRunAt("Paddock_Silver", DifficultyTier::Silver);
    atServer(
        [] // so that all allies stay alive and the level is not won
        {
            AIManager::Instance()->DeactivateEnemyAI();
            for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                enemy->MakeImmuneToDamage();
        });
    const auto allies = []
    {
        std::vector<Character*> all;
        for (Character* each : CharacterTracker::Instance()->GetAllPlayersAndAllies())
            if (each->IsAIControlled())
                all.push_back(each);
        return all;
    };
    ASSERT_EQ(atServer(allies).size(), 1u);
    EXPECT_EQ(at("ada", allies).size(), 1u);
    // One that she summons, among enemies of its type.
    const NetworkId ada = robotOf("ada")->GetNetworkID();
    atServer(
        [&]
        {
            Object* summoned = EnemyFactory::Instance()->SpawnEnemy(EnemyType::Swordsman1, {20, 0, 20}, {});
            summoned->Find<FirstPersonMover>()->IsPlayerTeam = true;
            summoned->Find<FirstPersonMover>()->GetState()->BeingSummonedBy = ada;
        });
    ticks(60);
    EXPECT_EQ(at("ada", allies).size(), 2u);

    const auto strikeFence = [](size_t number)
    {
        return [number]
        {
            const Ref<MindSpaceBodyPart> rail =
                App::Current().World.All<LevelEditorDestructibleBlock>().at(number)->BodyParts.at(1);
            rail->TrySetOnFire(rail->Position(), nullptr, DamageSourceType::FireTrap);
        };
    };
    const auto brokenFences = []
    {
        return std::ranges::count_if(App::Current().World.All<LevelEditorDestructibleBlock>(),
                                     &LevelEditorDestructibleBlock::IsDestroyed);
    };
    at("ada", strikeFence(0)); // the server has not seen this hit
    EXPECT_EQ(at("ada", brokenFences), 0);
    atServer(strikeFence(1));
    ticks(10);
    EXPECT_EQ(at("ada", brokenFences), 1);

    // Both allies have moved, and the summoner gets a new robot.
    for (const size_t i : {0, 1})
        atServer([&] { allies()[i]->Self().SetPosition(allies()[i]->Position() + Vector3(12, 0, 0)); });
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    // The allies lose their summoner while Bob, who is the only one left, is summoning another one.
    atServer(
        []
        {
            MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("bob", UpgradeType::EnergyCapacity, 3);
            MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("bob", UpgradeType::SummonAlly, 1);
        });
    const auto isBobSummoning = [&] { return robotOf("bob")->IsUsingAbility(UpgradeType::SummonAlly); };
    waitFor("the summon",
            [&]
            {
                at("bob", [] { CharacterTracker::Instance()->GetPlayerRobot()->SetUseAbilityButtonDown(true); });
                return isBobSummoning();
            });
    waitFor("the new ally", [&] { return atServer(allies).size() == 3; });
    leave("ada");
    ticks(30);
    EXPECT_TRUE(isBobSummoning());
    EXPECT_EQ(at("bob", allies).size(), 3u);
    waitFor("the end of the summon", [&] { return !isBobSummoning(); });
    ticks(2);
    const NetworkId bob = robotOf("bob")->GetNetworkID();
    for (Character* ally : atServer(allies))
        EXPECT_EQ(ally->As<FirstPersonMover>()->GetState()->BeingSummonedBy.Get(), bob);
    join("cleo", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    for (const char* late : {"bob", "cleo"})
        waitFor(
            std::string("the allies as seen by ") + late, [&] { return at(late, allies).size() == 3; }, 10);
    waitFor(
        "the fences as seen by cleo", [&] { return at("cleo", brokenFences) == atServer(brokenFences); }, 5);
    for (const Character* ally : at("bob", allies))
        EXPECT_FALSE(ally->Self().AllBelow<VoxelVolumeConstructor>().size()) << "an ally has remained unfinished";
}

TEST_F(CoopRunTest, AnAllyFollowsThePlayersButDoesNotLeaveTheArena)
{
    openRunAt("Garden_Bronze", DifficultyTier::Bronze); // all enemies are asleep
    const Character& ally = *atServer(
        [this]
        {
            robotOf("ada")->Self().SetPosition({-30, 0.1f, -41});
            Found<Character> robot =
                EnemyFactory::Instance()->SpawnEnemy(EnemyType::Swordsman1, {30, 0.1f, -41}, {})->Find<Character>();
            robot->IsPlayerTeam = true;
            robot->EnableAI();
            return robot;
        });
    waitFor(
        "the ally to set out", [&] { return ally.Position().X < 20; }, 5);
    atServer([] { ArenaCoopManager::Instance()->CreateSharedClone(); });
    fell("ada");
    waitForRobots(); // she comes back in the room below
    ticks(60 * 6);
    EXPECT_FALSE(ally.IsAnyMovementKeyDown());
    EXPECT_GT(ally.Position().Y, -1) << "the lift might leave without it";
}

TEST_F(CoopRunTest, IdlePlayersDoNotHoldUpTheOthersForever)
{
    serve("CoopInvite");
    join("ada", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeCreate);
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    at("ada", [] { ClientCustomizeCoopGameEvent::Create(GlobalTargets::OnlyServer)->Send(); });
    waitForRobots();
    startFirstLevel();
    ticks(60);
    picture("Idle");
    const auto waitForFight = [this](double seconds)
    {
        waitForRun(
            "the fight", [](ArenaCoopManager& run) { return run.IsCombatActive(); }, seconds);
    };
    // Nobody touches a key.
    waitForRun(
        "the upgrade time", [](ArenaCoopManager& run) { return run.GetSecondsLeftOfUpgradeTime() > 50; }, 40);
    ticks(60 * 10);
    EXPECT_GT(atServer([] { return ArenaCoopManager::Instance()->GetSecondsLeftOfUpgradeTime(); }), 40)
        << "the lift leaves those whom it has taken along no time to buy something";
    waitForFight(60);
    atServer([this] { robotOf("bob")->Self().SetPosition({0, 0.1f, 12}); });
    win();
    waitFor("the lift", [&] { return noticeOf("bob") == "The lift has gone down. Jump after it!"; });
    EXPECT_EQ(noticeOf("ada"), "Waiting for bob…");
    ticks(60);
    picture("WaitingForOthers");
    waitForFight(80);
    fell("ada"), fell("bob");
    waitForRun("the end", [](ArenaCoopManager& run) { return run.HasLostGame(); });
    at("ada", [] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone); });
    waitForRun(
        "another run", [](ArenaCoopManager& run) { return !run.HasLostGame() && !run.IsMatchStarted(); }, 30);
}

TEST_F(CoopRunTest, GoesOnWithWhoeverIsLeft)
{
    serve("EndlessCoop");
    const auto comes = [&](const char* id) { join(id, GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop); };
    comes("ada"), comes("bob");
    waitForRobots();
    leave("bob");
    EXPECT_FALSE(robotOf("bob"));
    comes("cleo"), comes("dan");
    waitForRun("the start of a full run", [](ArenaCoopManager& run) { return run.IsMatchStarted(); });
    waitForRobots();
    win();
    leave("dan"); // while the lift is still at the top
    rideDown();
    comes("eve");
    waitForRobots(); // while they are in the upgrade room
    EXPECT_LT(robotOf("eve")->Position().Y, -10);
    leave("cleo");
    rideUp(62);
    fell("ada");
    ticks(60);
    EXPECT_FALSE(atServer([] { return ArenaCoopManager::Instance()->HasLostGame(); }));
    leave("eve");
    waitForRun(
        "the end", [](ArenaCoopManager& run) { return run.HasLostGame(); }, 3);
    leave("ada");
    waitFor(
        "the server's end", [&] { return atServer([] { return !TheSession().IsRunning(); }); }, 25);
}

TEST_F(CoopRunTest, WhoeverRestsAfterADefeatReadsWhyTheServerHasGone)
{
    openRun();
    startFirstLevel();
    rideDown();
    rideUp();
    fell("ada");
    waitForRun("the end", [](ArenaCoopManager& run) { return run.HasLostGame(); });
    ServerDisconnectedScreen& screen = *at("ada", [] { return GameUIRoot::Instance()->ServerDisconnectedScreen; });
    network->Loss = 1;
    ticks(60 * 6);
    at("ada", [&] { screen.Show(); });
    EXPECT_EQ(screen.Heading->Text, "Connection lost") << "the line has failed, and the others may begin another run";
    at("ada", [&] { screen.Hide(); });
    network->Loss = 0;
    waitFor(
        "the server's end", [&] { return screen.IsOpen(); }, 130);
    EXPECT_EQ(screen.Heading->Text, "The match is over");
}

TEST_F(CoopRunTest, ADeathOnTheWayDownAfterAVictoryCostsNoClone)
{
    openRun();
    startFirstLevel();
    enterLift();
    waitForRun("the way down",
               [this](ArenaCoopManager&) { return robotOf("ada") && robotOf("ada")->Position().Y < -20; });
    fell("ada");
    waitForRun("the next level", [](ArenaCoopManager&) { return !GameFlowManager::Instance()->HasWonRound(); });
    waitForRobots();
    EXPECT_EQ(atServer([] { return ArenaCoopManager::Instance()->GetNumSharedClones(); }), 0);
    ticks(60 * 12);
    EXPECT_LT(robotOf("ada")->Position().Y, -20) << "she still has time for upgrades";
}

TEST_F(CoopRunTest, AReturnThatTheTeamHasBoughtBringsAllBack)
{
    serve("CoopInvite");
    join("ada", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeCreate);
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    at("ada",
       []
       {
           auto rules = ClientCustomizeCoopGameEvent::Create(GlobalTargets::OnlyServer);
           rules->StartSkillpoints = 5;
           rules->Send();
       });
    waitForRobots();
    at("ada", [] { ClientRequestsStartingLevelNowEvent::Post(GlobalTargets::OnlyServer); });
    win();
    rideDown();
    const int price = atServer(
        []
        {
            ArenaCoopManager::Instance()->CreateSharedClone();
            MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("bob", UpgradeType::CoopClone, 1);
            return UpgradeManager::Instance()->GetUpgrade(UpgradeType::CoopClone, 1)->GetSkillPointCost();
        });
    leave("bob");
    join("bob", GameMode::EndlessCoop, GameRequestType::CoopInviteCodeJoin);
    waitForRobots();
    EXPECT_EQ(skillPoints("bob"), 5 - price) << "the team still has the clone, so its price is not refunded";
    rideUp();
    atServer([] { MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("bob", UpgradeType::EnergyLaser, 1); });
    const auto seesEnergyAndCrosshair = [this]
    {
        ticks(30);
        return at("bob",
                  []
                  {
                      const GameUIRoot& panels = *GameUIRoot::Instance();
                      return std::pair(panels.EnergyUI->Find<CanvasGroup>()->Alpha == 1,
                                       panels.CrosshairsUI->Child->IsActive());
                  });
    };
    EXPECT_EQ(seesEnergyAndCrosshair(), std::pair(true, true));
    int returns = 0;
    atServer(
        [&]
        {
            GlobalEventManager::Instance()->AddEventListener(GlobalEvents::TeamRevivedServer,
                                                             Callback<>([&] { ++returns; }));
            return 0;
        });
    const std::string level = levelOf(*server);
    fell("bob");
    EXPECT_EQ(seesEnergyAndCrosshair(), std::pair(false, false)) << "he watches ada";
    fell("ada");
    ticks(60);
    EXPECT_EQ(noticeOf("bob"), "") << "they do not come back after this fight, but into it";
    waitForRobots();
    EXPECT_EQ(returns, 1);
    EXPECT_EQ(atServer([] { return ArenaCoopManager::Instance()->GetNumSharedClones(); }), 0);
    rideUp(10);
    EXPECT_EQ(seesEnergyAndCrosshair(), std::pair(true, true));
    EXPECT_EQ(levelOf(*server), level);
    EXPECT_GT(robotOf("ada")->Position().Y, -2);
    atServer([] { ArenaCoopManager::Instance()->CreateSharedClone(); });
    fell("bob"), fell("ada");
    waitForRobots();
    const int won = atServer([] { return ArenaCoopManager::Instance()->GetNumberOfLevelsWon(); });
    atServer(
        []
        {
            for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                enemy->Kill(nullptr, DamageSourceType::Sword, 1); // it would have continued burning
        });
    waitForRun("the victory", [won](ArenaCoopManager& run) { return run.GetNumberOfLevelsWon() > won; });
    ticks(60 * 12);
    EXPECT_LT(robotOf("ada")->Position().Y, -20) << "the lift must wait until they have spent their points";
    rideUp();
    win();
    EXPECT_EQ(atServer([&] { return GameDataManager::Instance()->GetNumTimesPlayedLevel(level); }), 1)
        << "if it does not count as played, the run may choose it again at once";
    // A player who falls after the victory has still won.
    fell("bob"), fell("ada");
    waitForRobots();
    rideUp(62);
    EXPECT_NE(levelOf(*server), level);
}

TEST_F(CoopRunTest, ANewRunAgainstTimeHasAClockOfItsOwn)
{
    serve("CoopChallengeInvite");
    join("ada", GameMode::CoopChallenge, GameRequestType::CoopChallengeInviteCreate);
    at("ada", [] { ClientPicksChallengeEvent::Post(GlobalTargets::OnlyServer, "CountdownCoop"); });
    at("ada", [] { ClientCustomizeCoopGameEvent::Create(GlobalTargets::OnlyServer)->Send(); });
    join("bob", GameMode::CoopChallenge, GameRequestType::CoopChallengeInviteJoin);
    waitForRobots();
    at("ada", [] { ClientRequestsStartingLevelNowEvent::Post(GlobalTargets::OnlyServer); });
    win();
    rideDown();
    rideUp();
    leave("bob");
    ticks(30);
    picture("NewsBelowClock");
    at("ada",
       []
       {
           const Object& panels = GameUIRoot::Instance()->Self();
           const Rect clock = panels.ChildNamed("TimeAttackUI")->Find<Rectangle>()->OnScreen();
           const Rect news = panels.ChildNamed("MatchNews/Plate")->Find<Rectangle>()->OnScreen();
           EXPECT_TRUE(panels.ChildNamed("MatchNews/Plate")->IsActive());
           EXPECT_GT(news.Y, clock.Y + clock.Height) << "the message that somebody has left covers the clock";
       });
    fell("ada");
    waitForRun("the end", [](ArenaCoopManager& run) { return run.HasLostGame(); });
    at("ada", [] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone); });
    waitForRun("another run", [](ArenaCoopManager& run) { return !run.HasLostGame() && !run.IsMatchStarted(); });
    waitForRobots();
    const auto clocks = [] { return App::Current().World.All<TimeAttackManager>().size(); };
    EXPECT_EQ(atServer(clocks), 1u) << "a clock left over from the previous run would end this one";
    EXPECT_EQ(at("ada", clocks), 1u);
    EXPECT_EQ(at("ada", [] { return TimeAttackManager::Instance()->GetTimeLeft(); }),
              atServer([] { return static_cast<int>(TimeAttackManager::Instance()->StartTime); }));
}

TEST_F(CoopRunTest, APublicGamePlaysTheChallengeThatItIsListedWith)
{
    serve("CoopChallenge", "GreatswordCoop");
    join("ada", GameMode::CoopChallenge, GameRequestType::RandomCoopChallenge);
    at("ada", [] { ClientPicksChallengeEvent::Post(GlobalTargets::OnlyServer, "CountdownCoop"); }); // she accepts any
    waitForRobots();
    EXPECT_EQ(at("ada", [] { return ChallengeManager::Instance()->GetCurrentChallengeID(); }), "GreatswordCoop");
}

TEST_F(CoopRunTest, TheFirstPlayerChoosesIfAGameIsListedWithAChallengeForOne)
{
    serve("CoopChallenge", "Greatsword");
    join("ada", GameMode::CoopChallenge, GameRequestType::RandomCoopChallenge);
    at("ada", [] { ClientPicksChallengeEvent::Post(GlobalTargets::OnlyServer, "CountdownCoop"); });
    waitForRobots();
    EXPECT_EQ(at("ada", [] { return ChallengeManager::Instance()->GetCurrentChallengeID(); }), "CountdownCoop");
}

TEST_F(CoopRunTest, OnlyAPublicChallengeThatHasComeFarIsClosed)
{
    const auto isClosedAfter = [&](int levels)
    {
        return atServer(
            [&]
            {
                ArenaCoopManager& run = *ArenaCoopManager::Instance();
                while (run.GetNumberOfLevelsWon() < levels)
                    run.OnLevelDefeatedServer();
                return !run.IsOpenForMatchmaking();
            });
    };
    for (const char* mode : {"CoopChallenge", "CoopChallengeInvite", "EndlessCoop"})
    {
        serve(mode);
        waitForRun("the run", [](ArenaCoopManager&) { return true; });
        EXPECT_FALSE(isClosedAfter(1)) << mode;
        EXPECT_EQ(isClosedAfter(2), mode == std::string("CoopChallenge")) << mode;
    }
}

TEST_F(CoopRunTest, NobodyLosesAFightThatOthersHaveLeft)
{
    serve("EndlessCoop");
    join("ada", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    waitForRobots();
    const auto isOpen = [] { return ArenaCoopManager::Instance()->IsOpenForMatchmaking(); };
    leave("ada");
    EXPECT_TRUE(atServer(isOpen)) << "the next player can wait here, too";
    join("ada", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    waitForRobots();
    atServer([] { ArenaCoopManager::Instance()->OnClientRequestsStartingMatch(); });
    rideDown();
    rideUp();
    join("bob", GameMode::EndlessCoop, GameRequestType::RandomEndlessCoop);
    leave("ada"); // while he loads the level
    waitForRobots();
    EXPECT_FALSE(atServer([] { return ArenaCoopManager::Instance()->HasLostGame(); }));
    EXPECT_TRUE(atServer(isOpen));
    leave("bob");
    EXPECT_FALSE(atServer(isOpen)) << "the next player would be alone in the middle of a run";
}

TEST_F(CoopRunTest, AChallengeEndsWithItsLastLevel)
{
    serve("CoopChallengeInvite");
    join("ada", GameMode::CoopChallenge, GameRequestType::CoopChallengeInviteCreate);
    at("ada", [] { ClientPicksChallengeEvent::Post(GlobalTargets::OnlyServer, "CountdownCoop"); });
    at("ada", [] { ClientCustomizeCoopGameEvent::Create(GlobalTargets::OnlyServer)->Send(); });
    join("bob", GameMode::CoopChallenge, GameRequestType::CoopChallengeInviteJoin);
    waitForRobots();
    at("ada", [] { ClientRequestsStartingLevelNowEvent::Post(GlobalTargets::OnlyServer); });
    win();
    const auto isLast = [&] { return atServer([] { return LevelManager::Instance()->IsOnLastLevelsInSet(); }); };
    for (int levels = 0; !isLast() && levels < 20; ++levels)
    {
        rideDown();
        rideUp();
        if (isLast())
        {
            fell("bob");
            ticks(60);
            EXPECT_EQ(noticeOf("bob"), "") << "no other fight follows";
            leave("bob"); // he has lost the line, and comes back after the victory
        }
        win();
    }
    EXPECT_FALSE(atServer([] { return ArenaCoopManager::Instance()->CanNewPlayersJoin(); }))
        << "strangers would get the credit, too";
    join("bob", GameMode::CoopChallenge, GameRequestType::CoopChallengeInviteJoin);
    ticks(60 * 4);
    EXPECT_EQ(at("bob", [] { return MultiplayerSpectateManager::Instance()->GetCurrentlySpectatingCharacter(); }),
              "ada");
    for (const char* id : {"ada", "bob"})
        EXPECT_TRUE(at(id, [] { return ChallengeManager::Instance()->HasCompletedChallenge("CountdownCoop"); })) << id;
    for (const char* id : {"ada", "bob"})
        EXPECT_TRUE(at(id, [] { return GameUIRoot::Instance()->ChallengeCompleteScreen->Self().IsActive(); })) << id;
    picture("ChallengeWon");
    fell("ada"); // which has no effect
    ticks(300);
    EXPECT_FALSE(atServer([] { return ArenaCoopManager::Instance()->HasLostGame(); }));
    const ServerDisconnectedScreen& screen =
        *at("bob", [] { return GameUIRoot::Instance()->ServerDisconnectedScreen; });
    waitFor(
        "the server's end", [&] { return screen.IsOpen(); }, 130);
    EXPECT_EQ(screen.Heading->Text, "The match is over");
}
} // namespace

} // namespace tarnwick
