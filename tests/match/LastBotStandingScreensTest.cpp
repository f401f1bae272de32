#include "ai/CharacterTracker.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/session/Session.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "level/hazards/JumpPad.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/BattleRoyaleCustomGameManager.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "modes/lastbot/UpgradeDropRobotStation.h"
#include "net/schema/MatchEvents.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/match/MatchOnScreen.h"
#include "ui/GameUIRoot.h"
#include "ui/match/BattleRoyaleResultScreen.h"
#include "ui/match/BattleRoyaleUI.h"
#include "ui/match/MultiplayerPlayerList.h"
#include "ui/menus/EscMenu.h"
#include "ui/mobile/UsefulTouchControls.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/upgrades/UpgradeUI.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

using enum BattleRoyaleMatchProgress;

namespace
{
struct LastBotStandingScreensTest : MatchOnScreen
{
    LastBotStandingScreensTest()
        : MatchOnScreen(GameMode::BattleRoyale, "BattleRoyaleInvite", GameRequestType::BattleRoyaleInviteCodeCreate)
    {
    }
    void SetUp() override
    {
        MatchOnScreen::SetUp();
        BattleRoyaleCustomGameManager::Instance()->StartPrivateGame({}, true);
    }
    static bool isAt(BattleRoyaleMatchProgress progress)
    {
        return BattleRoyaleManager::Instance() && BattleRoyaleManager::Instance()->IsProgress(progress);
    }
};

struct LastBotStandingGuestTest : MatchOnScreen
{
    LastBotStandingGuestTest()
        : MatchOnScreen(GameMode::BattleRoyale, "BattleRoyaleInvite", GameRequestType::BattleRoyaleInviteCodeJoin)
    {
    }
    void letOthersJoinFirst() override
    {
        ASSERT_TRUE(Peers.Join("Ada", GameRequestType::BattleRoyaleInviteCodeCreate));
    }
};
} // namespace

TEST_F(LastBotStandingGuestTest, AGuestReadsWhoChoosesTheLevelsAndDoesNotLeaveByMistake)
{
    App::Entered here(Game); // Ada's game has made itself the current App
    const GameUIRoot& panels = *GameUIRoot::Instance();
    const Label& notice = *panels.MultiplayerConnectingScreen->ConnectingLabel;
    EXPECT_TRUE(until([&] { return notice.Text == "Ada is choosing the rules…"; }, 3)) << notice.Text;
    Game.SetPad(PadElement::Start, 1);
    ticks(2);
    Game.SetPad(PadElement::Start, 0);
    ticks(60);
    EXPECT_TRUE(TheSession().IsConnected());
}

TEST_F(LastBotStandingScreensTest, WhoseGameStandsWhileHisRobotIsBuiltSeesItAllTheSame)
{
    const auto isSeen = []
    {
        const FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot();
        return robot && robot->GetEquippedWeaponType() != WeaponType::None &&
               std::ranges::any_of(robot->GetAllBodyParts(),
                                   [](const MechBodyPart* part) { return part->Self().IsActive(); });
    };
    ASSERT_TRUE(until([&] { return CharacterTracker::Instance()->GetPlayerRobot() != nullptr; }, 30));
    ticks(60);
    EXPECT_FALSE(isSeen()) << "it waits in its station";
    Peers.AtServer([&] { MultiplayerMatchManager::Instance()->SetHasSelectedUpgradesAndCloseSpawnPoint("Quillon"); });
    Peers.Ticks(60 * 6); // without that player's game
    ticks(30);
    ASSERT_TRUE(serversRobot("Quillon")->HasConstructionFinished());
    EXPECT_TRUE(isSeen());
}

