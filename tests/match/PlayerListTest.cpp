/*
 * Tests the panels of a last bot standing match: ping grid, player list, kill feed and name tags.
 * The fixture runs one game as the server of an in-memory network, and no clients are attached.
 * Tests create player records and robots directly, joined by a shared PlayFabID, then run some
 * frames so that the panels can catch up before their texts and places are read. The player list
 * and the kill feed depend on each other, since kills appear on the victim's row while the list is
 * open and in the corner otherwise.
 */
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "core/util/PooledTemplate.h"
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameFlowManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpectateManager.h"
#include "modes/BattleRoyaleManager.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/EntityTemplateTable.h"
#include "presentation/photo/FlyingCameraController.h"
#include "presentation/speech/SubtitleTextField.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"
#include "tests/support/game/Gameplay.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "ui/GameUIRoot.h"
#include "ui/match/BattleRoyaleResultScreen.h"
#include "ui/match/BattleRoyaleUI.h"
#include "ui/match/EnemyNameTag.h"
#include "ui/match/KillFeedItem.h"
#include "ui/match/KillFeedUI.h"
#include "ui/match/MultiplayerPlayerInfoLabel.h"
#include "ui/match/MultiplayerPlayerList.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/TouchButton.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The panels of a last bot standing match, on the server.
struct MatchPanelsTest : testing::Test
{
    // The order of these members matters. They are built from top to bottom, and List is looked up
    // through the UI singleton, which belongs to the game built just before it.
    std::shared_ptr<LocalNetwork> Network = LocalNetwork::Make();
    Gameplay Game;
    MultiplayerPlayerList& List = *GameUIRoot::Instance()->MultiplayerPlayerList;

    MatchPanelsTest()
    {
        GameFlowManager::Instance()->StartConnectingToMultiplayerGame(GameMode::BattleRoyale);
        TheSession().StartServer(Network->Server(), "here");
        Game.Frames(2);
    }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    // Creates the networked record of a player without a robot. Until robot() is called with the
    // same ID, the list counts that player as out.
    PlayerInfoState& player(const std::string& id, const std::string& name, int kills)
    {
        PlayerInfoState& record =
            *TheSession().Instantiate(EntityTemplateTable::PlayerInfoState).Find<MultiplayerPlayerInfoState>()->State();
        record.PlayFabID = id, record.DisplayName = name, record.Kills = kills;
        return record;
    }
    FirstPersonMover& robot(const std::string& id)
    {
        FirstPersonMover& robot = *TheSession().Instantiate(EntityTemplateTable::Mech_Player).Find<FirstPersonMover>();
        robot.GetState()->PlayFabID = id;
        return robot;
    }
    // Joins the names in row order with a space after each one, which is why the expected texts
    // end in a space.
    std::string names()
    {
        std::string all;
        for (const MultiplayerPlayerInfoLabel* label : List.GetLabels())
            all += label->PlayerNameLabel->Text + " ";
        return all;
    }
};
} // namespace

TEST_F(MatchPanelsTest, TheGridShowsTheNameAndPingOfEverybodyWhoIsThere)
{
    Object& panel = Game.World.Instantiate(*Game.Resources.Template("panels/match/PlayerInfoPanel"),
                                           GameUIRoot::Instance()->Self());
    const auto texts = [&]
    {
        std::string all;
        for (const Label* label : panel.AllBelow<Label>())
            all += label->Text + " ";
        return all;
    };
    Game.Frames(2);
    player("a", "Ada", 0).Ping = 48;
    PlayerInfoState& ben = player("b", "Ben", 0);
    ben.Ping = 7;
    Game.Frames(3);
    EXPECT_EQ(texts(), "Ada 48 Ben 7 ");
    ben.Ping = 120;
    Game.Frames(3);
    EXPECT_EQ(texts(), "Ada 48 Ben 120 ");
}

