#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/Label.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "presentation/arena/LevelEditorArenaSettings.h"
#include "presentation/audience/AudienceManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"
#include "tests/runner/Apart.h"
#include "tests/support/ChatServer.h"
#include "tests/support/WebServer.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "tests/support/game/WorkshopOfTest.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchChatThrottlingManager.h"
#include "twitch/TwitchCheeringManager.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "twitch/TwitchManager.h"
#include "twitch/TwitchSpawnPlaces.h"
#include "twitch/TwitchSpawnRequestReference.h"
#include "ui/GameUIRoot.h"
#include "ui/match/EnemyNameTag.h"
#include "ui/twitch/TwitchEnemyVoteUI.h"
#include "ui/twitch/TwitchRoundSpawnInfo.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

/// A streamer in the arena, with an audience but without a connection.
struct ViewersRobotsTest : testing::Test
{
    Gameplay Game;

    static TwitchEnemySpawnManager& spawner() { return *TwitchEnemySpawnManager::Instance(); }
    static TwitchCurrencyManager& purse() { return *TwitchCurrencyManager::Instance(); }
    static int enemies() { return CharacterTracker::Instance()->GetNumEnemyCharactersAlive(); }
    static std::string counter() { return GameUIRoot::Instance()->TwitchRoundSpawnInfo->RoundInfoLabel->Text; }
    static void says(const std::string& name, const std::string& text)
    {
        TwitchChatClient::Instance()->Deliver({.UserName = name, .PlainText = text});
    }
    static void give(const std::string& name, int coins)
    {
        purse().EnsureWatcherForUserName(LowerCase(name));
        purse().SetCoinsForWatcher(LowerCase(name), coins);
    }
    static void sendForBits(const std::string& name)
    {
        const auto paid = std::make_shared<TwitchSpawnRequestData>();
        paid->UserName = name;
        paid->EnemyTemplate = EnemyFactory::Instance()->GetEnemyTemplateFromSpawnID("sword1");
        paid->BitsSpent = 100;
        spawner().EnqueueEnemy(paid);
    }
    /// The viewers whose robots wait in the queue. A "+" marks cheer bots.
    static std::string waiting()
    {
        std::string names;
        for (const TwitchSpawnRequest& request : spawner().GetSpawnQueue())
            names += (names.empty() ? "" : " ") + request->UserName + (request->IsCheerBot ? "+" : "");
        return names;
    }
    void startAgain()
    {
        Game.LeaveForTitleScreen();
        UseLevelList({"A|Bronze|endless/Crucible||||LevelEditor"});
        GameFlowManager::Instance()->StartTwitchModeGame();
        Game.WaitForControl();
    }
    /// Returns the robot that a viewer has sent, or null.
    static Found<Character> robotOf(const std::string& name)
    {
        for (Character* robot : CharacterTracker::Instance()->GetAllLivingCharacters())
            if (TwitchSpawnRequestReference* sent = robot->Find<TwitchSpawnRequestReference>();
                sent && sent->Request->UserName == name)
                return robot;
        return nullptr;
    }
    void killWhoeverComes()
    {
        Game.EachFrame = []
        {
            for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                enemy->Kill(CharacterTracker::Instance()->GetPlayer(), DamageSourceType::Sword, 1);
        };
    }

    void SetUp() override
    {
        UseLevelList({"A|Bronze|endless/Crucible||||LevelEditor", "B|Bronze|endless/Grove||||LevelEditor"});
        GameFlowManager::Instance()->StartTwitchModeGame();
        Game.RideUp();
    }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
};

