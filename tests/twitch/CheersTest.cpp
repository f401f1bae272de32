#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "core/util/PooledTemplate.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/CloneManager.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "presentation/audience/AudienceCheerAnimator.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/audience/AudienceRoot.h"
#include "presentation/audience/AudienceSections.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "twitch/TwitchAudienceEmoteManager.h"
#include "twitch/TwitchAudienceEmoteSprite.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchCheerAwardPresentation.h"
#include "twitch/TwitchCheeringManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchSpawnRequestReference.h"
#include "ui/GameUIRoot.h"
#include "ui/match/EnemyNameTag.h"
#include "ui/twitch/CheerProgressPanel.h"
#include "ui/twitch/TwitchEnemyVoteDisplay.h"
#include "ui/twitch/TwitchEnemyVoteUI.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
/// A streamer's run. The test plays the viewers.
struct CheersTest : testing::Test
{
    Gameplay Game;
    TwitchCheeringManager& Cheers = *TwitchCheeringManager::Instance();

    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
    void startRun()
    {
        GameFlowManager::Instance()->StartTwitchModeGame();
        Game.WaitForControl();
    }
    static void say(const std::string& text, const std::string& who = "Ada", std::vector<ChatEmote> emotes = {})
    {
        TwitchChatClient::Instance()->Deliver({.UserName = who, .PlainText = text, .Emotes = std::move(emotes)});
    }
    static void cheer(int bits, const std::string& who = "Ada")
    {
        TwitchChatClient::Instance()->Deliver({.UserName = who, .PlainText = "Hurray", .CheerBits = bits});
    }
    Character& waitForBotOf(const std::string& viewer)
    {
        Character* bot = nullptr;
        Game.WaitFor("the bot",
                     [&]
                     {
                         for (const TwitchSpawnRequestReference* sent : Game.World.All<TwitchSpawnRequestReference>())
                             if (sent->Request->IsCheerBot && sent->Request->UserName == viewer)
                                 bot = sent->Find<Character>();
                         return bot != nullptr;
                     });
        return *bot;
    }
    /// Skill points replace it if it is of no use.
    void awardOnly(TwitchCheerAwardType type)
    {
        std::erase_if(Cheers.AwardData, [&](const TwitchCheerAward& award)
                      { return award.AwardType != type && award.AwardType != TwitchCheerAwardType::SkillPoint; });
        for (TwitchCheerAward& award : Cheers.AwardData)
            award.DefaultWeight = award.AwardType == type ? 1'000'000 : 1;
    }
    static size_t queued() { return TwitchEnemySpawnManager::Instance()->GetSpawnQueue().size(); }
};
} // namespace

TEST_F(CheersTest, BitsBecomeBotsAndTheRestWaitsInThePool)
{
    startRun();
    GameDataManager& run = *GameDataManager::Instance();
    const CheerProgressPanel& panel = *GameUIRoot::Instance()->TwitchCheerProgressPanel;
    EXPECT_FALSE(panel.ContentsContainer->IsActive());
    Cheers.MaxCheerBotsPerRound = 1 << 20;
    struct Case
    {
        int PoolBefore, Bits;
        size_t Bots;
        int PoolAfter;
    };
    for (const Case& c : {Case{0, 250, 2, 50}, Case{60, 40, 1, 0}, Case{30, 200, 2, 30}, Case{99, 1, 1, 0},
                          Case{10, 0, 0, 10}, Case{10, -500, 0, 10}, Case{0, 1 << 30, 1000, 0}})
    {
        run.SetTwitchCheerPoolBits(c.PoolBefore);
        const size_t before = queued();
        cheer(c.Bits);
        EXPECT_EQ(queued() - before, c.Bots) << c.Bits;
        EXPECT_EQ(run.GetTwitchCheerPoolBits(), c.PoolAfter) << c.Bits;
    }
    cheer(35);
    EXPECT_TRUE(panel.ContentsContainer->IsActive());
    EXPECT_EQ(panel.ProgressLabel->Text, "35 / 100");
}

