#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/input/navigation/ControllerActionGlyph.h"
#include "core/input/navigation/SelectableUI.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/session/Session.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Cover.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/world/App.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/HighScoreData.h"
#include "flow/records/MetagameProgressManager.h"
#include "match/MultiplayerSpectateManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/MenusApp.h"
#include "ui/ErrorWindow.h"
#include "ui/GameUIRoot.h"
#include "ui/debug/DebugManager.h"
#include "ui/editor/ChallengeCompleteScreen.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/MessageMenu.h"
#include "ui/menus/TutorialOverlay.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/mobile/JoystickLib.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/TouchButton.h"
#include "ui/results/EndlessCoopResultScreen.h"
#include "ui/results/EndlessResultScreen.h"
#include "ui/results/RoundInfoDisplay.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/story/Chapter4BluescreenMessageUI.h"
#include "ui/title/CreditsUI.h"
#include "ui/title/GameModeCardButton.h"
#include "ui/title/GameModeSelectScreen.h"
#include "ui/title/TitleScreenLogoAnimator.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/widgets/MenuHelpers.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
const std::vector<std::string> noMenuErrors;

std::string selectedName()
{
    const Object* selected = App::Current().Get<Interface>().Selected();
    return selected ? selected->Name : "";
}

std::string textAt(std::string_view path) { return MenusApp::Element(path).FindBelow<Label>(Look::Everywhere)->Text; }

struct ByHand : testing::TestWithParam<Hand>
{
    MenusApp Game{GetParam()};

    void TearDown() override { EXPECT_EQ(Game.Errors, noMenuErrors); }
};
} // namespace

TEST_P(ByHand, EveryScreenBeforeAGameIsReachedAndLeft)
{
    const struct
    {
        const char *Press, *ThenShows;
    } walk[] = {{"TitleScreenUI/About", "Credits"},
                {"Credits/Back", "Front"},
                {"Front/Play", "Singleplayer"},
                {"Singleplayer/Back", "Front"},
                {"Front/Language", "LanguagePage"},
                {"LanguagePage/German", "LanguagePage"},
                {"SoundTab/Button", "SoundPage"},
                {"GraphicsTab/Button", "GraphicsPage"},
                {"GraphicsPage/Quality/Control", "Quality/Dropdown List"},
                {"Dropdown List/Schnell", "GraphicsPage"},
                {"GraphicsPage/HideGameUI/Control", "GraphicsPage"},
                {"ControlsTab/Button", "ControlsPage"},
                {"InvertController/Control", "ControlsPage"},
                {"EditControls/Control", "ControlMapperUI"},
                {"ControlMapperUI/Reset", "MessageMenu"},
                {"MessageMenu/Disable", "ControlMapperUI"},
                {"ControlMapperUI/Head/Back", "ControlsPage"},
                {"SettingsMenu/Back", "Front"},
                {"Front/Settings", "ControlsPage"},
                {"SettingsMenu/Back", "Front"}};
    for (const auto& [press, thenShows] : walk)
    {
        ASSERT_TRUE(Game.Choose(press)) << press;
        ASSERT_TRUE(Game.Shows(thenShows)) << press;
        Game.Frames(8);
    }
    const SettingsManager& settings = *SettingsManager::Instance();
    EXPECT_EQ(textAt("Front/Play"), "Spielen");
    EXPECT_EQ(settings.GetSavedQualityIndex(), 0);
    EXPECT_TRUE(settings.ShouldHideGameUI() && settings.GetInvertController());
    ASSERT_TRUE(Game.Choose("Front/Exit"));
    EXPECT_TRUE(Game.Quits());
}

TEST_P(ByHand, EveryScreenOfARunIsReachedAndLeft)
{
    ASSERT_TRUE(Game.Choose("Front/Play") && Game.Choose("Endless Mode"));
    Game.BeginRun();
    EXPECT_EQ(MobileCtrLib::Instance()->NowMode, "Endless Mode");
    EXPECT_FALSE(InputManager::Instance()->IsCursorEnabled());

    Game.Pause();
    ASSERT_TRUE(Game.Shows("EscMenu"));
    EXPECT_EQ(textAt("EscMenu/Return"), "Back to the fight");
    EXPECT_EQ(Game.Time.Scale, 0);
    for (const char* press :
         {"EscMenu/Settings", "SettingsMenu/Back", "EscMenu/Exit", "ExitConfirm/No", "EscMenu/Return"})
        ASSERT_TRUE(Game.Choose(press)) << press;
    EXPECT_FALSE(Game.Shows("EscMenu") || Game.Quits());
    EXPECT_EQ(Game.Time.Scale, 1);

    Game.Root().TutorialOverlayBow->Show();
    Game.Frames(3);
    EXPECT_EQ(Game.Element("TutorialOverlayBow/NextWeapon/Text").Find<Label>()->Text,
              GetParam() == Hand::Mouse ? "Next weapon (R)" : "Next weapon")
        << "a touchpad has no middle button";
    ASSERT_TRUE(Game.Choose("TutorialOverlayBow/Ok"));
    EXPECT_EQ(Game.Time.Scale, 1);

    Game.LoseRun();
    ASSERT_TRUE(Game.Choose("EndlessResultScreen/Next"));
    EXPECT_FALSE(Game.Root().EndlessResultScreen->IsShowing());
    Game.BeginRun();

    Game.Root().ChallengeCompleteScreen->Show(false);
    Game.Frames(2);
    Game.Root().EscMenu->Show();
    Game.Frames(2);
    EXPECT_EQ(textAt("EscMenu/Return"), "Back") << "the fight is won";
    ASSERT_TRUE(Game.Choose("EscMenu/Return"));
    Game.Root().ChallengeCompleteScreen->Hide();

    Game.Root().WinLoseDialog->ShowLoss();
    Game.Frames(2);
    // Its buttons must work as soon as they can be seen clearly.
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Root().WinLoseDialog->Find<CanvasGroup>()->Alpha > 0.9f; }));
    const Ref<GameUIRoot> before = Game.Root();
    ASSERT_TRUE(Game.Choose("WinLoseDialog/Menu"));
    EXPECT_EQ(textAt("EscMenu/Return"), "Back") << "the fight is over";
    for (const char* press : {"EscMenu/MainMenu", "MainMenuConfirm/Yes"})
        ASSERT_TRUE(Game.Choose(press)) << press;
    EXPECT_TRUE(Game.RunUntil([&] { return !before; }));
    Game.Frames(3);
    EXPECT_EQ(Game.Time.Scale, 1);
}