TEST_F(ViewersRobotsTest, AreFlownInWithTheirNamesOverThemAndFillTheFight)
{
    EXPECT_EQ(counter(), "0/3");
    give("Ann", 500);
    says("Ann", "!SPAWN Sword1 armour");
    says("Ann", "!spawn sword1"); // only one at a time
    ASSERT_EQ(spawner().GetSpawnQueue().size(), 1u);
    const int price = EnemyFactory::Instance()->GetEnemyTemplateFromSpawnID("sword1")->SpawnCost;
    EXPECT_EQ(purse().GetNumCoins("ann"), 500 - 2 * price);

    Game.WaitFor("the viewer's robot", [] { return robotOf("Ann") != nullptr; });
    EXPECT_FALSE(robotOf("Ann")->IsPlayerTeam);
    const auto tags = [&]
    {
        return std::ranges::count_if(Game.World.All<EnemyNameTag>(),
                                     [](const EnemyNameTag* tag) { return tag->NameText->Text == "Ann"; });
    };
    EXPECT_EQ(tags(), 1);
    for (const bool isInCutscene : {true, false})
    {
        CutSceneManager::Instance()->SetIsInCutscene(isInCutscene);
        Game.Frames(2);
        EXPECT_EQ(tags(), !isInCutscene) << "cutscenes show no names, and give them back";
    }
    Game.RunFor(1);
    EXPECT_NEAR(robotOf("Ann")->Position().Y, 0, 1) << "it has landed";

    EXPECT_TRUE(counter() == "1/3" || counter() == "2/3") << counter();
    int others = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::TwitchEnemySpawnedFromAudience,
                                                     Callback<>([&] { ++others; }));
    const int before = counter()[0] - '0';
    killWhoeverComes();
    Game.WaitFor(
        "the victory", [] { return GameFlowManager::Instance()->HasWonRound(); }, 60);
    EXPECT_EQ(before + others, 3);
    EXPECT_EQ(GameDataManager::Instance()->GetNumberOfLevelsWon(), 1);
}

TEST_F(ViewersRobotsTest, WaitForSomebodyWhoBringsThem)
{
    AudienceManager& crowd = *AudienceManager::Instance();
    const LevelEditorArenaSettings& look = Game.World.Create("Look").Add<LevelEditorArenaSettings>();
    const int variants = std::exchange(crowd.AudienceVariantsToSpawn, 100000); // more than there are seats
    crowd.InitializeAudienceDataForLevel(look);
    spawner().TargetNewRound();
    give("Ann", 500);
    says("Ann", "!spawnally sword1");
    Game.RunFor(8);
    EXPECT_EQ(spawner().GetSpawnQueue().size(), 1u);
    EXPECT_EQ(spawner().GetNumEnemiesSpawned(), 0);
    crowd.AudienceVariantsToSpawn = variants;
    crowd.InitializeAudienceDataForLevel(look);
    Game.WaitFor("the viewer's robot", [] { return robotOf("Ann") != nullptr; });
    EXPECT_TRUE(robotOf("Ann")->IsPlayerTeam);
}

TEST_F(ViewersRobotsTest, LeaveThePlayerSomebodyToFight)
{
    for (const char* name : {"Ann", "Bob", "Cid"})
        give(name, 500), says(name, "!spawnally sword1");
    spawner().TargetNewRound();
    Game.WaitFor("all of the fight", [] { return spawner().GetNumEnemiesVisuallySpawned() == 3; });
    EXPECT_GT(enemies(), 0);
    EXPECT_EQ(spawner().GetSpawnQueue().size(), 1u) << "the third helper comes in the next fight";
    EXPECT_FALSE(GameFlowManager::Instance()->HasWonRound());
}

TEST_F(ViewersRobotsTest, ComeAlsoWhileOthersCheer)
{
    TwitchCheeringManager::Instance()->MaxCheerBotsPerRound = 10;
    const std::pair<const char*, const char*> others[] = {
        {"Ann", "!spawn sword1"}, {"Bob", "!spawnally sword1"}, {"Cid", "!spawnally sword1"}};
    for (const auto& [viewer, wish] : others)
        give(viewer, 500), says(viewer, wish);
    for (const auto& [viewer, wish] : others)
    {
        TwitchChatClient::Instance()->Deliver({.UserName = "Eve", .PlainText = "Hurray", .CheerBits = 300});
        spawner().TargetNewRound();
        ASSERT_EQ(spawner().PlanFight().size(), 1u) << "cheer bots are no enemies";
        EXPECT_EQ(spawner().PlanFight()[0].Count, 1);
        Game.WaitFor("all of the fight", [] { return spawner().GetNumEnemiesVisuallySpawned() == 3; });
        EXPECT_TRUE(robotOf(viewer)) << viewer;
    }
}

