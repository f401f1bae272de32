#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "combat/effects/DamageSourceType.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/localization/LocalizedTextField.h"
#include "core/util/NumberUtils.h"
#include "editor/SteamWorkshopItem.h"
#include "engine/base/Text.h"
#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Scrollbar.h"
#include "engine/ui/Selectable.h"
#include "engine/world/App.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/HighScoreData.h"
#include "flow/records/MetagameProgressManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/EntityTemplateTable.h"
#include "online/BanOrWarningMessage.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "tests/support/game/BackendOfTest.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/PlayChallenge.h"
#include "tests/support/game/WorkshopOfTest.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchLoginFailureReason.h"
#include "twitch/TwitchWorkshopSuggestionManager.h"
#include "ui/ErrorWindow.h"
#include "ui/GameUIRoot.h"
#include "ui/SaveDataResetDialog.h"
#include "ui/achievements/AchievementProgressUI.h"
#include "ui/debug/DebugMenu.h"
#include "ui/editor/ChallengeCompleteScreen.h"
#include "ui/editor/ChallengePlaytestSuccessScreen.h"
#include "ui/editor/ChallengeSelectionUI.h"
#include "ui/editor/RateLastLevelUI.h"
#include "ui/editor/WorkshopChallengeCompleteScreen.h"
#include "ui/match/CoopUpgradeTimerUI.h"
#include "ui/match/EmoteSettingsUI.h"
#include "ui/match/KillFeedUI.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/TutorialOverlay.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/mobile/RewardPrompt.h"
#include "ui/online/DuelInviteMenu.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/online/ReportUserMenu.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include "ui/online/SteamInitFailedDialog.h"
#include "ui/results/EndlessCoopResultScreen.h"
#include "ui/results/EndlessResultScreen.h"
#include "ui/settings/ControlMapperUI.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/story/Chapter4BluescreenMessageUI.h"
#include "ui/story/EndChapter2Panel.h"
#include "ui/story/EndChapter3Panel.h"
#include "ui/story/EndChapterPanel.h"
#include "ui/story/GhostWinUI.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/twitch/TwitchBetWinUI.h"
#include "ui/twitch/TwitchCloneCreatedUI.h"
#include "ui/twitch/TwitchEnemySettingsMenu.h"
#include "ui/twitch/TwitchEnemyVoteUI.h"
#include "ui/twitch/TwitchLoginScreen.h"
#include "ui/twitch/TwitchModeSidebar.h"
#include "ui/twitch/TwitchSetupScreen.h"
#include "ui/twitch/TwitchSkipCurrentLevelHint.h"
#include "ui/twitch/TwitchWorkshopSuggestionUI.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/upgrades/UpgradeUIIcon.h"
#include "ui/upgrades/UpgradeUITooltip.h"
#include "ui/widgets/GamePanel.h"
#include "ui/widgets/MenuHelpers.h"
#include <gtest/gtest.h>