TEST_F(LastBotStandingScreensTest, WhoFallsWhileHeIsFetchedSeesOnlyThroughHisNewRobot)
{
    const auto player = [] { return CharacterTracker::Instance()->GetPlayerRobot(); };
    ASSERT_TRUE(until([&] { return player() != nullptr; }, 30));
    Peers.AtServer([&] { MultiplayerMatchManager::Instance()->SetHasSelectedUpgradesAndCloseSpawnPoint("Quillon"); });
    ASSERT_TRUE(until([&] { return player()->HasConstructionFinished(); }));
    Peers.AtServer([] { BattleRoyaleManager::Instance()->SetCountdownToDebugStartLevel(); });
    ASSERT_TRUE(until([] { return isAt(GarbageBotsGrabbingPlayers); }));
    const Ref<Character> fallen = player();
    kill("Quillon", "Quillon");
    ASSERT_TRUE(until([&] { return player() && player() != fallen; }));
    ticks(60 * 3);
    EXPECT_EQ(Camera::Main(), player()->GetPlayerCamera());
}

TEST_F(LastBotStandingScreensTest, TheSignOfThePracticeAreaFollowsTheSettings)
{
    const Label& sign = *GameUIRoot::Instance()->BattleRoyaleUI->WaitingRoomLabel;
    ASSERT_TRUE(until([&] { return sign.IsActiveAndEnabled(); }));
    for (const auto& [language, words] :
         {std::pair("en", "This is the practice area!"), {"de", "Das ist der Übungsplatz!"}})
    {
        LocalizationManager::Instance()->SetCurrentLanguage(language);
        EXPECT_EQ(sign.Text, words);
    }
    for (const bool isHidden : {true, false})
    {
        SettingsManager::Instance()->SetHideGameUI(isHidden);
        ticks(2);
        EXPECT_EQ(sign.IsActiveAndEnabled(), !isHidden);
    }
}

TEST_F(LastBotStandingScreensTest, WhoeverWinsTheRaptorHasButtonsForItsFireAndForGettingOff)
{
    Game.Get<Input>().HasTouchScreen = true;
    const auto player = [] { return CharacterTracker::Instance()->GetPlayerRobot(); };
    ASSERT_TRUE(until([&] { return player() != nullptr; }, 30));
    ASSERT_TRUE(until([] { return GameUIRoot::Instance()->UpgradeUI->IsOpen(); }));
    GameUIRoot::Instance()->UpgradeUI->OnExitButtonClicked();
    ticks(60 * 8);
    const UsefulTouchControls& buttons = *Game.World.First<UsefulTouchControls>();
    EXPECT_FALSE(buttons.Ability->IsActive() || buttons.Use->IsActive());
    const auto hold = [&](const Object& button, const std::function<bool()>& condition)
    {
        const Rect place = button.Find<Rectangle>()->OnScreen();
        const Vector2 middle(place.X + place.Width / 2, place.Y + place.Height / 2);
        Game.Get<Input>().SetTouch(3, TouchPhase::Began, middle);
        const bool isMet = until(condition, 3);
        Game.Get<Input>().SetTouch(3, TouchPhase::Ended, middle);
        return isMet;
    };
    Peers.AtServer(
        []
        {
            UpgradeManager::Instance()
                ->GetUpgrade(UpgradeType::RaptorMount, 1)
                ->OnUpgradeCreditedToServerInMultiplayer("Quillon");
        });
    const Object& eye = Camera::Main()->Self();
    Vector3 place = eye.Position(), way = eye.Forward();
    for (int i = 0; i < 40; ++i)
    {
        ticks(1);
        EXPECT_LT(Distance(std::exchange(place, eye.Position()), eye.Position()), 1.5f) << i;
        EXPECT_LT(AngleBetween(std::exchange(way, eye.Forward()), eye.Forward()), 20) << i;
    }
    ASSERT_TRUE(player()->IsRidingOtherCharacter());
    ticks(20), picture("Riding");
    ASSERT_TRUE(buttons.Ability->IsActive() && buttons.Use->IsActive());
    const auto view = [](const FirstPersonMover& rider)
    {
        const Object& raptor = rider.Self().Parent()->FindAbove<FirstPersonMover>()->Self();
        return raptor.PointToLocal(rider.GetPlayerCamera()->Self().Parent()->Position());
    };
    const FirstPersonMover& riderThere = *serversRobot("Quillon");
    EXPECT_LT(Distance(view(*player()), Peers.AtServer([&] { return view(riderThere); })), 0.05f)
        << "the server's arrows start beside the crosshair";
    const FirstPersonMover* raptor = player()->Self().Parent()->FindAbove<FirstPersonMover>();
    EXPECT_TRUE(hold(*buttons.Ability, [&] { return raptor->IsUsingAnyAbility(); }));
    ticks(20), picture("Fire");
    ticks(120);
    EXPECT_TRUE(hold(*buttons.Use, [&] { return !player()->IsRidingOtherCharacter(); }));
    ticks(10), picture("OnFoot");
    EXPECT_FALSE(buttons.Ability->IsActive());
}