TEST_F(ViewersRobotsTest, ComeEarlierForBitsAlsoWhereOnlyOneFights)
{
    SettingsManager::Instance()->SetTwitchSpawnsStartNumber(1);
    give("Ann", 500), says("Ann", "!spawn sword1");
    sendForBits("Eve");
    spawner().TargetNewRound();
    Game.WaitFor("the only robot", [] { return spawner().GetNumEnemiesVisuallySpawned() == 1; });
    EXPECT_TRUE(robotOf("Eve"));
    EXPECT_EQ(waiting(), "Ann");
}

TEST_F(ViewersRobotsTest, ComeEarlierForBitsAlsoInTheLastPlace)
{
    spawner().TargetNewRound();
    Game.WaitFor("two of the game's own", [] { return spawner().GetNumEnemiesSpawned() == 2; });
    give("Ann", 500), says("Ann", "!spawnally sword1");
    sendForBits("Eve");
    Game.WaitFor("the last one", [] { return spawner().GetNumEnemiesSpawned() == 3; });
    EXPECT_EQ(waiting(), "Ann");
}

TEST_F(ViewersRobotsTest, HelpThePlayerInAdditionWhereOnlyOneFights)
{
    SettingsManager::Instance()->SetTwitchSpawnsStartNumber(1);
    give("Ann", 500), says("Ann", "!spawnally sword1");
    give("Bob", 500), says("Bob", "!spawn sword1");
    spawner().TargetNewRound();
    EXPECT_EQ(spawner().PlanFight().size(), 1u);
    Game.WaitFor("both", [] { return robotOf("Ann") && robotOf("Bob"); });
}

TEST_F(ViewersRobotsTest, HoldNobodyUpWhereNoneCanLand)
{
    for (TwitchSpawnPoint* point : Game.World.All<TwitchSpawnPoint>())
        point->Self().DestroyNow();
    Object& forbidden = Game.World.Create("Everywhere");
    auto& box = forbidden.Add<BoxCollider>();
    box.SetTrigger(true);
    box.SetSize({300, 300, 300});
    forbidden.Add<TwitchNoSpawnArea>();
    killWhoeverComes(); // one was already on its way
    Game.WaitFor("the victory", [] { return GameFlowManager::Instance()->HasWonRound(); });
}

TEST_F(ViewersRobotsTest, StayAwayWhenTheirFightIsOver)
{
    give("Ann", 500);
    says("Ann", "!spawn sword1");
    Game.WaitFor("it to set out", [] { return spawner().GetSpawnQueue().empty(); });
    WorkshopLevelManager::Instance()->SkipCurrentWorkshopLevel();
    Game.RunFor(7);
    EXPECT_EQ(robotOf("Ann"), nullptr);
    EXPECT_EQ(spawner().GetNumEnemiesVisuallySpawned(), 0);
    EXPECT_EQ(counter(), "0/3");

    // A defeat clears the queue, and the next run starts with an empty one.
    GameUIRoot::Instance()->TwitchEnemyVoteUI->OnContinueButtonClicked();
    Game.RideUp();
    give("Bob", 500);
    SettingsManager::Instance()->SetTwitchSpawnsStartNumber(1);
    Game.WaitFor("hers in this one", [] { return robotOf("Ann") != nullptr; });
    says("Bob", "!spawn sword1");
    says("Ann", "!spawn sword1");
    Game.KillPlayer();
    EXPECT_TRUE(spawner().GetSpawnQueue().empty());
    EXPECT_EQ(spawner().GetNumEnemiesSpawned(), 0);
    says("Bob", "!spawn sword1");
    EXPECT_TRUE(spawner().GetSpawnQueue().empty()) << "nobody is there to fight them";
}