namespace tarnwick
{

// Checks every screen at three sizes in three languages. If TARNWICK_PICTURES names a folder, each test saves a picture
// there. That requires a window, and therefore a separate run of the program for each size (--gtest_filter).

namespace
{
struct Piece
{
    const Object* Element;
    Rect Place;
};

Rect common(const Rect& a, const Rect& b)
{
    const float x = std::max(a.X, b.X), y = std::max(a.Y, b.Y);
    return {x, y, std::min(a.X + a.Width, b.X + b.Width) - x, std::min(a.Y + a.Height, b.Y + b.Height) - y};
}

bool holds(const Rect& outer, const Rect& inner)
{
    const Rect both = common(outer, inner);
    return both.Width >= inner.Width - 1 && both.Height >= inner.Height - 1;
}

Rect lettersOnScreen(const Label& label)
{
    const Rectangle& frame = *label.Frame();
    const Rect area = label.TextArea();
    auto onScreen = [&](float x, float y)
    {
        const Vector3 point = frame.ToCanvas().Point({x, y, 0});
        return frame.OnCanvas()->ToScreen({point.X, point.Y});
    };
    const Vector2 from = onScreen(area.X, area.Y + area.Height), to = onScreen(area.X + area.Width, area.Y);
    return {from.X, from.Y, to.X - from.X, to.Y - from.Y};
}

/// Returns what is wrong with a panel: texts or controls that are cut off, too small, untranslated, or overlapping
/// others.
std::vector<std::string> faultsOf(const Object& panel)
{
    std::vector<std::string> faults;
    std::vector<Piece> pieces;
    auto fault = [&](const Object& element, const std::string& what)
    { faults.push_back(element.Path() + ": " + what); };
    auto add = [&](const Object& element, Rect place)
    {
        const Screen& screen = App::Current().Kept<Screen>();
        if (const ScrollView* list = element.FindAbove<ScrollView>(); list && element.IsBelow(list->Content->Self()))
            place = common(place, list->Content->Self().Parent()->Find<Rectangle>()->OnScreen());
        else if (!holds({0, 0, static_cast<float>(screen.Width), static_cast<float>(screen.Height)}, place))
            fault(element, "leaves the screen");
        pieces.push_back({&element, place});
    };
    const LocalizationManager& texts = *LocalizationManager::Instance();
    for (const Label* label : panel.AllBelow<Label>())
    {
        if (label->Text.empty())
            continue;
        if (!holds(label->Frame()->Area(), label->TextArea()) || label->CutsAWord())
            fault(label->Self(), "has no room for '" + label->Text + "'");
        if (label->ShownSize() < 18)
            fault(label->Self(), "is too small to read");
        const LocalizedTextField* field = label->Find<LocalizedTextField>();
        const bool isId = std::islower(label->Text[0] & 0x7F) && label->Text.find(' ') == std::string::npos &&
                          std::ranges::any_of(label->Text, [](char c) { return c >= 'A' && c <= 'Z'; });
        if (label->Text.starts_with("[nl:") || (field && isId && !texts.HasTranslatedString(field->LocalizationID)))
            fault(label->Self(), "shows the id '" + label->Text + "'");
        add(label->Self(), lettersOnScreen(*label));
    }
    for (Selectable* control : panel.AllBelow<Selectable>())
    {
        const Rectangle& frame = *control->Find<Rectangle>();
        if (control->As<Scrollbar>())
            continue;
        if (std::min(frame.Width(), frame.Height()) < 56)
            fault(control->Self(), "is too small for a finger");
        add(control->Self(), frame.OnScreen());
    }
    for (size_t i = 0; i < pieces.size(); ++i)
        for (size_t j = 0; j < i; ++j)
        {
            const Object &a = *pieces[i].Element, &b = *pieces[j].Element;
            const Rect both = common(pieces[i].Place, pieces[j].Place);
            if (both.Width > 1 && both.Height > 1 && !a.IsBelow(b) && !b.IsBelow(a))
                fault(a, "overlaps " + b.Path());
        }
    return faults;
}

struct ScreensAt : testing::TestWithParam<std::pair<int, int>>
{
    const char* Folder = std::getenv("TARNWICK_PICTURES");
    MenusApp Game{Hand::Mouse, {.Window = Folder != nullptr, .Width = GetParam().first, .Height = GetParam().second}};
    int Count = 0;