TEST_F(CheersTest, SurplusBotsComeWithTheNextLevels)
{
    startRun();
    Cheers.MaxCheerBotsPerRound = 2;
    const size_t before = queued();
    cheer(500);
    EXPECT_EQ(queued() - before, 2u);
    DispatchEvent(GlobalEvents::LevelSpawned);
    EXPECT_EQ(queued() - before, 4u);
    cheer(200); // those that had to wait leave room for new ones
    EXPECT_EQ(queued() - before, 6u);
    DispatchEvent(GlobalEvents::LevelSpawned);
    EXPECT_EQ(queued() - before, 7u);
}

TEST_F(CheersTest, AFallenBotLeavesAnAwardThatThePlayerCanUse)
{
    startRun();
    using enum TwitchCheerAwardType;
    Cheers.ZeroCloneWeightIfMoreThan = CloneManager::Instance()->GetNumClones();
    EXPECT_TRUE(Cheers.ShouldWeightBeZero(Clone) && !Cheers.ShouldWeightBeZero(Armor));
    EXPECT_FALSE(Cheers.ShouldWeightBeReduced(Ally));

    const UpgradeManager& upgrades = *UpgradeManager::Instance();
    const int points = upgrades.GetAvailableSkillPoints();
    std::erase_if(Cheers.AwardData, [](const TwitchCheerAward& award) { return award.AwardType != SkillPoint; });
    const auto shown = [&] { return Game.World.First<TwitchCheerAwardPresentation>(); };
    Cheers.CreateCheerAwardPresentation({0, 1, 0}, nullptr);
    EXPECT_TRUE(Cheers.ShouldWeightBeReduced(SkillPoint)) << "never the same twice in a row, if it can be helped";
    Game.RunFor(1);
    EXPECT_EQ(upgrades.GetAvailableSkillPoints(), points);
    Game.RunFor(4);
    EXPECT_EQ(upgrades.GetAvailableSkillPoints(), points + upgrades.SkillPointsPerLevel);
    EXPECT_FALSE(shown());

    Cheers.CreateCheerAwardPresentation({0, 1, 0}, nullptr);
    shown()->TimeToLive = 0.5f; // removed before it has stopped moving
    Game.RunFor(4);
    EXPECT_EQ(upgrades.GetAvailableSkillPoints(), points + upgrades.SkillPointsPerLevel);
}

TEST_F(CheersTest, AViewersBotIsFlownInFightsForThePlayerAndLeavesItsAwardEvenIfItFallsOutOfTheArena)
{
    startRun();
    Game.RideUp();
    cheer(100, "Ada");
    Character& bot = waitForBotOf("Ada");
    EXPECT_TRUE(bot.IsPlayerTeam);
    const auto award = [&] { return Game.World.First<TwitchCheerAwardPresentation>(); };
    EXPECT_FALSE(award());
    Game.Frames(5);
    bot.Self().SetPosition({900, -60, 900});
    Game.WaitFor("its award", [&] { return award() != nullptr; });
    EXPECT_LT(Distance(award()->Position(), Game.Player().Position()), 40) << "the player cannot see it";
}

TEST_F(CheersTest, ABotThatHasNotLeftItsAwardComesAgainWithTheInterruptedFight)
{
    startRun();
    Game.RideUp();
    cheer(100, "Ada");
    waitForBotOf("Ada");
    Game.LeaveForTitleScreen();
    startRun();
    EXPECT_EQ(queued(), 1u);

    for (const bool isStillRising : {true, false})
    {
        Game.RideUp();
        Character& bot = waitForBotOf("Ada");
        Game.Frames(5);
        bot.Kill(nullptr, DamageSourceType::Sword, 1);
        Game.RunFor(isStillRising ? 1 : 4);
        Game.LeaveForTitleScreen();
        startRun();
        EXPECT_EQ(queued(), isStillRising ? 1u : 0u);
    }
}