TEST_F(ViewersRobotsTest, OutlastTheGameOnceTheyArePaid)
{
    TwitchCheeringManager::Instance()->MaxCheerBotsPerRound = 1;
    spawner().SecondsBetweenViewerSpawns = 1000;
    give("Ann", 500);
    says("Ann", "!spawn sword1 armor");
    TwitchChatClient::Instance()->Deliver({.UserName = "Eve", .PlainText = "Hurray", .CheerBits = 300});
    EXPECT_EQ(waiting(), "Eve+ Ann") << "bits come before coins";
    const std::string file = Game.Settings.Saves + "/TwitchWaitingRobots.json";
    const auto isSaved = [&]
    { return std::filesystem::exists(file) && Files::ReadText(file).find("Eve") != std::string::npos; };
    for (int tries = 0; tries < 5000 && !isSaved(); ++tries)
        Game.Frames(), usleep(1000);
    EXPECT_TRUE(isSaved()) << "the game may be killed";

    startAgain();
    ASSERT_EQ(waiting(), "Eve+ Eve+ Eve+ Ann");
    const TwitchSpawnRequestData& hers = *spawner().GetSpawnQueue().back();
    EXPECT_TRUE(hers.IsArmored && hers.EnemyTemplate->SpawnID == "sword1");
    EXPECT_EQ(purse().GetNumCoins("Ann"), 480);

    // Robots bought with coins are lost with the run. Robots bought with money are not.
    Game.KillPlayer();
    Game.Frames(5);
    EXPECT_EQ(waiting(), "");
    TwitchCheeringManager::Instance()->MaxCheerBotsPerRound = 10;
    DispatchEvent(GlobalEvents::LevelSpawned);
    EXPECT_EQ(waiting(), "Eve+ Eve+ Eve+");
}

TEST_F(ViewersRobotsTest, ComeAgainIfTheStreamerSkipsOrQuitsWhileTheyFight)
{
    const auto letOneFall = [&](const char* name)
    {
        Game.WaitFor("both", [] { return robotOf("Ann") && robotOf("Bob"); });
        robotOf(name)->Kill(CharacterTracker::Instance()->GetPlayer(), DamageSourceType::Sword, 1);
    };
    give("Ann", 500), says("Ann", "!spawn sword1");
    give("Bob", 500), says("Bob", "!spawn sword1");
    letOneFall("Bob");
    WorkshopLevelManager::Instance()->SkipCurrentWorkshopLevel();
    EXPECT_EQ(waiting(), "Ann");
    Game.RunFor(7);
    GameUIRoot::Instance()->TwitchEnemyVoteUI->OnContinueButtonClicked();
    Game.RideUp();
    give("Bob", 500), says("Bob", "!spawn sword1");
    letOneFall("Ann");
    startAgain();
    EXPECT_EQ(waiting(), "Bob");
}

TEST_F(ViewersRobotsTest, AreInTheExtensionsPanelAgainIfTheStreamerSkips)
{
    WebServer backend;
    std::string place;
    backend.Answer = [&](const WebServer::Request& request)
    {
        if (request.Path == "/Read")
            return WebServer::Says(R"({"changes":[{"path":"viewers/Ann","data":true}]})");
        if (const size_t at = request.Body.find("spawns/ann"); at != std::string::npos)
            place = request.Body.substr(at, 40);
        return WebServer::Says(R"({"success":true})");
    };
    Game.Preferences.Set("twitch.extension", backend.Address);
    Game.EachFrame = [&] { backend.Serve(), usleep(500); };
    TwitchExtensionManager::Instance()->ConnectToFirebase({}, {});
    Game.WaitFor("her panel", [] { return purse().GetWatcherInfo("Ann") != nullptr; });
    give("Ann", 500), says("Ann", "!spawn sword1");
    Game.WaitFor("the arrival", [&] { return place.find("null") != std::string::npos; });
    WorkshopLevelManager::Instance()->SkipCurrentWorkshopLevel();
    Game.WaitFor("her place in the queue", [&] { return place.find(R"("queuePosition":1)") != std::string::npos; });
}

TEST_F(ViewersRobotsTest, AreLostWithTheirFightOnceItIsWon)
{
    give("Ann", 500), says("Ann", "!spawnally sword1");
    Game.WaitFor("the ally", [] { return robotOf("Ann") != nullptr; });
    killWhoeverComes();
    Game.WaitFor("the victory", [] { return GameFlowManager::Instance()->HasWonRound(); });
    Game.EachFrame = {};
    startAgain();
    EXPECT_EQ(waiting(), "");
}