INSTANTIATE_TEST_SUITE_P(Menus, ByHand, testing::Values(Hand::Finger, Hand::Mouse, Hand::Pad),
                         [](const auto& run) { return std::string(EnumName(run.param)); });

TEST(Menus, EscapeAndCancelGoBackOneStep)
{
    for (Hand hand : {Hand::Mouse, Hand::Pad})
    {
        MenusApp game(hand);
        auto backLeadsFromTo = [&](const char* closes, const char* stays)
        {
            ASSERT_TRUE(game.Shows(closes)) << closes;
            const Ref<Object> closing = game.Element(closes);
            hand == Hand::Pad ? game.Push(PadElement::East) : game.Strike(Key::Escape);
            game.Frames(8);
            EXPECT_FALSE(closing && closing->IsActive()) << closes;
            EXPECT_TRUE(game.Shows(stays)) << closes;
        };
        ASSERT_TRUE(game.Choose("Front/Settings") && game.Choose("EditControls/Control") &&
                    game.Choose("ControlMapperUI/Reset"));
        backLeadsFromTo("MessageMenu", "ControlMapperUI");
        backLeadsFromTo("ControlMapperUI", "ControlsPage");
        ASSERT_TRUE(game.Choose("GraphicsTab/Button") && game.Choose("Quality/Control"));
        backLeadsFromTo("Dropdown List", "GraphicsPage");
        backLeadsFromTo("SettingsMenu", "Front");
        ASSERT_TRUE(game.Choose("Front/About"));
        backLeadsFromTo("Credits", "Front");
        ASSERT_TRUE(game.Choose("Front/Play"));
        backLeadsFromTo("Singleplayer", "Front");

        game.BeginRun();
        game.Push(PadElement::East);
        EXPECT_FALSE(game.Shows("EscMenu")) << "in a fight that button sprints";
        game.Pause();
        ASSERT_TRUE(game.Choose("EscMenu/Settings"));
        backLeadsFromTo("SettingsMenu", "EscMenu");
        EXPECT_TRUE(hand != Hand::Pad || selectedName() == "Return");
        ASSERT_TRUE(game.Choose("EscMenu/Achievements"));
        backLeadsFromTo("AchievementProgressUI", "EscMenu");
        ASSERT_TRUE(game.Choose("EscMenu/MainMenu"));
        backLeadsFromTo("MainMenuConfirm", "EscMenu/MainMenu");
        backLeadsFromTo("EscMenu", "InstantiatedUIObject");

        // The pause key closes the menu, even while it asks a question.
        game.Pause();
        ASSERT_TRUE(game.Choose("EscMenu/Exit"));
        game.Strike(Key::P);
        EXPECT_FALSE(game.Shows("EscMenu"));

        game.LoseRun();
        game.Strike(Key::Escape);
        game.Push(PadElement::Start);
        EXPECT_TRUE(game.Shows("EndlessResultScreen") && !game.Shows("EscMenu"));
        EXPECT_EQ(game.Errors, noMenuErrors);
    }
}

TEST(Menus, ExactlyOneEntryIsSelectedWhicheverDeviceChoseIt)
{
    MenusApp game;
    auto lit = [&]
    {
        std::vector<std::string> names;
        for (const Selectable* control : game.Reachable())
            if (const SelectableUI* look = control->Find<SelectableUI>(); look && look->ImageToColor)
                for (const ColorForState& colour : look->GameThemeData->ButtonBackground)
                    if (colour.State == UISelectionState::Selected && look->ImageToColor->Tint == colour.Color)
                        names.push_back(control->Self().Name);
        return names;
    };
    using Names = std::vector<std::string>;
    game.BeginRun();
    game.MoveMouse(game.MiddleOf(game.Element("EscMenu/Settings")));
    game.Pause();
    EXPECT_EQ(lit(), Names{"Return"});
    EXPECT_EQ(selectedName(), "Return");
    game.MoveMouse(game.MiddleOf(game.Element("EscMenu/Achievements")));
    game.Frames(2);
    EXPECT_EQ(lit(), Names{"Achievements"});
    game.Strike(Key::Up);
    EXPECT_EQ(lit(), Names{"Settings"}) << "although the mouse still lies on the other";
    game.MoveMouse({5, 5});
    game.Frames(2);
    EXPECT_EQ(lit(), Names{"Settings"});
    game.Strike(Key::Return);
    EXPECT_TRUE(game.Shows("SettingsMenu"));
    game.Strike(Key::Escape);
    game.RunFor(0.5);
    EXPECT_EQ(lit().size(), 1u);
    ASSERT_TRUE(game.Choose("EscMenu/MainMenu"));
    game.MoveMouse({5, 5});
    game.Frames(2);
    EXPECT_EQ(lit(), Names{selectedName()});
}