    /// Checks the panel in every language. `refresh` updates texts that code has translated.
    void look(
        const std::string& panel, const std::function<void()>& refresh = [] {})
    {
        ++Count;
        for (const char* language : {"de", "zh-CN", "en"})
        {
            LocalizationManager::Instance()->SetCurrentLanguage(language);
            refresh();
            settle(0.3f);
            ASSERT_TRUE(Game.Shows(panel)) << panel;
            for (const std::string& fault : faultsOf(Game.Element(panel)))
                ADD_FAILURE() << language << " " << fault;
            if (Folder)
                takePicture(std::to_string(GetParam().first) + "-" + language + "-" +
                            NumberUtils::AddLeadingZero(Count) + ".png");
        }
    }
    /// Runs two frames of this length, so that all movements finish.
    void settle(float seconds)
    {
        Game.Time.FixedFrame = seconds;
        Game.Time.Now += seconds * 2;
        Game.Frame(seconds);
        Game.Frame(seconds);
        Game.Time.FixedFrame = 1.0f / 60;
    }
    void takePicture(const std::string& name)
    {
        const std::shared_ptr<Texture> shown = Game.Get<Renderer>().ReadPixels();
        std::vector<Colour32> pixels = shown->Pixels();
        for (Colour32& pixel : pixels)
            pixel.A = 255;
        Texture::Make(shown->Width(), shown->Height(), pixels.data())->WritePng(std::filesystem::path(Folder) / name);
    }
    void press(const char* button) { ASSERT_TRUE(Game.Choose(button)) << button; }
};
} // namespace

TEST_P(ScreensAt, TheCommunityFindsRoom)
{
    Game.Kept<Screen>() = {GetParam().first, GetParam().second};
    BackendOfTest backend;
    const std::string
        picture = R"(\"thumbnail_url\":\"http://localhost:1/previews-ttv/live_user_maker-{width}x{height}.jpg\")",
        maker = R"([{\"user_id\":1001,\"game_id\":\"tarnwick\",\"title\":\"New arenas\",)" + picture + "}]",
        video = R"({\"title\":\"Robots, built live\",\"created_at\":\"2027-01-05T12:00:00Z\"})";
    std::string videos = video;
    for (int i = 0; i < 7; ++i)
        videos += "," + video;
    const auto comeBack = [&](const std::string& titleData)
    {
        backend.Answers = {
            {"LoginWithSteam", R"({"PlayFabId":"me","SessionTicket":"t"})"},
            {"GetUserData", R"({"Data":{}})"},
            {"GetTitleData", R"({"Data":{)" + titleData + "}}"},
            {"GetTitleNews",
             R"({"News":[{"Timestamp":"2099-01-01","Title":"A new arena"},{"Timestamp":"2026-01-01","Title":"The cup"}]})"}};
        const Ref<GameUIRoot> before = Game.Root();
        Game.World.LoadScene("Gameplay");
        ASSERT_TRUE(backend.ServeUntil(Game, [&] { return !before && Game.Element("LatestNews").ChildCount() == 2; }));
        settle(1);
    };
    comeBack(R"("TwitchDevStreams":")" + maker + R"(","TwitchGameStreams":")" + maker +
             R"(","TikTokVideos":"[{},{}]","TitleScreenMessageData":"{\"Title\":\"The great tournament\",)"
             R"(\"Body\":\"Sixteen duellists, one cup.\",\"ButtonText\":\"Take part\",\"ButtonURL\":\"https://a\",)"
             R"(\"CountDownToDateTicks\":690000000000000000,\"CountdownContext\":\"Begins in\"}")");
    look("Front");
    look("News/Plate");
    for (const char* tab : {"Live", "Makers", "Question", "Clips"})
    {
        press((std::string("Social/Inner/Tabs/") + tab).c_str());
        look("Social");
    }
    comeBack(R"("TwitchDevVideos":"[)" + videos + R"(]")");
    press("Social/Inner/Tabs/Makers");
    look("Social");
    press("Archive/All");
    look("DevStreamTimeline");
    EXPECT_EQ(Game.Errors, std::vector<std::string>());
}

