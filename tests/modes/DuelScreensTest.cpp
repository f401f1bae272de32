#include "ai/CharacterTracker.h"
#include "engine/session/Session.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/GameFlow1v1Manager.h"
#include "net/schema/MatchEvents.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/match/MatchOnScreen.h"
#include "ui/GameUIRoot.h"
#include "ui/match/Multiplayer1v1ResultScreen.h"
#include "ui/match/Multiplayer1v1UI.h"
#include "ui/match/PlayerStatusPanel1v1.h"
#include "ui/menus/EscMenu.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/online/custom/CustomGameSettingsPanels.h"
#include "ui/upgrades/UpgradeUI.h"

namespace tarnwick
{

namespace
{
struct DuelScreensTest : MatchOnScreen
{
    DuelScreensTest() : MatchOnScreen(GameMode::MultiplayerDuel, "DuelInvite", GameRequestType::DuelInviteCodeCreate) {}

    bool reaches(MatchProgress1v1 progress, double seconds = 20)
    {
        return until([&]
                     { return GameFlow1v1Manager::Instance() && GameFlow1v1Manager::Instance()->IsProgress(progress); },
                     seconds);
    }
    void confirm(const std::string& player)
    {
        Peers.AtServer([&] { MultiplayerMatchManager::Instance()->SetHasSelectedUpgradesAndCloseSpawnPoint(player); });
    }
};
} // namespace

TEST_F(DuelScreensTest, WhoeverStillJumpsPressesNothingOnAPanelThatOpens)
{
    GameUIRoot& panels = *GameUIRoot::Instance();
    Multiplayer1v1CustomGameSettingsPanel& rules = *panels.MultiplayerInviteCodeUI->SettingsPanel;
    panels.MultiplayerInviteCodeUI->ShowWithCode("TARN", true);
    ASSERT_TRUE(until([&] { return rules.StartGameButton->IsActive(); }));
    rules.ClonesSlider->SetValue(0);
    rules.OnStartGameClicked();
    ASSERT_TRUE(Peers.Join("Ada"));
    const auto jump = [&](int times = 1)
    {
        App::Entered here(Game);
        for (; times > 0; --times)
        {
            Game.SetPad(PadElement::South, 1);
            Game.SetPad(PadElement::South, 0);
            ticks(10);
        }
    };
    const auto points = [&]
    {
        App::Entered here(Game);
        return MultiplayerPlayerInfoManager::Instance()->GetLocalPlayerSkillPoints();
    };
    jump();
    ASSERT_TRUE(until([&] { return panels.UpgradeUI->IsVisible(); }));
    const int before = points();
    jump(5);
    EXPECT_EQ(points(), before);
    ticks(150);
    jump();
    EXPECT_LT(points(), before) << "after three seconds, the first press counts";

    confirm("Quillon");
    confirm("Ada");
    ASSERT_TRUE(reaches(MatchProgress1v1::Fighting));
    kill("Quillon", "Ada");
    const Multiplayer1v1ResultScreen& result = *panels.Multiplayer1v1UI->WinUI;
    ASSERT_TRUE(until([&] { return result.Self().IsActive(); }, 2));
    jump(13);
    EXPECT_TRUE(result.NextGameButton->IsInteractable()) << "whoever uses a mouse or a finger need not wait";
    Game.MoveMouse({700, 30}); // the table shakes
    jump(11);
    EXPECT_EQ(result.NextGameLabel->Text, "Rematch!");
    ticks(30);
    picture("FocusAfterDefeat");
    jump(3);
    EXPECT_EQ(result.NextGameLabel->Text, "Rematch! (1/2)");
    App::Entered here(Game);
    EXPECT_TRUE(TheSession().IsConnected()) << "the second press did not hit the next button";
    EXPECT_EQ(Game.Get<Interface>().Selected(), &result.NextGameButton->Self());
}

TEST_F(DuelScreensTest, TheHostOfAPrivateDuelSeesItToTheRematch)
{
    GameUIRoot& panels = *GameUIRoot::Instance();
    const Multiplayer1v1UI& display = *panels.Multiplayer1v1UI;
    Multiplayer1v1CustomGameSettingsPanel& rules = *panels.MultiplayerInviteCodeUI->SettingsPanel;
    ASSERT_TRUE(until([&] { return display.WaitingOnOpponentLabel->IsActive(); }));
    panels.MultiplayerInviteCodeUI->ShowWithCode("TARN", true);
    ASSERT_TRUE(until([&] { return rules.StartGameButton->IsActive(); }, 1));
    picture("Rules");
    rules.ClonesSlider->SetValue(1);
    rules.OnStartGameClicked();
    EXPECT_FALSE(rules.Self().IsActive());

    // Ada leaves while both players are choosing their upgrades.
    GameApp* ada = Peers.Join("Ada");
    ASSERT_TRUE(until([&] { return panels.UpgradeUI->IsVisible(); }));
    EXPECT_TRUE(display.PlayerStatsPanel->Self().IsActive());
    Peers.Lose(*ada);
    ASSERT_TRUE(reaches(MatchProgress1v1::NotStarted));
    EXPECT_TRUE(display.WaitingOnOpponentLabel->IsActive());
    EXPECT_FALSE(panels.UpgradeUI->IsVisible());

    const auto press = [&](PadElement element)
    {
        App::Entered here(Game);
        Game.SetPad(element, 1);
        Game.SetPad(element, 0);
        ticks(2);
    };
    press(PadElement::Start);
    press(PadElement::Down);
    const Interface& toolkit = Game.Get<Interface>();
    const Object* entry = toolkit.Selected();
    EXPECT_NE(entry, panels.EscMenu->ReturnToGameButton);
    GameApp* bob = Peers.Join("小明");
    ASSERT_TRUE(until([&] { return panels.UpgradeUI->IsVisible(); }));
    ticks(1);
    EXPECT_FALSE(toolkit.IgnoresPresses() || toolkit.IgnoresController()) << "the menu in front goes on reacting";
    EXPECT_EQ(toolkit.Selected(), entry) << "and a controller stays where it is";
    press(PadElement::Start);
    EXPECT_FALSE(panels.EscMenu->IsOpen());
    ticks(60);
    picture("Upgrades");
    confirm("Quillon");
    const Label& notice = *display.NoticeInDuel->FindBelow<Label>(Look::Everywhere);
    ASSERT_TRUE(until([&] { return notice.Self().IsActive(); }, 3));
    EXPECT_TRUE(notice.Text.starts_with("小明 is still choosing upgrades… ")) << notice.Text;
    EXPECT_LE(notice.TextArea().Width, notice.Frame()->Width()) << "it stays on its plate";
    ticks(60);
    picture("OpponentChooses");
    confirm("小明");
    EXPECT_TRUE(until([&] { return !notice.Self().IsActive(); }, 3));
    ASSERT_TRUE(reaches(MatchProgress1v1::Fighting));
    const PlayerStatusPanel1v1& status = *display.PlayerStatsPanel;
    const auto clones = [&] { return status.CloneIconHolder1->ChildCount() + status.CloneIconHolder2->ChildCount(); };
    EXPECT_EQ(clones(), 2);
    ASSERT_TRUE(until([&] { return !status.Self().IsActive(); })) << "it hides when the fight has begun";
    EXPECT_TRUE(Game.World.FindNamed("MobileControls/PlayerList")->IsActive());
    Game.World.First<MobileCtrLib>()->OnPlayerList();
    EXPECT_TRUE(until([&] { return status.Self().IsActive(); }, 1)) << "a tap shows it for some seconds";
    ASSERT_TRUE(until([&] { return !status.Self().IsActive(); }));
    kill("小明", "Quillon");
    EXPECT_TRUE(until([&] { return status.Self().IsActive(); }, 1));
    picture("CloneLost");
    EXPECT_TRUE(until([&] { return clones() == 1; }, 3));
    ASSERT_TRUE(until([&] { return serversRobot("小明") != nullptr; }));
    ticks(10);
    kill("小明", "Quillon");

    const Multiplayer1v1ResultScreen& result = *display.WinUI;
    ASSERT_TRUE(until([&] { return result.Self().IsActive(); }, 2));
    ticks(150);
    picture("Result");
    EXPECT_EQ(result.WinnerName->Text, "Quillon");
    // For players who come back now, the winner's record arrives after the result.
    for (const char* name : {"", "Quillon"})
    {
        Peers.AtServer(
            [&]
            { MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState("Quillon")->State()->DisplayName = name; });
        EXPECT_TRUE(until([&] { return result.WinnerName->Text == name; }, 1)) << name;
    }
    EXPECT_EQ(result.NextGameLabel->Text, "Rematch!");
    MatchPeers::In(*bob, [] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone); });
    EXPECT_TRUE(until([&] { return result.NextGameLabel->Text == "Rematch! (1/2)"; }, 2));
    EXPECT_TRUE(until([&] { return result.AutoExitLabel->Self().IsActive(); }, 40));
    EXPECT_EQ(result.AutoExitLabel->Text, "(Leaving in 29s)");
    App::Entered here(Game);
    display.WinUI->OnNextGameClicked();
    ASSERT_TRUE(reaches(MatchProgress1v1::SelectingUpgrades));
    EXPECT_FALSE(result.Self().IsActive());
}

} // namespace tarnwick