TEST(Menus, PressesThatWereMeantForTheFightDoNotAnswerItsResult)
{
    MenusApp game;
    game.BeginRun();
    const EndlessResultScreen& result = *game.Root().EndlessResultScreen;
    DebugManager::Instance()->KillPlayer();
    ASSERT_TRUE(game.RunUntil([&] { return result.IsOpen(); }));
    for (int strike = 0; strike < 18; ++strike) // the panel appears after the fifteenth
    {
        game.Click(game.MiddleOf(result.NextHumanButton->Self()));
        game.Press(Key::Space);
        game.RunFor(0.2);
        ASSERT_TRUE(result.IsOpen()) << strike;
    }
    game.RunFor(0.5);
    ASSERT_TRUE(game.Choose("EndlessResultScreen/Next"));
    EXPECT_FALSE(result.IsShowing());
    EXPECT_EQ(game.Errors, noMenuErrors);
}

TEST(Menus, ThumbsFindTheButtonsThatDoSomething)
{
    MenusApp game(Hand::Finger);
    const auto shown = [&]
    {
        std::vector<std::string> names;
        for (TouchButton* button : game.World.FindNamed("MobileControls")->AllBelow<TouchButton>())
            names.push_back(button->Self().Name);
        return names;
    };
    using Names = std::vector<std::string>;
    game.BeginRun();
    EXPECT_EQ(shown(), (Names{"Attack", "Jump", "Emote", "Pause"})) << "he has learnt nothing yet";
    GameDataManager::Instance()->SetUpgradeLevel(UpgradeType::KickUnlock, 1);
    Found(CharacterTracker::Instance()->GetPlayerRobot())->SetUpgradesNeedsRefreshing();
    game.Frames(3);
    EXPECT_EQ(shown(), (Names{"Attack", "SecondAttack", "Jump", "Emote", "Pause"}));

    MultiplayerSpectateManager& spectators = *MultiplayerSpectateManager::Instance();
    GameFlowManager::Instance()->SetGameMode(GameMode::EndlessCoop);
    spectators.EnterSpectatorMode();
    game.Frames(2);
    EXPECT_EQ(shown(), (Names{"Attack", "SecondAttack", "Pause"})) << "next and previous";
    EXPECT_TRUE(MobileCtrLib::Instance()->CtrUI->IsEnabled());
    game.Touch(1, {180, 540});
    game.Frames();
    game.Touch(1, {180, 480});
    game.Frames(2);
    const Vector3 place = Camera::Main()->Position();
    game.RunFor(0.5);
    EXPECT_GT(Distance(Camera::Main()->Position(), place), 1) << "the stick flies";
    game.Lift(1);
    spectators.ExitSpectatorMode();
    GameFlowManager::Instance()->SetGameMode(GameMode::Endless);
    game.Frames(2);
    EXPECT_EQ(shown().size(), 5u);
    EXPECT_EQ(game.Errors, noMenuErrors);
}

TEST(Menus, TheStoryBeginsAnewOnlyForThoseWhoAgree)
{
    MenusApp game;
    MetagameProgressManager& story = *MetagameProgressManager::Instance();
    story.SetProgress(MetagameProgress::P2_FirstHumanEscaped);
    SettingsManager::Instance()->SetInvertMouse(true);
    ASSERT_TRUE(game.Choose("Front/Settings") && game.Choose("GameplayTab/Button"));
    for (const char* answer : {"MessageMenu/Disable", "MessageMenu/Enable"})
    {
        ASSERT_TRUE(game.Choose("ResetProgress/Control"));
        EXPECT_EQ(story.GetProgress(), MetagameProgress::P2_FirstHumanEscaped);
        ASSERT_TRUE(game.Choose(answer));
    }
    EXPECT_EQ(story.GetProgress(), MetagameProgress::P0_None);
    EXPECT_TRUE(SettingsManager::Instance()->GetInvertMouse()) << "that is no progress";
    EXPECT_TRUE(game.Shows("Front/Play"));
    EXPECT_EQ(game.Errors, noMenuErrors);
}

TEST(Menus, OnePressDoesOneThing)
{
    MenusApp game(Hand::Finger);
    MobileCtrLib& controls = *MobileCtrLib::Instance();
    game.Strike(Key::P);
    EXPECT_FALSE(game.Shows("SettingsMenu"));
    controls.OnPauseClick();
    game.Frames(2);
    EXPECT_TRUE(game.Shows("SettingsMenu")) << "on the title screen the pause button opens the settings";
    game.Strike(Key::Back);

    SettingsManager::Instance()->SetReadEULA();
    game.BeginRun();
    game.Pause();
    EXPECT_TRUE(game.Shows("EscMenu"));
    controls.OnPauseClick();
    controls.OnPauseClick();
    game.Frames(2);
    EXPECT_TRUE(game.Shows("EscMenu") && game.Time.Scale == 0);
    game.Strike(Key::P);

    for (Key key : {Key::P, Key::Escape})
    {
        game.Root().TutorialOverlay->Show();
        game.Strike(key);
        EXPECT_FALSE(game.Shows("TutorialOverlay") || game.Shows("EscMenu"));
        EXPECT_EQ(game.Time.Scale, 1);
    }

    // If a pause menu is above a tutorial, it closes first. The game is paused until both are closed.
    game.Root().TutorialOverlay->Show();
    game.Root().TryToShowEscapeMenu();
    game.Strike(Key::Escape);
    EXPECT_TRUE(game.Shows("TutorialOverlay") && !game.Shows("EscMenu"));
    EXPECT_EQ(game.Time.Scale, 0);
    EXPECT_EQ(game.Errors, noMenuErrors);
}