TEST_F(MatchPanelsTest, TheListLeadsFromPlayerToPlayer)
{
    BattleRoyaleManager& match =
        *TheSession().Instantiate(EntityTemplateTable::BattleRoyaleManager).Find<BattleRoyaleManager>();
    match.State()->MatchProgress = BattleRoyaleMatchProgress::FightingStarted;
    player("c", "Cid", 10);
    PlayerInfoState& ben = player("b", "ben", 3);
    player("a", "Ada", 3);
    // Cid gets no robot. His 10 kills would otherwise put him first, so his last place shows that
    // being alive counts before kills.
    robot("a"), robot("b");
    Game.Frames(3);
    List.Show();
    // Ada and ben have 3 kills each, and she stands first although his record was created before
    // hers.
    EXPECT_EQ(names(), "Ada ben Cid ") << "who is out comes last, whatever he has won";
    // Places count from zero. The four calls give "a", "b", "b" and nothing, because place 2 is
    // Cid's and he is out.
    EXPECT_EQ(List.GetTopAlivePlayer() + List.GetBottomAlivePlayer() + List.GetPlayerAt(1) + List.GetPlayerAt(2),
              "abb");
    // The living form a ring: after "b", the last, comes "a", and before "a" comes "b". With two
    // alive, the next after "a" is "b" as well.
    EXPECT_EQ(List.GetNextAlivePlayer("b") + List.GetPreviousAlivePlayer("a") + List.GetNextAlivePlayer("a"), "abb");
    EXPECT_EQ(List.GetNextAlivePlayer("nobody") + List.GetPreviousAlivePlayer("nobody"), "");

    // This is ben's row object, not the second place. It is kept to show that the row moves with
    // its player when the order changes.
    Rectangle& row = *List.GetLabels()[1]->Find<Rectangle>();
    const float second = row.AnchoredPosition().Y;
    ben.Kills = 4;
    Game.Frames(3);
    EXPECT_EQ(names(), "ben Ada Cid ");
    // After three frames the row is still short of the first place, which lies one Spacing above
    // the second. A second later it has arrived exactly.
    EXPECT_LT(row.AnchoredPosition().Y, second + List.Spacing) << "it slides";
    Game.RunFor(1);
    EXPECT_FLOAT_EQ(row.AnchoredPosition().Y, second + List.Spacing);

    ben.DisconnectedBeforeMatchStarted = true;
    // The list is closed and opened again before it is read. Ben is then left out although his
    // robot lives and he leads with 4 kills.
    List.Hide(), List.Show();
    EXPECT_EQ(names(), "Ada Cid ");
    List.Hide();
}

TEST_F(MatchPanelsTest, NothingLiesOnTheButtonsForThumbs)
{
    // Fifteen players with names of twenty wide letters make the list about as tall and its names
    // as wide as the layout has to bear.
    for (char id = 'a'; id < 'a' + 15; ++id)
        player({id}, std::string(20, 'W'), 0);
    Game.Get<Input>().HasTouchScreen = true;
    MobileCtrLib& thumbs = *MobileCtrLib::Instance();
    thumbs.CtrUI->SetEnabled(true);
    thumbs.EBtn->SetActive(true);
    const BattleRoyaleUI& match = *GameUIRoot::Instance()->BattleRoyaleUI;
    match.Self().SetActive(true);
    match.CountdownAnimator->Self().SetActive(true);
    Game.Frames(3);
    List.Show();
    Game.Frames(2);

    std::vector<const Object*> controls{&match.CountdownAnimator->Self(), thumbs.Self().FindNamed("Hint")};
    for (const TouchButton* button : thumbs.Self().AllBelow<TouchButton>())
        controls.push_back(&button->Self());
    // Guards against a test that passes because it found nothing to compare: besides the two fixed
    // objects there must be at least five touch buttons.
    ASSERT_GT(controls.size(), 6u);
    Object& subtitles = Game.World.All<SubtitleTextField>().front()->Self();
    for (const Object* panel : {&List.Self(), &subtitles})
    {
        const Rect place = panel->Find<Rectangle>()->OnScreen();
        EXPECT_GE(place.Y, 0);
        EXPECT_LE(place.Y + place.Height, 720);
        for (const Object* control : controls)
        {
            const Rect other = control->Find<Rectangle>()->OnScreen();
            // Two rectangles are apart if one ends before the other begins on either axis. One
            // such side is enough, and edges that just touch are allowed.
            EXPECT_TRUE(place.X >= other.X + other.Width || place.X + place.Width <= other.X ||
                        place.Y >= other.Y + other.Height || place.Y + place.Height <= other.Y)
                << panel->Name << " lies on " << control->Name;
        }
    }
    const Label& name = *List.GetLabels().front()->PlayerNameLabel;
    EXPECT_LE(name.TextArea().Width, name.Find<Rectangle>()->Width());
    match.CountdownAnimator->Self().SetActive(false);
    match.ResultScreen->Self().SetActive(true);
    // The result screen takes the place of the countdown and moves in, so places are measured
    // after it has come to rest. The list must then begin to the right of the result window.
    Game.RunFor(2); // until it stops moving
    const Rect list = List.Find<Rectangle>()->OnScreen();
    EXPECT_LE(list.Y + list.Height, subtitles.Find<Rectangle>()->OnScreen().Y);
    const Rect result = match.ResultScreen->Window->OnScreen();
    EXPECT_GE(List.Find<Rectangle>()->OnScreen().X, result.X + result.Width);
    List.Hide();
}