TEST_F(CheersTest, BotsThatAreAliveAtTheVictoryLeaveTheirAwardsThen)
{
    startRun();
    Game.RideUp();
    cheer(200, "Ada");
    Character& bot = waitForBotOf("Ada");
    Game.Win();
    const auto awards = [&] { return Game.World.All<TwitchCheerAwardPresentation>().size(); };
    const size_t left = awards();
    EXPECT_GT(left, 0u);
    EXPECT_TRUE(Cheers.ShouldWeightBeZero(TwitchCheerAwardType::Ally)) << "it would vanish with the level";
    bot.Kill(nullptr, DamageSourceType::Sword, 1);
    EXPECT_EQ(awards(), left) << "only one each";
}

TEST_F(CheersTest, AfterADefeatBotsComeAgainIfThePlayerHasNotGotTheirAward)
{
    startRun();
    Game.RideUp();
    cheer(100, "Ada"), cheer(100, "Ben");
    Character& alive = waitForBotOf("Ada");
    Character& fallen = waitForBotOf("Ben");
    Game.Frames(5);
    fallen.Kill(nullptr, DamageSourceType::Sword, 1); // its award is still rising when the player dies
    Game.KillPlayer();
    alive.Kill(nullptr, DamageSourceType::Sword, 1); // by a hazard, after the defeat
    Game.RunFor(4);
    EXPECT_EQ(queued(), 0u);
    DispatchEvent(GlobalEvents::LevelSpawned);
    EXPECT_EQ(queued(), 2u);
}

TEST_F(CheersTest, InterruptedBotsComeAgainBeforeAllOthers)
{
    startRun();
    cheer(100, "Ada"), cheer(100, "Ben");
    for (const bool isDefeat : {false, true})
    {
        Game.RideUp();
        waitForBotOf("Ada");
        Character& fallen = waitForBotOf("Ben");
        Game.Frames(5);
        fallen.Kill(nullptr, DamageSourceType::Sword, 1); // its award is still rising when the fight ends
        if (isDefeat)
            Game.KillPlayer();
        Game.Frames(5);
        cheer(1000, "Cid");
        if (isDefeat)
            DispatchEvent(GlobalEvents::LevelSpawned);
        else
            Game.LeaveForTitleScreen(), startRun();
        const std::vector<TwitchSpawnRequest>& queue = TwitchEnemySpawnManager::Instance()->GetSpawnQueue();
        ASSERT_GT(queue.size(), 2u);
        EXPECT_EQ((std::set{queue[0]->UserName, queue[1]->UserName}), (std::set<std::string>{"Ada", "Ben"}))
            << isDefeat;
    }
}

TEST_F(CheersTest, AnAllyThatWouldComeAfterTheVictoryIsReplacedByAnotherAward)
{
    startRun();
    awardOnly(TwitchCheerAwardType::Ally);
    Game.RideUp();
    const auto isLast = []
    {
        const TwitchEnemySpawnManager& spawner = *TwitchEnemySpawnManager::Instance();
        return spawner.GetNumEnemiesSpawned() == spawner.GetNumEnemiesToSpawn();
    };
    Game.EachFrame = [&]
    {
        for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
            if (!isLast())
                enemy->Kill(&Game.Player(), DamageSourceType::Sword, 1);
    };
    Game.WaitFor(
        "the last enemy", [&] { return isLast() && CharacterTracker::Instance()->HasLivingEnemies(); }, 60);
    Game.EachFrame = {};
    Cheers.CreateCheerAwardPresentation({0, 1, 0}, nullptr);
    Game.Win();
    const int points = UpgradeManager::Instance()->GetAvailableSkillPoints();
    Game.RunFor(4);
    EXPECT_GT(UpgradeManager::Instance()->GetAvailableSkillPoints(), points);
}