TEST_F(ViewersRobotsTest, WaitForALaterFightIfTooManyOfTheirKindWouldCome)
{
    SettingsManager& settings = *SettingsManager::Instance();
    settings.SetMaxNumTwitchEnemiesPerRound("hammer1", 1);
    spawner().SecondsBetweenViewerSpawns = 1000;
    for (const char* name : {"Ann", "Bob", "Cid"})
        give(name, 500), says(name, "!spawn hammer1");
    settings.SetMaxNumTwitchEnemiesPerRound("hammer1", 0); // those that are paid for still come
    spawner().SecondsBetweenViewerSpawns = 0;
    // This level has enemies of its own, and the fight goes on until some viewers' robots have come, too.
    SpawnAsWorkshopLevel(MakeWorkshopItem("Pit"));
    killWhoeverComes();
    Game.WaitFor(
        "the victory", [] { return GameFlowManager::Instance()->HasWonRound(); }, 60);
    EXPECT_EQ(waiting(), "Bob Cid");
}

TEST_F(ViewersRobotsTest, CountTowardsTheirLimitAsRiders)
{
    SettingsManager::Instance()->SetMaxNumTwitchEnemiesPerRound("hammer1", 1);
    SettingsManager::Instance()->SetMinTierForTwitchEnemy("flameraptor", DifficultyTier::Bronze);
    spawner().SecondsBetweenViewerSpawns = 1000;
    give("Ann", 5000), says("Ann", "!spawn flameraptor hammer1");
    give("Bob", 500), says("Bob", "!spawn hammer1");
    ASSERT_EQ(waiting(), "Ann Bob");
    spawner().SecondsBetweenViewerSpawns = 0;
    killWhoeverComes();
    Game.WaitFor(
        "the victory", [] { return GameFlowManager::Instance()->HasWonRound(); }, 60);
    EXPECT_EQ(waiting(), "Bob");
}

TEST_F(ViewersRobotsTest, DoNotHoldUpTheVictoryIfTheStreamerLowersTheirLimitWhileTheyWait)
{
    SettingsManager& settings = *SettingsManager::Instance();
    settings.SetMaxNumTwitchEnemiesPerRound("hammer1", 3);
    spawner().SecondsBetweenViewerSpawns = 1000;
    for (const char* name : {"Ann", "Bob", "Cid"})
        give(name, 500), says(name, "!spawn hammer1");
    SpawnAsWorkshopLevel(MakeWorkshopItem("Pit"));
    spawner().SecondsBetweenViewerSpawns = 0;
    killWhoeverComes();
    Game.WaitFor("all but one", [] { return spawner().GetSpawnQueue().size() == 1; });
    spawner().SecondsBetweenViewerSpawns = spawner().SecondsBetweenAutoSpawns = 1000;
    Game.WaitFor(
        "the pause before the last one",
        [] { return enemies() == 0 && spawner().GetNumEnemiesVisuallySpawned() == spawner().GetNumEnemiesSpawned(); });
    Game.RunFor(2);
    EXPECT_FALSE(GameFlowManager::Instance()->HasWonRound());
    settings.SetMaxNumTwitchEnemiesPerRound("hammer1", 1);
    Game.WaitFor("the victory", [] { return GameFlowManager::Instance()->HasWonRound(); });
    EXPECT_EQ(waiting(), "Cid");
}

TEST_F(ViewersRobotsTest, MayComeFromTheTierOnInWhichTheGameSendsThem)
{
    for (const Character* kind : EnemyFactory::Instance()->GetTwitchSpawnableEnemies())
        EXPECT_EQ(SettingsManager::Instance()->GetMinTierForTwitchEnemy(kind->SpawnID), kind->MinTwitchAutoSpawnTier)
            << kind->SpawnID;
    EXPECT_EQ(SettingsManager::Instance()->GetMaxNumTwitchEnemiesPerRound("emperor1"), 1);
}

TEST_F(ViewersRobotsTest, AreAllOnTheListHoweverLongItIs)
{
    while (EndlessModeManager::Instance()->GetCurrentDifficultyTier() != DifficultyTier::Insanium)
        GameDataManager::Instance()->MarkCurrentLevelAsWon();
    const size_t most = TwitchChatThrottlingManager::LongestMessage;
    const std::vector<std::string> list = spawner().GetPriceList(most);
    EXPECT_TRUE(list.front().starts_with("Enemies: sword1/2/3/4/5 (10/20/40/70/120), ")) << list.front();
    EXPECT_TRUE(list.back().ends_with(", emperor1 (1000)")) << list.back();
    EXPECT_TRUE(std::ranges::all_of(list, [&](const std::string& message) { return message.size() <= most; }));
}