TEST(Menus, NothingStaysHeldAndNoPressOfAMenuReachesTheRobot)
{
    MenusApp game(Hand::Finger);
    game.BeginRun();
    MobileCtrLib& controls = *MobileCtrLib::Instance();
    JoystickLib& stick = *game.World.First<JoystickLib>();
    for (bool isHidden : {false, true})
    {
        game.Touch(1, game.MiddleOf(*game.World.FindNamed("MobileControls/Attack")));
        game.Touch(2, {180, 540});
        game.Frames();
        game.Touch(2, {260, 540});
        game.Frames(2);
        ASSERT_TRUE(controls.isAttack == ButtonState::Held && stick.Horizontal() > 0.5f);
        isHidden ? controls.CtrUI->SetEnabled(false) : game.Pause();
        game.Lift(1);
        game.Lift(2);
        game.Frames(3);
        EXPECT_TRUE(controls.isAttack == ButtonState::None && stick.Horizontal() == 0);
        game.Strike(Key::P);
    }

    game.Push(PadElement::Guide);
    game.SetPad(PadElement::South, 1);
    for (int frame = 0; frame < 5; ++frame)
    {
        game.Frames();
        EXPECT_FALSE(game.Shows("EscMenu") || game.Get<Input>().Player().IsHeld("Jump"));
    }

    game.Root().SetPlayerHUDVisible(true);
    game.Root().SettingsMenu->Show();
    game.Root().SettingsMenu->HideGameUIToggle->SetOn(true);
    EXPECT_FALSE(game.Shows("EnergyUI"));
}

TEST(Menus, AMessageAnswersOnceAndMayAskAgain)
{
    using Answer = MessageMenu::PressedButton;
    using Layout = MessageMenu::ButtonLayout;
    MenusApp game(Hand::Pad);
    MessageMenu& box = *game.Root().MessageMenu;
    std::vector<Answer> answers;
    auto note = [&](Answer answer) { answers.push_back(answer); };
    game.Push(PadElement::Down);
    for (Layout layout : {Layout::OkButton, Layout::EnableDisableButtons, Layout::NoButton})
    {
        box.Show({.Title = "A", .LeftButtonText = "alone", .ButtonLayout = layout, .OnButtonPressed = note});
        game.Push(PadElement::Down);
        game.Push(PadElement::East);
        box.Hide(Answer::Ok);
        EXPECT_EQ(selectedName(), "Achievements") << "the focus is back, and did not wander behind the box";
    }
    EXPECT_EQ(answers, (std::vector{Answer::Ok, Answer::Disable}));
    EXPECT_EQ(box.EnableButtonText().Text, "Yes");

    answers.clear();
    const Colour usual = game.Element("MessageMenu/Outline").Find<Image>()->Tint;
    box.Show({.OkButtonText = "Fine",
              .HideOnBackButtonPress = false,
              .OutlineColor = Colour(1, 0, 0, 1),
              .OnButtonPressed = [&](Answer) { box.Show({.OnButtonPressed = note}); }});
    game.Push(PadElement::East);
    EXPECT_NE(game.Element("MessageMenu/Outline").Find<Image>()->Tint, usual);
    ASSERT_TRUE(game.Choose("MessageMenu/Ok"));
    EXPECT_EQ(textAt("MessageMenu/Ok"), "Fine");
    EXPECT_EQ(textAt("MessageMenu/Heading"), "A");
    EXPECT_EQ(game.Element("MessageMenu/Outline").Find<Image>()->Tint, usual);
    ASSERT_TRUE(game.Choose("MessageMenu/Ok"));
    EXPECT_EQ(answers, std::vector{Answer::Ok});
}

TEST(Menus, TheLastControllerIsMissedAndWelcomedBack)
{
    MenusApp game;
    Input& input = game.Get<Input>();
    const size_t listeners = input.Disconnected.Count();
    game.World.LoadScene("Gameplay");
    game.Frames(5);
    EXPECT_EQ(input.Disconnected.Count(), listeners);

    game.BeginRun();
    Controller& first = input.Connect(ControllerKind::Joystick, "One");
    input.Disconnect(input.Connect(ControllerKind::Joystick, "Two"));
    EXPECT_FALSE(game.Shows("MessageMenu"));
    input.Disconnect(first);
    EXPECT_TRUE(game.Shows("EscMenu") && game.Shows("MessageMenu"));
    EXPECT_EQ(textAt("MessageMenu/Heading"), "Controller gone");
    input.Connect(ControllerKind::Joystick, "One");
    EXPECT_EQ(textAt("MessageMenu/Heading"), "Controller connected");
    game.InHand = Hand::Pad;
    game.Push(PadElement::Guide);
    ASSERT_TRUE(game.Choose("MessageMenu/Ok"));
    EXPECT_TRUE(game.Choose("EscMenu/Return"));

    input.Disconnect(*input.Player().Joysticks().front());
    game.InHand = Hand::Mouse;
    input.MoveMouseBy({30, 0}); // the cursor is still locked
    game.RunFor(0.5);
    ASSERT_TRUE(game.Choose("MessageMenu/Ok"));
    game.RunFor(0.5);
    EXPECT_TRUE(game.Choose("EscMenu/Return"));
    input.Connect(ControllerKind::Joystick, "One");
    EXPECT_FALSE(game.Shows("MessageMenu")) << "the player has long gone on with the mouse";

    input.Disconnect(*input.Player().Joysticks().front());
    game.Root().MessageMenu->Show({.Title = "Connection lost", .Description = "The match is over."});
    input.Connect(ControllerKind::Joystick, "One");
    EXPECT_EQ(textAt("MessageMenu/Heading"), "Connection lost") << "which the player must still read and answer";
    EXPECT_EQ(game.Errors, noMenuErrors);
}