TEST_F(MatchPanelsTest, KillsAreToldInTheCornerOrBesideTheVictim)
{
    player("a", "Ada", 0), player("b", "Öztürk", 0);
    Game.Frames(3);
    KillFeedUI& feed = *GameUIRoot::Instance()->KillFeedUI;
    // Hands the event straight to the dispatcher, as if it had arrived over the network, and
    // returns the newest line of the feed. That line comes from a pool, so a reference to it is
    // good for as long as the line stays in use.
    const auto kill = [&](DamageSourceType weapon, bool wasKicked) -> KillFeedItem&
    {
        const auto event = MultiplayerKillEvent::Create(GlobalTargets::AllClients);
        // The event's victim name has lost its special letters, yet the feed is expected to show
        // "Öztürk". It must therefore find the name in the player record through the PlayFabID. No
        // ID is set for the killer.
        event->KillerName = "Ada", event->VictimName = "?zt?rk", event->VictimPlayFabID = "b";
        event->DamageType = weapon, event->WasKicked = wasKicked;
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::MultiplayerKillEventReceived, event.Get());
        return *feed.KillFeedItemPool.GetAllActiveObjects().back()->Find<KillFeedItem>();
    };
    const auto offset = [](const KillFeedItem& line) { return line.Find<Rectangle>()->AnchoredPosition(); };

    const Rect hint = GameUIRoot::Instance()->Self().FindNamed("ControlsHint")->Find<Rectangle>()->OnScreen();
    feed.Show();
    for (int place : {0, 1, 2})
    {
        const KillFeedItem& line = kill(DamageSourceType::FireTrap, place == 1);
        // Earlier lines are still on the screen, so the three kills stand at 0, 1 and 2 times
        // SpacingY.
        EXPECT_EQ(offset(line), Vector2(0, feed.SpacingY * static_cast<float>(place)));
        EXPECT_EQ(line.KillerLabel->Text + " " + line.WeaponLabel->Text + " " + line.VictimLabel->Text,
                  place == 1 ? "Ada kick >> FireTrap Öztürk" : "Ada FireTrap Öztürk");
        Game.RunFor(1);
        const Rect killer = line.KillerLabel->Find<Rectangle>()->OnScreen(),
                   victim = line.VictimLabel->Find<Rectangle>()->OnScreen();
        EXPECT_LT(killer.X + killer.Width + line.WeaponLabel->PreferredWidth(), victim.X + victim.Width);
        EXPECT_GE(victim.Y, hint.Y + hint.Height);
    }
    // The newest line has already been up for a second, so after one full display time even that
    // line must be gone. The next kill then starts at the corner again.
    Game.RunFor(feed.KillFeedItemPool.Template->Find<KillFeedItem>()->TimeToStayOnScreen);
    EXPECT_EQ(feed.KillFeedItemPool.GetNumActiveObjects(), 0);
    EXPECT_EQ(offset(kill(DamageSourceType::Sword, false)), Vector2());

    List.Show();
    // Opening the list clears the line that the Sword kill has just left in the corner.
    EXPECT_EQ(feed.KillFeedItemPool.GetNumActiveObjects(), 0);
    const KillFeedItem& line = kill(DamageSourceType::Sword, false);
    const MultiplayerPlayerInfoLabel& ben = *List.GetLabels()[1];
    // While the list is open, the line hangs below the victim's row in the object tree. The row
    // already tells who died, so the victim's own label is switched off.
    EXPECT_TRUE(line.Self().IsBelow(ben.Self()) && line.KillerLabel->Self().IsActive());
    EXPECT_FALSE(line.VictimLabel->Self().IsActive());
    EXPECT_EQ(offset(line).X, ben.GetKillFeedXOffset());
    const BattleRoyaleUI& match = *GameUIRoot::Instance()->BattleRoyaleUI;
    match.Self().SetActive(true);
    match.CountdownAnimator->Self().SetActive(true);
    Game.RunFor(1);
    const Rect countdown = match.CountdownAnimator->Find<Rectangle>()->OnScreen();
    EXPECT_GE(line.Find<Rectangle>()->OnScreen().Y, countdown.Y + countdown.Height);
    match.CountdownAnimator->Self().SetActive(false);
    List.Hide();
    // Closing the list takes the line off the row and leaves the feed open for later kills.
    EXPECT_TRUE(feed.IsOpen());
    EXPECT_EQ(feed.KillFeedItemPool.GetNumActiveObjects(), 0);
}