TEST_F(CheersTest, ArmourForAPlayerWhoWaitsForACloneIsReplacedByAnotherAward)
{
    startRun();
    awardOnly(TwitchCheerAwardType::Armor);
    Game.RideUp();
    CloneManager::Instance()->CreateClone(false);
    Cheers.CreateCheerAwardPresentation({0, 1, 0}, nullptr);
    Game.RunFor(2);
    const int points = UpgradeManager::Instance()->GetAvailableSkillPoints();
    Game.KillPlayer();
    Game.WaitFor("another award", [&] { return UpgradeManager::Instance()->GetAvailableSkillPoints() > points; });
}

TEST_F(CheersTest, SomebodyInTheStandsRisesAndSitsDownAgain)
{
    startRun();
    const AudienceRoot& root = *AudienceRoot::Instance();
    const auto places = []
    {
        std::vector<Vector3> all;
        for (const AudienceBotMatrixList& list : AudienceManager::Instance()->MatrixLists())
            for (const Matrix& robot : list.GetCurrentMatricies())
                all.push_back(robot.Origin);
        return all;
    };
    const std::vector<Vector3> seated = places();
    const auto risen = [&]
    {
        const std::vector<Vector3> now = places();
        int count = 0;
        for (size_t i = 0; i < now.size(); ++i)
            count += now[i].Y > seated[i].Y + 1.5f;
        return count;
    };
    cheer(5000, "<color=red>Ada</color>");
    Game.RunFor(0.8);
    EXPECT_EQ(risen(), 1);
    const AudienceCheerAnimator& sign =
        *root.AudienceCheerAnimatorPool.GetAllActiveObjects().at(0)->Find<AudienceCheerAnimator>();
    EXPECT_EQ(sign.UsernameLabel->Text + " " + sign.CheerAmountLabel->Text, "<color=red>Ada</color> 5000");
    EXPECT_FALSE(sign.UsernameLabel->Markup);
    EXPECT_TRUE(sign.Particles5000->IsActive() && !sign.Particles1000->IsActive());
    for (int i = 0; i < 50; ++i)
        cheer(1);
    Game.RunFor(0.8);
    EXPECT_EQ(risen(), root.MostCheersAtOnce);
    Game.RunFor(root.CheerDuration + 1);
    EXPECT_EQ(risen(), 0);
    EXPECT_EQ(root.AudienceCheerAnimatorPool.GetNumActiveObjects(), 0);
    EXPECT_EQ(root.AudienceAnimatedSectionPool.GetNumActiveObjects(), 0);
    for (const AudienceRow* row : Game.World.All<AudienceRow>())
        for (const AudienceSectionStatic* section : row->Sections)
            EXPECT_TRUE(section->Self().IsActive() && !section->IsCurrentlyAnimated());
}

TEST_F(CheersTest, EmotesAppearAtAViewersRobotsOrElseInTheStands)
{
    startRun();
    Ears& ears = Game.World.Create("Ears").Add<Ears>();
    const PooledTemplate& above = TwitchAudienceEmoteManager::Instance()->AudienceEmoteSpritePool;
    const std::vector<ChatEmote> smile{{.Id = "25", .Name = "Smile"}};
    const auto sounds = [&] { return ears.Heard("TwitchEmoteActivationSound"); };
    say("Smile", "Ada", smile), say("Smile", "Ben", smile), say("!spawn sword Smile", "Cid", smile), say("hello");
    Game.Frames(2);
    EXPECT_EQ(above.GetNumActiveObjects(), 2);
    EXPECT_EQ(sounds(), 1) << "the second one follows too soon";

    Object& tag = *TwitchEnemySpawnManager::Instance()->TwitchEnemyNameTagPool.InstantiateNewObject();
    tag.SetParent(&GameUIRoot::Instance()->Self(), Keep::LocalPose);
    tag.Find<EnemyNameTag>()->Initialize(Game.Player(), "Ada");
    say("Smile", "ADA", smile);
    Game.Frames(2);
    EXPECT_TRUE(tag.Find<EnemyNameTag>()->EmoteSprite->Self().IsActiveSelf());
    EXPECT_EQ(above.GetNumActiveObjects(), 2);
    EXPECT_EQ(sounds(), 2) << "a robot's always sound";
    for (int i = 0; i < 500; ++i)
        say("Smile", "Viewer" + std::to_string(i), smile);
    EXPECT_EQ(above.GetNumActiveObjects(), TwitchAudienceEmoteManager::Instance()->MostAudienceEmotes);
    Game.RunFor(TwitchAudienceEmoteManager::Instance()->EmoteTimeToLive + 0.1);
    EXPECT_EQ(above.GetNumActiveObjects(), 0);
    EXPECT_FALSE(tag.Find<EnemyNameTag>()->EmoteSprite->Self().IsActiveSelf());
}