TEST(Menus, TheFocusReturnsToTheCardThatWasChosen)
{
    MenusApp game(Hand::Pad);
    TitleScreenUI& title = *game.Root().TitleScreenUI;
    ASSERT_TRUE(game.Choose("Front/Play"));
    EXPECT_TRUE(game.Shows("Story Mode/Description") && !game.Shows("Challenges/Description"));
    ASSERT_TRUE(game.Choose("Singleplayer/Challenges"));
    EXPECT_FALSE(game.Shows("Singleplayer/Challenges"));
    title.SetSinglePlayerModeSelectButtonsVisibile(true);
    EXPECT_EQ(selectedName(), "Challenges");

    title.Show();
    EXPECT_EQ(LocalizationManager::Instance()->GetCurrentLanguageCode(), "en");
    title.TitleScreenLanguageOverride = "zh-CN";
    title.Show();
    EXPECT_EQ(SettingsManager::Instance()->GetCurrentLanguageID(), "zh-CN");
    EXPECT_EQ(game.Errors, noMenuErrors);
}

TEST(Menus, ARunIsShownAmongTheBestOrBelowThem)
{
    MenusApp game;
    game.BeginRun();
    EndlessResultScreen& screen = *game.Root().EndlessResultScreen;
    HighScoreList& best = *GameDataManager::Instance()->GetHighScores();
    auto add = [&](int level) -> HighScoreData& {
        return *best.emplace_back(new HighScoreData{level, {"Ida", "Moss"}});
    };
    add(40);
    screen.Show(add(40), 1);
    game.Strike(Key::P);
    EXPECT_TRUE(screen.IsShowing() && !screen.IsOpen() && !game.Shows("EscMenu"));
    game.RunFor(1.1);
    EXPECT_TRUE(game.Shows("Best/First/Who") && !game.Shows("Best/Second/Who") && !game.Shows("Best/Third"));
    game.RunFor(1);
    EXPECT_TRUE(game.Shows("Best/Second/Who") && !game.Shows("Best/Further"));
    EXPECT_EQ(textAt("EndlessResultScreen/Level"), "40");

    screen.Hide();
    for (int level : {9, 8, 7, 6})
        add(level);
    screen.Show(add(1), 0);
    game.RunFor(2.1);
    EXPECT_EQ(textAt("Best/Further"), "7. Ida Moss");
    EXPECT_EQ(textAt("EndlessResultScreen/Tier"), "Bronze");

    screen.Hide();
    screen.Show(*best.back(), 5);
    screen.Hide();
    game.RunFor(6);
    EXPECT_FALSE(screen.IsOpen()) << "one that was hidden while it waited stays hidden";

    game.Root().EndlessCoopResultScreen->Show(0);
    EXPECT_EQ(textAt("EndlessCoopResultScreen/Tier"), "Bronze");
    GameFlowManager::Instance()->SetGameMode(GameMode::CoopChallenge); // one with its own levels
    game.Root().EndlessCoopResultScreen->Show(0);
    EXPECT_EQ(textAt("EndlessCoopResultScreen/Tier"), "");
    EXPECT_EQ(textAt("EndlessCoopResultScreen/Next"), "Play again!");
    DispatchEvent(GlobalEvents::MultiplayerClientWantsToPlayAgain);
    EXPECT_TRUE(textAt("EndlessCoopResultScreen/Next").starts_with("Play again! (1/"));
    EXPECT_EQ(game.Errors, noMenuErrors);

    EndlessModeManager::Instance()->TierDescriptions.clear();
    screen.Show(*best.back(), 0);
    EXPECT_EQ(textAt("EndlessResultScreen/Tier"), "");
}

TEST(Menus, ThePauseMenuWorksAgainAfterItWasClosedOrOpenedBelowTheSettings)
{
    MenusApp game;
    game.BeginRun();
    GameUIRoot& root = game.Root();
    const CanvasGroup& menu = *root.EscMenu->EscMenuCanvasGroup;
    game.Pause();
    ASSERT_TRUE(game.Choose("EscMenu/Settings"));
    game.Frames(30);
    root.EscMenu->Hide(); // as at the end of a run
    root.SettingsMenu->Hide();
    game.Pause();
    game.Frames(30);
    EXPECT_EQ(menu.Alpha, 1);

    ASSERT_TRUE(game.Choose("EscMenu/Settings"));
    root.EscMenu->Hide();
    root.TryToShowEscapeMenu(); // as when a controller is disconnected
    game.Strike(Key::Escape);
    game.Frames(30);
    EXPECT_TRUE(menu.Interactable && menu.Alpha == 1);
    EXPECT_EQ(game.Errors, noMenuErrors);
}

TEST(Menus, TheAchievementsLeaveNoCursorBehindWhenThePauseMenuClosedBelowThem)
{
    MenusApp game;
    game.BeginRun();
    game.Pause();
    ASSERT_TRUE(game.Choose("EscMenu/Achievements"));
    game.Root().EscMenu->Hide(); // as at the end of a run
    ASSERT_TRUE(game.Choose("AchievementProgressUI/Back"));
    EXPECT_FALSE(InputManager::Instance()->IsCursorEnabled());
}