TEST_F(MatchPanelsTest, NameTagsTellWhoIsWho)
{
    // No player record has been created yet, so the tags over this robot fall back to the name
    // given to Initialize.
    FirstPersonMover& unknown = robot("");
    Game.Frames(2);
    PooledTemplate& pool = TwitchEnemySpawnManager::Instance()->TwitchEnemyNameTagPool;
    const auto hang = [&](FirstPersonMover& over, const EnemyNameTagConfig& config) -> EnemyNameTag&
    {
        Object& tag = *pool.InstantiateNewObject();
        tag.SetParent(&GameUIRoot::Instance()->Self(), Keep::LocalPose);
        tag.Find<EnemyNameTag>()->Initialize(over, "Viewer", config);
        return *tag.Find<EnemyNameTag>();
    };
    struct Case
    {
        EnemyNameTagConfig Config;
        const char* Badge;
        bool IsAlly;
    };
    // The cases lie on the edges of the badge steps: 99 bits still earn Bits1, 100 earn Bits100,
    // and 10000 the highest badge. A cheer bot counts as no ally, yet its name is white and not in
    // the enemy colour.
    for (const Case& c :
         {Case{{}, "", true}, Case{{.ForceEnemyColor = true}, "", false}, Case{{.BitsSpent = 99}, "Bits1", true},
          Case{{.BitsSpent = 100, .IsCheerBot = true}, "Bits100", false},
          Case{{.BitsSpent = 10000}, "Bits10000", true}})
    {
        EnemyNameTag& tag = hang(unknown, c.Config);
        EXPECT_EQ(tag.NameText->Text, "Viewer");
        EXPECT_EQ(tag.NameText->Tint, c.IsAlly              ? tag.AllyColor
                                      : c.Config.IsCheerBot ? Colour::White()
                                                            : tag.EnemyColor);
        EXPECT_EQ(tag.AllyText->Self().IsActiveSelf(), c.IsAlly);
        std::string badges;
        // Collects the names of all badges that are switched on, so two badges at once would fail
        // the comparison as surely as a wrong one.
        for (const Image* badge : {tag.Bits1Image.Get(), tag.Bits100Image.Get(), tag.Bits1000Image.Get(),
                                   tag.Bits5000Image.Get(), tag.Bits10000Image.Get()})
            badges += badge->Self().IsActiveSelf() ? badge->Name() : "";
        EXPECT_EQ(badges, c.Badge);
        tag.Self().Destroy();
        Game.Frames();
    }

    // A reused name tag shows the player of its new robot. It is hidden while a spectator looks through that robot's
    // eyes.
    player("a", "Ada", 0);
    FirstPersonMover& ada = robot("a");
    EnemyNameTag& tag = hang(unknown, {});
    Game.Frames(2);
    // The loss of its robot must send the tag back to the pool. The next request then gets the
    // very same object, which has to replace "Viewer" with "Ada".
    unknown.Self().DestroyNow();
    Game.Frames(2);
    EXPECT_FALSE(tag.Self().IsActive());
    EXPECT_EQ(&hang(ada, {}), &tag);
    EXPECT_EQ(tag.NameText->Text, "Ada");
    MultiplayerSpectateManager& watch = *MultiplayerSpectateManager::Instance();
    watch.EnterSpectatorMode();
    watch.SpectatePlayerIfNotNull("a");
    Game.Frames(2);
    // The visible part is a child of the tag. Spectating and the HUD setting switch this child,
    // while the tag itself stays in use.
    const Object& shown = *tag.Self().ChildNamed("Tag");
    EXPECT_FALSE(shown.IsActive());
    watch.ExitSpectatorMode();
    // Puts the robot 20 units straight ahead of the camera, so that being out of view cannot be
    // what hides the tag.
    ada.Self().SetPosition(watch.GetCameraController().Position() + watch.GetCameraController().Forward() * 20);
    Game.Frames(2);
    EXPECT_TRUE(shown.IsActive());

    // The player can hide the HUD during the match, and show it again.
    BattleRoyaleUI& match = *GameUIRoot::Instance()->BattleRoyaleUI;
    List.Hide();
    match.Show();
    const KillFeedUI& feed = *GameUIRoot::Instance()->KillFeedUI;
    // Hides first and shows afterwards, which also leaves the setting switched off at the end. The
    // kill sent while the HUD is hidden must not turn up later, so the second pass expects one
    // line and not two.
    for (const bool isHidden : {true, false})
    {
        SettingsManager::Instance()->SetHideGameUI(isHidden);
        Game.Frames(2);
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::MultiplayerKillEventReceived,
                                                 MultiplayerKillEvent::Create(GlobalTargets::AllClients).Get());
        EXPECT_EQ(shown.IsActive(), !isHidden);
        EXPECT_EQ(match.HumansLeftUIRoot->IsActive(), !isHidden);
        EXPECT_EQ(feed.KillFeedItemPool.GetNumActiveObjects(), isHidden ? 0 : 1);
    }
    match.Hide();

    // Sets the flag by hand, so that finding it cleared afterwards proves that the cutscene did
    // it.
    ada.SetHasNameTag(true);
    CutSceneManager::Instance()->SetIsInCutscene(true);
    Game.Frames(2);
    EXPECT_FALSE(tag.Self().IsActive() || ada.HasNameTag()) << "she can get another one after it";
}

} // namespace tarnwick