TEST_P(ScreensAt, NothingIsCutOffOrInTheWay)
{
    Game.Kept<Screen>() = {GetParam().first, GetParam().second};
    GameUIRoot& root = Game.Root();
    settle(1);
    look("Front");
    press("Front/About");
    look("Credits");
    press("Credits/Back");
    root.TitleScreenUI->OnMultiplayerButtonClicked();
    look("Multiplayer", [&] { root.TitleScreenUI->OnMultiplayerButtonClicked(); });
    for (const char* mode : {"Duel", "LastBot", "Coop", "CoopChallenges"})
    {
        DuelInviteMenu& menu = *Game.Element(std::string("TitleScreenUI/") + mode).Find<DuelInviteMenu>();
        look(mode,
             [&]
             {
                 menu.Show();
                 menu.OnPrivateGameClicked();
             });
        menu.OnJoin1v1Clicked();
        look(mode);
        menu.OnExitButtonClicked();
    }
    look("TitleScreenUI/Banned", [&] { root.TitleScreenUI->BannedOverlay->SetActive(true); });
    root.TitleScreenUI->OnCloseModeSelectButtonClicked();
    look("Singleplayer",
         [&]
         {
             root.TitleScreenUI->OnPlaySingleplayerButtonClicked();
             Game.Get<Interface>().Select(&Game.Element("Endless Mode"));
         });
    for (const MetagameProgress reached : {MetagameProgress::P0_None, MetagameProgress::P12_DefeatedStoryMode})
        look("ChapterSelectUI",
             [&]
             {
                 MetagameProgressManager::Instance()->SetProgress(reached);
                 root.TitleScreenUI->OnPlayStoryButtonClicked();
             });
    press("ChapterSelectUI/Back");
    press("Singleplayer/Challenges");
    for (const bool isCoop : {false, true})
        look("ChallengeSelectionUI", [&] { root.TitleScreenUI->ChallengeSeclectionUI->Show(isCoop, false); });
    WorkshopOfTest& workshop = WorkshopOfTest::Open();
    const auto item = MakeWorkshopItem("The Long and Windy Stairs That Lead Nowhere");
    item->Folder = "Somewhere";
    workshop.Challenges = {item, item, item};
    look("ChallengeSelectionUI",
         [&]
         {
             root.TitleScreenUI->ChallengeSeclectionUI->Show();
             root.TitleScreenUI->ChallengeSeclectionUI->ViewWorkshopItems();
         });
    root.TitleScreenUI->ChallengeSeclectionUI->Show();
    press("ChallengeSelectionUI/Back");
    press("Singleplayer/Twitch Mode");
    look("TwitchSetup");
    TwitchLoginScreen& login = *root.TitleScreenUI->TwitchSetupScreen->LoginScreen;
    for (const char* reason : {"Your auth token field is empty.", "twitchTokenRefused", "twitchNoConnectionTip"})
        look("TwitchSetup",
             [&] {
                 GlobalEventManager::Instance()->Dispatch(GlobalEvents::TwitchLoginFailed,
                                                          {"INVALID AUTH TOKEN", reason});
             });
    TwitchChatClient::Instance()->SetLogin("<size=90>maximiliane_feather", "");
    login.SetupScreen->OnLoginSuccess();
    look("TwitchSetup");
    press("TwitchSetup/Back");
    press("Singleplayer/Back");
    press("Front/Settings");
    for (const std::string tab : {"Graphics", "Sound", "Gameplay", "Multiplayer", "Language", "Controls"})
    {
        press((tab + "Tab/Button").c_str());
        look("SettingsMenu");
    }
    press("GameplayTab/Button");
    look("SettingsMenu", [&] { root.SettingsMenu->DifficultyNotice->ChangeIDAndTryLocalize("difficultyNotice"); });
    look("AchievementProgressUI", [&] { root.AchievementProgressUI->Show(); });
    look("AchievementProgressUI", [&] { root.AchievementProgressUI->OnTabButton2Pressed(); });
    look("AchievementProgressUI", [&] { root.AchievementProgressUI->OnTabButton3Pressed(); });
    root.AchievementProgressUI->Hide();
    press("GameplayTab/Button");
    press("Emotes/Control");
    look("TwitchEnemySettingsMenu", [&] { root.TwitchEnemySettingsMenu->Show(); });
    Game.Strike(Key::Escape);
    EXPECT_FALSE(root.TwitchEnemySettingsMenu->IsOpen());
    look("EmoteSettingsUI", [&] { root.EmoteSettingsUI->Show(); });
    look("EmoteSettingsUI",
         [&]
         {
             root.EmoteSettingsUI->Show();
             Game.Element("EmoteSettingsUI/Body/Wheel").Child(2).Find<Button>()->Click();
         });
    Game.Strike(Key::Escape);
    EXPECT_FALSE(root.EmoteSettingsUI->IsEmoteLibraryOpen());
    Game.Strike(Key::Escape);
    EXPECT_FALSE(root.EmoteSettingsUI->IsOpen());
    press("ControlsTab/Button");
    Game.Get<Input>().Connect(ControllerKind::Joystick, "Pad");
    press("EditControls/Control");
    look("ControlMapperUI", [&] { root.ControlMapperUI->Open(); });
    look("Listening",
         [&]
         {
             root.ControlMapperUI->Hide();
             root.ControlMapperUI->Open();
             Game.Element("MappingRow/Mouse").Find<Button>()->Click();
         });
    Game.Strike(Key::Escape);
    look("MessageMenu", [&] { root.ControlMapperUI->OnResetClicked(); });
    for (int step = 0; step < 3; ++step)
        Game.Strike(Key::Escape);
    root.SaveDataResetDialog->Show({"SettingsData", "EndlessModeData"});
    look("SaveDataResetDialog");
    Game.Strike(Key::Escape);

    Game.BeginRun();
    settle(1);
    look("EmoteSelectionUI",
         [&]
         {
             Game.Strike(Key::G); // the wheel updates its texts when it opens
             Game.Hold(Key::G);
             Game.Frames(3);
         });
    Game.Release(Key::G);
    Game.Frames(3);
    look("KillFeedUI",
         [&]
         {
             root.KillFeedUI->Show();
             for (const bool wasKicked : {false, true})
             {
                 const auto kill = MultiplayerKillEvent::Create(GlobalTargets::AllClients);
                 kill->KillerName = "Featherstonehaugh", kill->VictimName = "Maximiliane";
                 kill->DamageType =
                     wasKicked ? DamageSourceType::SpawnCampDeflectedFlameBreath : DamageSourceType::Sword;
                 kill->WasKicked = wasKicked;
                 GlobalEventManager::Instance()->Dispatch(GlobalEvents::MultiplayerKillEventReceived, kill.Get());
             }
         });
    root.KillFeedUI->Hide();
    Game.Pause();
    look("EscMenu");
    press("EscMenu/MainMenu");
    look("EscMenu");
    press("EscMenu/Return");
    for (const char* kind : {"", "Bow", "Jetpack", "Kick", "Hammer", "FlameBreath", "AimTime"})
    {
        const std::string name = std::string("TutorialOverlay") + kind;
        Game.Element(name).Find<TutorialOverlay>()->Show();
        look(name);
        Game.Strike(Key::Escape);
    }
    root.Chapter4BluescreenMessageUI->Show({});
    settle(6);
    look("Chapter4BluescreenMessageUI");
    root.Chapter4BluescreenMessageUI->OnContinueButtonClicked();
    root.RewardPrompt->Self().SetActive(true);
    look("RewardPrompt", [&] { root.RewardPrompt->pointText->Text = Replace(Translated("rewardOffer"), "{0}", "1"); });
    root.RewardPrompt->Hide();
    look("Toast", [&] { root.RewardPrompt->ShowMessage(Translated("rewardNoNetwork"), true); });
    Game.Element("Toast").SetActive(false);
    root.DebugMenu->Show();
    look("DebugMenu");
    root.DebugMenu->Hide();

    auto ending = [&](GamePanel& screen, const std::function<void()>& show)
    {
        look(screen.Name(),
             [&]
             {
                 show();
                 settle(1.8f);
             });
        screen.Hide();
    };
    HighScoreList& best = *GameDataManager::Instance()->GetHighScores();
    for (int level : {128, 31, 24, 17, 12, 11, 9})
        best.emplace_back(new HighScoreData{level, {level % 2 ? "Maximiliane" : "Ida", "Featherstonehaugh"}});
    for (const char* reason : {"runLostDescription", "runLostWithChapter", "runLostWithoutBody"})
        ending(*root.WinLoseDialog,
               [&]
               {
                   root.WinLoseDialog->ShowLoss();
                   root.WinLoseDialog->Description->ChangeIDAndTryLocalize(reason);
               });
    ending(*root.EndlessResultScreen, [&] { root.EndlessResultScreen->Show(*best.back(), 0); });
    SpawnAsWorkshopLevel(item);
    root.RateLastLevelUI->Show();
    look("RateLastLevelUI");
    root.RateLastLevelUI->Hide();
    ending(*root.EndlessResultScreen,
           [&]
           {
               root.EndlessResultScreen->Show(*best.back(), 0);
               settle(1.8f); // until its window has its full size, which fills the screen this time
           });
    SpawnAsWorkshopLevel(nullptr);
    ending(*root.EndlessCoopResultScreen, [&] { root.EndlessCoopResultScreen->Show(0); });
    ending(*root.GhostWinUI,
           [&]
           {
               root.GhostWinUI->ShowSubtitles();
               root.GhostWinUI->ShowContinue();
           });
    ending(*root.EndChapter2Panel, [&] { root.EndChapter2Panel->Show(); });
    ending(*root.EndChapter3Panel, [&] { root.EndChapter3Panel->Show(); });
    ending(*root.EndChapter4Panel, [&] { root.EndChapter4Panel->Show(); });
    PlayChallenge({.ChallengeID = "Sumo", .UseEndlessLevels = true});
    ending(*root.ChallengeCompleteScreen, [&] { root.ChallengeCompleteScreen->Show(false); });
    ending(*root.WorkshopChallengeCompleteScreen, [&] { root.WorkshopChallengeCompleteScreen->Show(item, false); });
    ending(*root.ChallengePlaytestSuccessScreen, [&] { root.ChallengePlaytestSuccessScreen->Show(); });

    TheSession().Leave(); // otherwise there is nothing to search for
    EXPECT_TRUE(Game.RunUntil([] { return !TheSession().IsRunning(); }));
    look("MultiplayerConnectingScreen",
         [&]
         {
             MultiplayerMatchmakingManager::Instance()->FindAndJoinMatch(
                 {.GameType = GameRequestType::RandomEndlessCoop});
             EXPECT_TRUE(Game.RunUntil([&] { return Game.Shows("MultiplayerConnectingScreen/Error"); }));
         });
    root.MultiplayerConnectingScreen->Hide();
    look("MultiplayerInviteCodeUI", [&] { root.MultiplayerInviteCodeUI->ShowWithCode("AB12", false); });
    root.MultiplayerInviteCodeUI->Hide();
    look("ServerDisconnectedScreen", [&] { root.ServerDisconnectedScreen->Show(); });
    const BanOrWarningMessage ban{.PlayerAction = "Insults",
                                  .GameMode = GameMode::BattleRoyale,
                                  .NumDays = 28,
                                  .BanDateTime = "2027-09-28T00:00:00Z"};
    look("ServerDisconnectedScreen",
         [&] { root.ServerDisconnectedScreen->Reason->Text = ban.GetTranslatedBanMessage(); });
    EXPECT_EQ(Game.Errors, std::vector<std::string>());
}