TEST_F(CheersTest, ViewersVoteOnThoseWhoWillBeFlownIn)
{
    UseLevelList({"A|Bronze|endless/Crucible||||LevelEditor"});
    SettingsManager::Instance()->SetTwitchSpawnsStartNumber(20); // more kinds than fit into one row
    GameFlowManager::Instance()->StartTwitchModeGame();
    const TwitchEnemyVoteUI& vote = *GameUIRoot::Instance()->TwitchEnemyVoteUI;
    Game.WaitFor(
        "the vote", [&] { return vote.IsOpen(); }, 40);
    int planned = 0;
    for (const TwitchEnemyVoteDisplay* kind : vote.Self().AllBelow<TwitchEnemyVoteDisplay>())
        planned += ToInt(kind->PickedStatsLabel->Text.substr(2)).value_or(0);
    EXPECT_EQ(planned, 20);
    EXPECT_TRUE(vote.GetDisplayWithVoteLetter("F"));
}

TEST_F(CheersTest, ViewersVoteOnTheEnemiesOfALevel)
{
    UseLevelList({"A|Bronze|Posts|Swordsman1|2", "|||Hammer1|1"});
    GameFlowManager::Instance()->StartTwitchModeGame();
    TwitchEnemyVoteUI& vote = *GameUIRoot::Instance()->TwitchEnemyVoteUI;
    Game.WaitForControl();
    FirstPersonMover& player = *CharacterTracker::Instance()->GetPlayerRobot();
    player.ReparentCamera(Game.World.Create("Upgrade robot's view"), 0, true);
    Game.RunFor(3);
    EXPECT_FALSE(vote.IsOpen());
    player.MovePlayerCameraBack(0);
    Game.WaitFor("the vote", [&] { return vote.IsOpen(); });
    const auto picked = [&](const char* letter)
    { return vote.GetDisplayWithVoteLetter(letter)->PickedStatsLabel->Text; };
    EXPECT_FALSE(vote.GetDisplayWithVoteLetter("C"));
    say("A", "Ada"), say("A", "Ada"), say("A", "<size=99>Ben"), say("a", "Cid"), say("A ", "Cid");
    EXPECT_EQ(picked("A") + " " + picked("B"), "2/2 0/1");
    say("B", "Ada");
    EXPECT_EQ(picked("A") + " " + picked("B"), "1/2 1/1");

    // The latest name is at the top, and there is room for only a few.
    for (int i = 0; i < 200; ++i)
        say("B", "Viewer" + std::to_string(i));
    Game.RunFor(1);
    const TwitchEnemyVoteDisplay& option = *vote.GetDisplayWithVoteLetter("B");
    std::vector<float> heights;
    for (const Label* name : option.Self().AllBelow<Label>())
        if (!name->Markup)
            heights.push_back(name->Find<Rectangle>()->AnchoredPosition().Y);
    ASSERT_EQ(heights.size(), static_cast<size_t>(option.MostNamesShown));
    EXPECT_FLOAT_EQ(heights.back(), option.UsernameTargetPosition->AnchoredPosition().Y);
    EXPECT_FLOAT_EQ(heights[0] - heights[1], option.UsernameSpacing.Y);

    vote.OnContinueButtonClicked();
    EXPECT_FALSE(vote.IsOpen());
    say("A");
    Game.RunFor(3);
    EXPECT_FALSE(vote.IsOpen()) << "once a level";
}

} // namespace tarnwick