TEST(Menus, EveryModalPanelBringsThePointerAndTakesItAwayAgain)
{
    MenusApp game;
    game.BeginRun();
    int count = 0;
    for (Object* panel : std::vector(game.Root().Self().Children().begin(), game.Root().Self().Children().end()))
        if (panel->Find<Cover>() && !panel->IsActive())
        {
            ++count;
            panel->SetActive(true);
            EXPECT_TRUE(InputManager::Instance()->IsCursorEnabled()) << panel->Name;
            panel->SetActive(false);
            EXPECT_FALSE(InputManager::Instance()->IsCursorEnabled()) << panel->Name;
        }
    EXPECT_GT(count, 30);
}

TEST(Menus, ReturnTakesThePanelsFirstChoiceButTheJumpKeyDoesNot)
{
    MenusApp game;
    game.BeginRun();
    game.Root().TutorialOverlay->Show();
    game.Frames(3);
    game.Strike(Key::Return);
    EXPECT_TRUE(game.Shows("TutorialOverlay")) << "nobody can have read it";
    game.RunFor(1);
    game.Strike(Key::Space);
    EXPECT_TRUE(game.Shows("TutorialOverlay"));
    game.Strike(Key::Return);
    EXPECT_FALSE(game.Shows("TutorialOverlay"));

    game.LoseRun();
    game.RunFor(game.Root().EndlessResultScreen->ControllerSelectDelayTime + 0.2);
    game.Strike(Key::Return);
    EXPECT_FALSE(game.Shows("EndlessResultScreen"));
    EXPECT_EQ(game.Errors, noMenuErrors);
}

TEST(Menus, ASecondPressForARematchDoesNotLeaveTheMatch)
{
    MenusApp game(Hand::Pad);
    game.BeginRun();
    EndlessCoopResultScreen& screen = *game.Root().EndlessCoopResultScreen;
    screen.Show(0);
    game.RunFor(screen.ControllerSelectDelayTime + 0.2);
    ASSERT_TRUE(game.Choose("EndlessCoopResultScreen/Next"));
    game.Frames(5);
    EXPECT_EQ(game.Get<Interface>().Selected(), &game.Element("EndlessCoopResultScreen/Next"));
    game.Push(PadElement::Down);
    EXPECT_EQ(game.Get<Interface>().Selected(), &game.Element("EndlessCoopResultScreen/MainMenu"));
}

TEST(Menus, WhoeverStillJumpsAfterAVictoryDoesNotLeave)
{
    MenusApp game(Hand::Pad);
    game.BeginRun();
    game.Root().ChallengeCompleteScreen->Show(true);
    for (int i = 0; i < 28; ++i)
    {
        game.Push(PadElement::South);
        game.Frames(3);
    }
    EXPECT_TRUE(game.Shows("ChallengeCompleteScreen"));
    game.RunFor(0.3);
    EXPECT_EQ(selectedName(), "Alone");
}

TEST(Menus, WhoeverStillWalksWithTheArrowKeysAndJumpsAfterADefeatDoesNotLeave)
{
    MenusApp game;
    game.BeginRun();
    game.Root().EndlessCoopResultScreen->Show(0);
    for (int i = 0; i < 39; ++i) // four seconds
        game.Strike(Key::Down), game.Strike(Key::Space);
    EXPECT_TRUE(game.Shows("EndlessCoopResultScreen"));
}

TEST(Menus, WhoeverIsStillFightingCanReadWhatOpens)
{
    for (const Hand hand : {Hand::Pad, Hand::Mouse, Hand::Finger})
    {
        MenusApp game(hand);
        game.BeginRun();
        const auto pressesItAway = [&](const std::string& panel, const std::string& button, float afterSeconds)
        {
            game.RunFor(0.1);
            game.Tap(game.MiddleOf(game.Element(panel + button)));
            for (float time = 0.2f; time < afterSeconds; time += 0.2f)
            {
                if (hand == Hand::Pad)
                    game.Push(PadElement::South), game.Push(PadElement::East); // jump and dash
                game.RunFor(0.1);
            }
            EXPECT_TRUE(game.Shows(panel)) << panel;
            EXPECT_TRUE(hand != Hand::Pad || !game.Get<Interface>().Selected()) << "what is lit must react";
            game.RunFor(0.6);
            hand == Hand::Pad ? game.Push(PadElement::South) : game.Tap(game.MiddleOf(game.Element(panel + button)));
            EXPECT_FALSE(game.Shows(panel)) << panel;
            game.RunFor(1);
        };
        game.Root().TutorialOverlay->Show();
        pressesItAway("TutorialOverlay", "/Window/Ok", hand == Hand::Pad ? 2.5f : 0.5f);
        game.Root().Chapter4BluescreenMessageUI->Show({});
        pressesItAway("Chapter4BluescreenMessageUI", "/Continue", hand == Hand::Pad ? 5 : 0.5f);
        game.Root().ErrorWindow->Show("");
        pressesItAway("ErrorWindow", "/Exit", hand == Hand::Pad ? 2.5f : 0.5f);
        EXPECT_EQ(game.Errors, noMenuErrors);
    }
}