TEST_P(ScreensAt, EachUpgradeFindsRoomForItsExplanation)
{
    Game.Kept<Screen>() = {GetParam().first, GetParam().second};
    GameUIRoot& root = Game.Root();
    Game.BeginRun();
    root.CoopUpgradeTimerUI->Self().SetActive(true);
    root.CoopUpgradeTimerUI->SetEnabled(false); // otherwise it hides, because there is no co-op run
    for (const char* caption : {"coopBeginsIn", "coopUpgradeTime"})
        look("CoopUpgradeTimerUI", [&] { root.CoopUpgradeTimerUI->Caption->ChangeIDAndTryLocalize(caption); });
    root.CoopUpgradeTimerUI->Self().SetActive(false);

    root.UpgradeUI->Show();
    settle(1);
    for (const Ref<UpgradeUIIcon>& icon : root.UpgradeUI->GetIcons())
        look(root.UpgradeUI->UpgradeTooltip->Name(), [&] { root.UpgradeUI->UpgradeTooltip->Show(*icon); });
    EXPECT_EQ(Game.Errors, std::vector<std::string>());
}

TEST_P(ScreensAt, PlayersOfOthersHaveRoomForTheirNames)
{
    Game.Kept<Screen>() = {GetParam().first, GetParam().second};
    GameUIRoot& root = Game.Root();
    settle(1);
    BackendOfTest backend;
    std::string blocked;
    const char* names[] = {
        "Maximiliane Featherstone", "Ida", "<size=90>Bo</size>", "Cornelius-the-Third", "李小龙", "Ada", "X", "Ben"};
    for (int i = 0; i < 13; ++i)
        blocked += Format(R"({0}{\"PlayfabId\":\"{1}\",\"DisplayName\":\"{2}\"})", i ? "," : "", i, names[i % 8]);
    backend.Answers = {{"LoginWithSteam", R"({"PlayFabId":"me","SessionTicket":"t"})"},
                       {"GetUserData", R"({"Data":{"BlockList":{"Value":"{\"BlockList\":[)" + blocked + R"(]}"}}})"}};
    root.SettingsMenu->Show();
    root.SettingsMenu->OnManageBlockedPlayersButtonClicked();
    look("BlockListSettingsUI");
    ASSERT_TRUE(backend.ServeUntil(Game, [&] { return Game.Shows("BlockListSettingsUI/Row 1"); }));
    look("BlockListSettingsUI");
    press("BlockListSettingsUI/Next");
    look("BlockListSettingsUI");
    press("BlockListSettingsUI/Row 3/Blocked");
    look("MessageMenu");
    Game.Strike(Key::Escape);
    Game.Strike(Key::Escape);
    Game.Strike(Key::Escape);
    root.SteamInitFailedDialog->Show();
    look("SteamInitFailedDialog");
    root.SteamInitFailedDialog->Hide();

    const std::shared_ptr<LocalNetwork> network = LocalNetwork::Make();
    GameFlowManager::Instance()->StartConnectingToMultiplayerGame(GameMode::BattleRoyale);
    TheSession().StartServer(network->Server(), "here");
    Game.Frames(2);
    for (const char* name : names)
    {
        PlayerInfoState& record =
            *TheSession().Instantiate(EntityTemplateTable::PlayerInfoState).Find<MultiplayerPlayerInfoState>()->State();
        record.PlayFabID = std::string("id of ") + name, record.DisplayName = name;
    }
    Game.Frames(3);
    root.EscMenu->Show();
    look("EscMenu");
    press("EscMenu/Players/MatchPlayer/Options");
    settle(1);
    look("EscMenu");
    press("EscMenu/Players/MatchPlayer/Report");
    look("EscMenu/Menu/Report", [&] { root.EscMenu->ReportUserMenu->Show("Maximiliane Featherstone", "x", {}); });
    EXPECT_EQ(Game.Errors, std::vector<std::string>());
}