TEST_F(LastBotStandingScreensTest, NothingMovesTheCameraOfWhoeverAimsDownAboveTheJumpPad)
{
    const auto player = [] { return CharacterTracker::Instance()->GetPlayerRobot(); };
    ASSERT_TRUE(until([&] { return player() != nullptr; }, 30));
    ASSERT_TRUE(until([] { return GameUIRoot::Instance()->UpgradeUI->IsOpen(); }));
    GameUIRoot::Instance()->UpgradeUI->OnExitButtonClicked();
    ticks(60 * 8);
    const FirstPersonMover& there = *serversRobot("Quillon");
    const auto direction = [](const FirstPersonMover& robot) { return robot.GetPlayerCamera()->Self().Forward(); };
    EXPECT_LT(AngleBetween(direction(*player()), Peers.AtServer([&] { return direction(there); })), 3)
        << "arrows hit what is in the middle of the picture, also from the station";
    for (int i = 0; i < 60; ++i)
        Game.Get<Input>().MoveMouseBy({0, 20}), ticks(1);
    const Vector3 floor = there.Position();
    Peers.AtServer([&] { serversRobot("Quillon")->Self().SetPosition({0, floor.Y + 0.5f, 0}); });
    const auto view = [](const FirstPersonMover& robot)
    { return robot.GetPlayerCamera()->Self().Position() - robot.Position(); };
    float top = 0, aside = 0;
    for (int i = 0; i < 150; ++i)
    {
        ticks(1);
        const float height = player()->Position().Y - floor.Y;
        top = std::max(top, height);
        if (height > 6)
            aside = std::max(aside, Distance(view(*player()), Peers.AtServer([&] { return view(there); })));
    }
    EXPECT_LT(aside, 0.5f) << "arrows start at the server's camera, which nothing pushes aside";
    EXPECT_GT(top, 10);
}

TEST_F(LastBotStandingScreensTest, AJumpPadThrowsPlayersWithoutAJerk)
{
    const auto player = [] { return CharacterTracker::Instance()->GetPlayerRobot(); };
    ASSERT_TRUE(until([&] { return player() != nullptr; }, 30));
    ASSERT_TRUE(until([] { return GameUIRoot::Instance()->UpgradeUI->IsOpen(); }));
    GameUIRoot::Instance()->UpgradeUI->OnExitButtonClicked();
    ticks(60 * 8);
    Peers.Network->Delay = 0.1;
    const Vector3 pad = Game.World.First<JumpPad>()->Position();
    const auto raisePad = [&](float height)
    {
        for (World* world : {&Game.World, &Peers.Server.World})
            world->First<JumpPad>()->Self().SetPosition(pad + Vector3(0, height, 0));
    };
    raisePad(4.4f);
    Peers.AtServer([&] { serversRobot("Quillon")->Self().SetPosition(pad); });
    ticks(30);
    EXPECT_FALSE(player()->HasActivatedJumpPadRecently(Game.World.First<JumpPad>()->GetUniqueSceneIndex()))
        << "its head only touches the underside";
    raisePad(0);
    const Vector3 ahead = player()->Forward().Flat().Unit(); // stations face different ways
    for (const auto& [how, height, distance] :
         {std::tuple("onto its plate", 0.5f, 5.0f), {"only into its trigger", 9.0f, 2.5f}})
    {
        const Vector3 start = pad + Vector3(0, height, 0) - distance * ahead;
        Peers.AtServer([&] { serversRobot("Quillon")->Self().SetPosition(start); });
        ticks(14);
        Game.Hold(Key::W);
        Vector3 place = player()->Position();
        bool isThrown = false;
        float top = 0, leap = 0;
        for (int i = 0; i < 100; ++i)
        {
            ticks(1);
            const Vector3 way = player()->Position() - std::exchange(place, player()->Position());
            isThrown |= way.Y > 0.3f;
            if (isThrown)
                top = std::max(top, place.Y - pad.Y), leap = std::max(leap, way.Length());
        }
        Game.Release(Key::W);
        EXPECT_GT(top, 9) << how;
        EXPECT_LT(top, 12) << how;
        EXPECT_LT(leap, 0.7f) << how;
        for (World* world : {&Game.World, &Peers.Server.World})
            world->First<JumpPadReference>()->JumpPad = nullptr;
        ticks(60);
    }
}