TEST_F(ViewersRobotsTest, ComeOnlyForWhatTheyCostAndWhenTheyMay)
{
    ChatServerByHand chat;
    Game.Preferences.Set("twitch.chat", chat.Url);
    Game.EachFrame = [&]
    {
        chat.Serve();
        usleep(500);
    };
    TwitchManager::Instance()->LogIn("Ida", RightToken);
    Game.WaitFor("the login", [] { return TwitchManager::Instance()->IsConnected(); });
    TwitchChatThrottlingManager::Instance()->MostAnswersToOneViewer = 100;
    SettingsManager& settings = *SettingsManager::Instance();
    settings.SetMinTierForTwitchEnemy("hammer1", DifficultyTier::Gold);
    settings.SetMaxNumTwitchEnemiesPerRound("spear1", 0);

    const struct
    {
        const char* Text;
        int Coins, Pays;
        const char* Answer;
    } cases[] = {
        {"!spawn", 900, 0, " Command usage: !spawn [enemyType] SSSsss"},
        {"!spawned sword1", 900, 0, " Command usage: !spawn [enemyType] SSSsss"},
        {"!spawn  sword1", 900, 0, " No such enemy: ."},
        {"!spawn sord-1", 900, 0, " No such enemy: sord-1."},
        {"!spawn Go\u00a0to\u00a0shop.example!", 900, 0,
         " No such enemy: ."}, // one word, because the spaces do not break
        {"!spawn hammer1", 900, 0, " You can't spawn a hammer1 until the Gold tier. BabyRage"},
        {"!spawn spear1", 900, 0, " Only 0 spear1 can be spawned per round! cmonBruh"},
        {"!spawn sword1 kicker", 900, 0, " You can't ride sword1! SabaPing"},
        {"!spawn flameraptor laserraptor", 900, 0, " laserraptor can't ride things! KomodoHype"},
        {"!spawn sword1 armor", 19, 0, " Cost: 20, You have: 19"},
        {"!SPAWN Sword1 ARMOR", 900, 20, " Spawning sword1! Coins remaining: 880"},
        {"!spawnally sword1", 900, 0, " You can only have one enemy waiting in line!"},
    };
    std::vector<std::string> expected, answers;
    for (const auto& one : cases)
    {
        give("Ann", one.Coins);
        says("Ann", one.Text);
        EXPECT_EQ(one.Coins - purse().GetNumCoins("Ann"), one.Pays) << one.Text;
        expected.push_back(std::string("PRIVMSG #ida :Ann") + one.Answer);
    }
    EXPECT_EQ(spawner().GetSpawnQueue().size(), 1u);
    EXPECT_EQ(("," + spawner().GetSpawnableEnemies() + ",").find(",hammer1,"), std::string::npos);
    Game.WaitFor("the answers",
                 [&]
                 {
                     answers = chat.Heard;
                     std::erase_if(answers,
                                   [](const std::string& line) { return !line.starts_with("PRIVMSG #ida :Ann"); });
                     return answers.size() >= expected.size();
                 });
    EXPECT_EQ(answers, expected);
}

TEST_F(ViewersRobotsTest, AndSpareBodiesAreForSaleToo)
{
    GameDataManager& run = *GameDataManager::Instance();
    const int clones = run.GetNumClones();
    for (int buyer = 0; buyer < spawner().MaxClones + 2; ++buyer)
    {
        const std::string name = "Bob" + ToText(buyer);
        give(name, spawner().CloneCost);
        says(name, "!clone");
        EXPECT_EQ(purse().GetNumCoins(name), buyer < spawner().MaxClones ? 0 : spawner().CloneCost);
    }
    EXPECT_EQ(run.GetNumberOfClonesSpawnedByTwitchAudience(), spawner().MaxClones);
    EXPECT_EQ(run.GetNumClones() - clones, spawner().MaxClones);
    // The clones are saved at once. If the game crashes, the coins must not come back.
    const auto haveAllPaid = []
    {
        std::map<std::string, TwitchWatcherInfo> saved;
        DataRepository::Instance()->TryLoad("TwitchWatcherData", saved);
        return std::ranges::count(saved, 0, [](const auto& viewer) { return viewer.second.Coins; }) ==
               spawner().MaxClones;
    };
    Game.WaitFor("the coins to be saved", haveAllPaid, 1);
}

} // namespace tarnwick