TEST(Menus, ADoublePressAnswersNoQuestion)
{
    for (const Hand hand : {Hand::Mouse, Hand::Finger, Hand::Pad})
    {
        MenusApp game(hand);
        game.BeginRun();
        game.Pause();
        const Vector2 place = game.MiddleOf(game.Element("EscMenu/MainMenu"));
        const auto press = [&] { hand == Hand::Pad ? game.Push(PadElement::South) : game.Tap(place); };
        ASSERT_TRUE(hand != Hand::Pad || game.SteerTo(*game.Element("EscMenu/MainMenu").Find<Selectable>()));
        press();
        ASSERT_TRUE(game.Shows("EscMenu/MainMenuConfirm"));
        press();
        EXPECT_TRUE(game.Shows("EscMenu/MainMenuConfirm"));
        game.RunFor(0.6);
        press();
        EXPECT_TRUE(game.Shows("EscMenu/MainMenu")) << "\"No\" is there";

        // Quick players move to the answer and press again at once.
        game.Root().MessageMenu->Show({.ButtonLayout = MessageMenu::ButtonLayout::EnableDisableButtons});
        if (hand == Hand::Pad)
        {
            game.Push(PadElement::South);
            EXPECT_TRUE(game.Shows("MessageMenu"));
            game.Push(PadElement::Right);
            game.Push(PadElement::South);
        }
        else
            game.Tap(game.MiddleOf(game.Element("MessageMenu/Disable")));
        EXPECT_FALSE(game.Shows("MessageMenu"));
        EXPECT_EQ(game.Errors, noMenuErrors);
    }
}

TEST(Menus, ADoublePressGoesOnlyOnePageFurther)
{
    for (const Hand hand : {Hand::Mouse, Hand::Finger, Hand::Pad})
    {
        MenusApp game(hand);
        const auto pressTwice = [&](const char* button)
        {
            const Vector2 place = game.MiddleOf(game.Element(button));
            ASSERT_TRUE(game.Choose(button)) << button;
            hand == Hand::Pad ? game.Push(PadElement::South) : game.Tap(place);
        };
        for (const char* button : {"Front/Play", "Singleplayer/Challenges"})
            pressTwice(button);
        EXPECT_TRUE(game.Shows("ChallengeSelectionUI"));

        game.Root().TitleScreenUI->Show();
        game.Root().TitleScreenUI->OnMultiplayerButtonClicked();
        for (const char* button : {"Multiplayer/MultiplayerDuel", "Duel/Friends", "Duel/Join"})
            pressTwice(button);
        EXPECT_TRUE(game.Shows("Duel/CodeEntry"));
        pressTwice("CodeEntry/Cancel");
        EXPECT_FALSE(game.Shows("Duel/CodeEntry"));

        // Quick players lose no press that they mean.
        game.Root().TitleScreenUI->Show();
        ASSERT_TRUE(game.Choose("Front/Play"));
        if (hand == Hand::Pad)
            game.RunFor(0.3), game.Push(PadElement::South);
        else
            game.Tap(game.MiddleOf(game.Element("Singleplayer/Story Mode")));
        EXPECT_TRUE(game.Shows("ChapterSelectUI"));
        for (int page = 0; page < 2; ++page)
            hand == Hand::Pad ? game.Push(PadElement::East)
                              : game.Tap(game.MiddleOf(game.Element("ChapterSelectUI/Back")));
        EXPECT_TRUE(game.Shows("TitleScreenUI/Front"));
        EXPECT_EQ(game.Errors, noMenuErrors);
    }
}

TEST(Menus, AfterAPauseAControllerIsOnAnUpgradeAndNotOnReset)
{
    MenusApp game(Hand::Pad);
    game.BeginRun();
    GameFlowManager::Instance()->SetGameMode(GameMode::Story);
    game.Root().UpgradeUI->Show({.IsStoryCutsceneMode = true});
    game.RunFor(3.1);
    for (const bool isPaused : {true, false})
    {
        game.Pause();
        EXPECT_EQ(game.Shows("EscMenu"), isPaused);
    }
    EXPECT_EQ(selectedName(), "Icon");
}

TEST(Menus, TheShadeBehindTheTitlesButtonsFadesWithThem)
{
    MenusApp game;
    const TitleScreenLogoAnimator& logo = *game.World.First<TitleScreenLogoAnimator>();
    const auto opacity = [&] { return logo.Shade->Material->Colour("_Color").A; };
    ASSERT_TRUE(game.RunUntil([&] { return opacity() == 1; }, 2));
    game.Root().TitleScreenUI->OnOptionsButtonClicked();
    game.Frames(3);
    EXPECT_FALSE(logo.Logo->IsActive());
    EXPECT_TRUE(opacity() > 0.2f && opacity() < 1) << opacity();
    game.RunFor(0.3);
    EXPECT_FALSE(logo.Shade->Self().IsActive());
}

TEST(Menus, TheHostsCodeIsNotDrawnBeforeTheHostUncoversIt)
{
    MenusApp game;
    game.BeginRun();
    EscMenu& menu = *game.Root().EscMenu;
    for (const char* time : {"first", "second"})
    {
        menu.Show();
        EXPECT_FALSE(menu.InviteCodeLabel->Self().IsActiveSelf()) << time;
        menu.OnShowInviteCodeClicked();
        EXPECT_TRUE(menu.InviteCodeLabel->Self().IsActiveSelf()) << time;
        menu.Hide();
    }
}