TEST_P(ScreensAt, ViewersHaveRoomForTheirBets)
{
    Game.Kept<Screen>() = {GetParam().first, GetParam().second};
    GameUIRoot& root = Game.Root();
    settle(1);
    GameFlowManager::Instance()->StartTwitchModeGame();
    ASSERT_TRUE(Game.RunUntil([] { return CharacterTracker::Instance()->GetPlayerRobot() != nullptr; }, 60));
    Game.RunFor(1);
    TwitchBettingManager& bets = *TwitchBettingManager::Instance();
    look("TwitchSidePanels");
    int amount = std::numeric_limits<int>::max();
    for (const char* kind : {"fleetanalysisbot4", "vozadizara7000", "sword1", "arena", "jetpackhammer", "bow1"})
        bets.IncreaseBetOnCharacterID("Bo", kind, amount), amount /= 40;
    for (const DifficultyTier tier : {DifficultyTier::Bronze, DifficultyTier::Titanium, DifficultyTier::Insanium})
        bets.IncreaseBetOnGameOverTier("Bo", tier, 25 * static_cast<int>(tier));
    DispatchEvent(GlobalEvents::LevelDefeated);
    TimeManager::Instance()->OnGamePaused(); // the viewers go on
    Game.RunFor(0.5);                        // new entries appear with a jump
    look("TwitchSidePanels");
    bets.IncreaseBetOnGameOverTier("Bo", DifficultyTier::Gold, 500);
    Game.RunFor(0.5);
    look("TwitchSidePanels");
    TimeManager::Instance()->OnGameUnPaused();

    const char* viewer = "<size=90>maximilianefe";
    look("TwitchCloneCreatedUI", [&] { root.TwitchCloneCreatedUI->Show(viewer, 3, 5); });
    root.TwitchCloneCreatedUI->Hide();
    const auto level = std::make_shared<SteamWorkshopItem>();
    level->Title = "The Tower of the Seven Hundred Saw Blades";
    TwitchWorkshopSuggestionManager::Instance()->AddSuggestion({viewer, level});
    settle(0.5f);
    look("TwitchWorkshopSuggestionUI");
    root.TwitchWorkshopSuggestionUI->Hide();
    ArenaLiftManager::Instance()->SetToUpgradeRoom();
    root.TwitchSkipCurrentLevelHint->refreshVisibility();
    look("TwitchSkipCurrentLevelHint");
    look("TwitchModeSidebar");
    for (const EnemyType kind : {EnemyType::Swordsman1, EnemyType::Hammer2, EnemyType::Bowman2_Stationary,
                                 EnemyType::FleetAnalysisBot4, EnemyType::FireRaptor, EnemyType::JetpackSpear2})
        EnemyFactory::Instance()->SpawnEnemy(kind, {static_cast<float>(kind) - 20, 0.1f, 0}, {});
    settle(0.3f);
    look("TwitchEnemyVoteUI",
         [&]
         {
             root.TwitchEnemyVoteUI->Show();
             for (int i = 0; i < 30; ++i)
                 TwitchChatClient::Instance()->Deliver({.UserName = viewer + std::to_string(i), .PlainText = "A"});
             Game.RunFor(1); // until they have flown there
         });
    root.TwitchEnemyVoteUI->OnContinueButtonClicked();
    root.TwitchSkipCurrentLevelHint->Hide();
    root.TwitchModeSidebar->Hide();

    std::vector<TwitchBet> winners;
    for (const char* name : {"an_extraordinary_long_one", "<size=90>Bo</size>", "cornelius_the_third", "李小龙"})
        winners.push_back({name, 12'000 >> winners.size()});
    const HighScoreData run{12, {"Ida", "Featherstonehaugh"}};
    for (TwitchBetWinUI* screen : {root.TwitchKillerBetWinUI.Get(), root.TwitchGameOverBetWinUI.Get()})
    {
        look(screen->Name(),
             [&]
             {
                 if (screen == root.TwitchGameOverBetWinUI)
                     root.EndlessResultScreen->Show(run, 0);
                 screen->Show(winners, "fleetanalysisbot4", std::numeric_limits<int>::max());
                 for (int i = 0; i < 7; ++i)
                     settle(0.25f);
             });
        screen->Hide();
    }
    // Viewers also buy a clone when the streamer has just fallen.
    root.TwitchKillerBetWinUI->Show(winners, "sword1", 50);
    root.TwitchCloneCreatedUI->Show(viewer, 5, 5);
    settle(0.3f);
    const Rect both = common(Game.Element("TwitchKillerBetWinUI/Plate").Find<Rectangle>()->OnScreen(),
                             Game.Element("TwitchCloneCreatedUI").Find<Rectangle>()->OnScreen());
    EXPECT_TRUE(both.Width <= 0 || both.Height <= 0) << "nobody can read who has won";
    EXPECT_EQ(Game.Errors, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Layout, ScreensAt,
                         testing::Values(std::pair{1280, 720}, std::pair{1024, 768}, std::pair{2340, 1080}),
                         [](const auto& run) { return "Width" + std::to_string(run.param.first); });

} // namespace tarnwick