TEST_F(LastBotStandingScreensTest, AWholeMatchIsSeenByItsPlayers)
{
    std::map<std::string, GameApp*> others;
    for (const char* other : {"Ada", "小明", "Bob"})
        ASSERT_TRUE(others[other] = Peers.Join(other, GameRequestType::BattleRoyaleInviteCodeJoin)) << other;
    App::Entered here(Game); // each new game has made itself the current App
    // Every drop contains a hammer.
    ASSERT_TRUE(until([&] { return Peers.AtServer([] { return BattleRoyaleManager::Instance() != nullptr; }); }));
    Peers.AtServer(
        []
        {
            auto& bundles = BattleRoyaleUpgradeDropManager::Instance()->UpgradeAlternatives;
            std::ranges::fill(bundles, UpgradeTypeAndLevelList(*std::ranges::find(
                                           bundles, "HAMMER", &UpgradeTypeAndLevelList::Description)));
        });
    ASSERT_TRUE(until([&] { return CharacterTracker::Instance()->GetPlayerRobot() != nullptr; }, 30));
    ticks(200);
    picture("Upgrades");
    for (const bool isPaused : {true, false})
    {
        Game.Press(Key::Escape);
        ticks(20);
        EXPECT_EQ(GameUIRoot::Instance()->EscMenu->IsOpen(), isPaused) << "players who still have to choose can leave";
        picture("Pause");
    }
    for (const char* player : {"Quillon", "Ada", "小明", "Bob"})
        Peers.AtServer([&] { MultiplayerMatchManager::Instance()->SetHasSelectedUpgradesAndCloseSpawnPoint(player); });
    for (int i = 0; i < 4; ++i)
        ticks(75), picture("Practice");
    Peers.AtServer([] { BattleRoyaleManager::Instance()->SetCountdownToDebugStartLevel(); });
    ticks(430);
    picture("Countdown");
    ASSERT_TRUE(until([] { return isAt(GarbageBotsGrabbingPlayers); }));
    for (int i = 0; i < 4; ++i)
        ticks(40), picture("Fetched");
    ASSERT_TRUE(until([] { return isAt(FightingStarted); }, 80));
    picture("Ring");
    for (int i = 0; i < 7; ++i)
        ticks(60), picture("Down");
    UpgradeDropRobotStation* drop = nullptr;
    ASSERT_TRUE(until([&] { return (drop = App::Current().World.First<UpgradeDropRobotStation>()) != nullptr; }, 30));
    const Vector3 place = drop->Position();
    const auto bring = [&](const char* player, const Vector3& to)
    {
        FirstPersonMover* robot = serversRobot(player);
        Peers.AtServer([&] { robot->Self().SetPosition(to); });
    };
    bring("Quillon", place + Vector3(0, 0.5f, -14));
    ticks(100), picture("DropFalls");
    ticks(100), picture("Drop");
    bring("Quillon", place + Vector3(0, 0.5f, -5));
    ticks(100), picture("Claim");
    bring("Ada", place + Vector3(4, 0.5f, 0));
    ticks(40), picture("Contested");
    bring("Ada", place + Vector3(30, 0.5f, 0));
    ticks(280), picture("Welding");
    // The zone closes, and Bob stays outside.
    bring("Ada", {12, 6, -8});
    bring("小明", {-12, 6, -8});
    bring("Bob", {60, 1, 70});
    Peers.AtServer([] { BattleRoyaleManager::Instance()->SetFinalZoneActivated(); });
    ticks(120), picture("Zone");
    ticks(60 * 25), picture("ZoneLater");
    ASSERT_TRUE(until([&] { return !serversRobot("Bob"); }, 30)) << "lasers wait outside";
    const BattleRoyaleUI& display = *GameUIRoot::Instance()->BattleRoyaleUI;
    EXPECT_TRUE(until([&] { return display.HumansLeftAliveLabel->Text == "3"; }, 3));
    picture("Lasered");
    kill("Quillon", "Ada");
    ticks(150), picture("Out");
    EXPECT_TRUE(display.IsResultScreenVisible());
    EXPECT_EQ(display.ResultScreen->ResultLabel->Text, "3/4");
    EXPECT_EQ(GameUIRoot::Instance()->MultiplayerPlayerList->GetNumAlivePlayers(), 2);
    bring("Ada", {60, 1, 70});
    const Rect watch = display.ResultScreen->SpectateButton->Find<Rectangle>()->OnScreen();
    kill("小明", "Ada");
    ASSERT_TRUE(until([] { return isAt(MatchSettled); }, 10));
    ticks(2);
    for (const float depth : {0.1f, 0.5f, 0.9f})
        Game.Click({watch.X + watch.Width / 2, watch.Y + watch.Height * depth});
    ticks(30);
    ASSERT_TRUE(TheSession().IsConnected()) << "another button has moved to where the player pressed";
    for (int i = 0; i < 4; ++i)
        ticks(80), picture("Settled");
    EXPECT_EQ(display.ResultScreen->WinnerNameLabel->Text, "Ada");
    EXPECT_TRUE(serversRobot("Ada")) << "no laser fires at a winner";
    if (Folder)
        ticks(60 * 30), picture("Exit");

    // Everybody wants to play again, and the last vote counts. Bob votes and leaves.
    const auto vote = [&](const char* player)
    { MatchPeers::In(*others[player], [] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone); }); };
    const auto button = [&](const char* text)
    { return until([&] { return display.ResultScreen->NextGameLabel->Text == text; }, 3); };
    vote("Ada");
    EXPECT_TRUE(button("Rematch! (1/4)"));
    vote("Bob");
    EXPECT_TRUE(button("Rematch! (2/4)"));
    // For players who come back now, the winner's record arrives after the result.
    Peers.AtServer(
        []
        {
            MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState("Ada")->State()->DisplayName = "Åda";
            BattleRoyaleManager::Instance()->State()->WinnerName = "?da";
        });
    MatchPeers::In(*others["Bob"], [] { TheSession().Leave(); });
    EXPECT_TRUE(button("Rematch! (2/3)"));
    EXPECT_EQ(display.ResultScreen->WinnerNameLabel->Text, "Åda");
    display.ResultScreen->OnNextGameClicked();
    ticks(60), picture("Voted");
    EXPECT_TRUE(isAt(MatchSettled));
    vote("小明");
    ASSERT_TRUE(until([] { return isAt(InWaitingArea) && CharacterTracker::Instance()->GetPlayerRobot(); }, 30));
    EXPECT_FALSE(display.IsResultScreenVisible());
    ticks(300), picture("Rematch");
}

} // namespace tarnwick