TEST(Menus, TheRoundBoardNamesNoTierForAPlaytestWithoutALevel)
{
    MenusApp game;
    game.BeginRun();
    const RoundInfoDisplay& board = *game.World.First<RoundInfoDisplay>(Look::Everywhere);
    EXPECT_EQ(board.RoundNumberLabel->Text + " " + board.DifficultyLabel->Text, "1 Bronze");
    GameFlowManager::Instance()->SetGameMode(GameMode::SingleLevelPlaytest);
    board.PlaytestRoundNumberLabel->Text = board.PlaytestDifficultyLabel->Text = "of the playtest before";
    DispatchEvent(GlobalEvents::UILanguageChanged);
    EXPECT_TRUE(board.PlaytestPanel->IsActive() && !board.Panel->IsActive());
    EXPECT_EQ(board.PlaytestRoundNumberLabel->Text + board.PlaytestDifficultyLabel->Text, "");
    EXPECT_EQ(game.Errors, noMenuErrors);
}

/// `calls` of T is what the player's input calls.
template <class T>
static void expectMethods(const MenusApp& game, std::vector<BoundCall> T::*calls)
{
    for (const T* control : game.World.All<T>(Look::Everywhere))
        for (const BoundCall& call : control->*calls)
        {
            const std::string method = call.Method.substr(call.Method.find('.') + 1);
            EXPECT_TRUE(call.Target && std::ranges::any_of(call.Target->Components(), [&](const Component* component)
                                                           { return component->Type().FindMethod(method); }))
                << control->Self().Path() << " calls " << call.Method;
        }
}

TEST(Menus, EveryControlCallsAMethodThatExists)
{
    const MenusApp game;
    expectMethods(game, &Button::OnClick);
    expectMethods(game, &Toggle::OnChanged);
    expectMethods(game, &Slider::OnChanged);
    expectMethods(game, &Dropdown::OnChanged);
}

TEST(Menus, TheCreditsOfferOnlyLinksThatLeadSomewhere)
{
    MenusApp game;
    game.Root().TitleScreenUI->CreditsUI->WebsiteAddress = "https://example.org";
    ASSERT_TRUE(game.Choose("TitleScreenUI/About"));
    EXPECT_FALSE(game.Shows("Credits/Facebook") || game.Shows("Credits/Twitter"));
    EXPECT_TRUE(game.Choose("Credits/Website"));
    EXPECT_EQ(game.Errors, noMenuErrors);
}

TEST(Menus, GlyphsFollowTheDeviceInHand)
{
    MenusApp game;
    game.Root().TutorialOverlay->Show();
    auto shown = [&](const std::string& glyph)
    {
        game.Frames(2);
        const Object& picture = game.Element("TutorialOverlay/" + glyph + "/Picture");
        return picture.IsActive() ? picture.Find<Image>()->Sprite->Path
                                  : textAt("TutorialOverlay/" + glyph + "/KeyName");
    };
    EXPECT_EQ(shown("Move/Forward") + shown("Move/Left") + shown("Move/Back") + shown("Move/Right"), "WASD");
    EXPECT_EQ(shown("Attack"), "ui/sprites/glyphs/MouseLeft");
    game.Push(PadElement::Guide);
    EXPECT_EQ(shown("Attack"), "ui/sprites/glyphs/RightTrigger");
    EXPECT_EQ(shown("Move/Glyph"), "ui/sprites/glyphs/LeftStickMove");
    EXPECT_FALSE(game.Shows("TutorialOverlay/Keys"));
    game.Strike(Key::Z);
    game.Get<Input>().Player().Maps.clear();
    EXPECT_EQ(shown("Jump"), "N/A");
    game.Get<Input>().HasTouchScreen = true;
    EXPECT_EQ(shown("Jump"), "ui/sprites/touch/Jump");
}

TEST(Menus, ALongNameOfAKeyDoesNotCoverTheWordsBesideIt)
{
    MenusApp game;
    Input& input = game.Get<Input>();
    for (ElementMapping& mapping : input.Player().MapOf(input.Keyboard())->Mappings)
        mapping.Element = static_cast<int>(Key::RightControl);
    for (const char* name :
         {"panels/menus/KeyHint", "ships/ui/Hint", "upgrades/panels/Prompt", "level/triggers/UseHint"})
    {
        Object& hint = game.World.Instantiate(*game.Resources.Template(name), Placement(game.Root().Self()));
        hint.SetActive(true);
        hint.FindBelow<ControllerActionGlyph>(Look::Everywhere)->ActionName = "Use";
        game.Frames(2);
        const Rect key = hint.FindNamed("Key")->Find<Rectangle>()->OnScreen(),
                   words = hint.FindNamed("Text")->Find<Rectangle>()->OnScreen();
        EXPECT_EQ(hint.FindNamed("KeyName")->Find<Label>()->Text, "Right Control") << name;
        EXPECT_LT(key.X + key.Width, words.X + 3) << name;
    }
}

TEST(Menus, StartingOverEndsTheSessionAndTheLoaderSpeaksThePlayersLanguage)
{
    MenusApp game(Hand::Finger);
    LocalizationManager::Instance()->SetCurrentLanguage("de");
    const std::string touch = Translated("Touch to start"), press = Translated("Press a button to start");
    game.BeginRun();
    game.Pause();
    MobileCtrLib::Instance()->GoMain();
    ASSERT_TRUE(game.RunUntil([&] { return game.World.SceneName() == "Loader"; }));
    game.Frames(2);
    EXPECT_FALSE(TheSession().IsRunning());
    EXPECT_EQ(game.Time.Scale, 1);
    const Label& label = *game.World.FindNamed("StartButton")->FindBelow<Label>();
    EXPECT_EQ(label.Text, touch);
    game.Push(PadElement::Guide);
    EXPECT_EQ(label.Text, press);
    EXPECT_EQ(game.Errors, noMenuErrors);
}

} // namespace tarnwick
