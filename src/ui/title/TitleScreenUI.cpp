#include "ui/title/TitleScreenUI.h"

#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameFlowManager.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/LevelManager.h"
#include "flow/SimpleAchievementEvent.h"
#include "net/schema/ConnectProtocolToken.h"
#include "online/GameRequest.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "twitch/VersionNumberManager.h"
#include "ui/GameUIRoot.h"
#include "ui/achievements/AchievementProgressUI.h"
#include "ui/community/SocialButtonPanel.h"
#include "ui/editor/ChallengeSelectionUI.h"
#include "ui/menus/MessageMenu.h"
#include "ui/online/DuelInviteMenu.h"
#include "ui/online/SteamInitFailedDialog.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/story/CreditsCrawlAnimation.h"
#include "ui/story/StoryModeChapterSelect.h"
#include "ui/title/CreditsUI.h"
#include "ui/title/GameModeSelectScreen.h"
#include "ui/twitch/NewVersionPanel.h"
#include "ui/twitch/TwitchSetupScreen.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
using TitleButton = void (TitleScreenUI::*)();

Routine pressOnceLevelIsThere(TitleScreenUI& title, TitleButton button)
{
    while (LevelManager::Instance()->IsSpawningCurrentLevel())
        co_await NextFrame();
    if (title.RootButtonsContainerBG->IsActive()) // otherwise, the player has opened something else meanwhile
        (title.*button)();
}

/// Returns true while a level is being spawned, for example after a click on the logo. The button then takes effect
/// once the level is there.
bool mustWaitForLevel(TitleScreenUI& title, TitleButton button)
{
    const bool mustWait = LevelManager::Instance()->IsSpawningCurrentLevel();
    if (mustWait)
        title.Start(pressOnceLevelIsThere(title, button));
    return mustWait;
}
} // namespace

void TitleScreenUI::Describe(TypeOf<TitleScreenUI>& type)
{
    using T = TitleScreenUI;
    type.Field("TitleScreenLanguageOverride", &T::TitleScreenLanguageOverride);
    type.Field("RootButtonsContainer", &T::RootButtonsContainer);
    type.Field("RootButtonsContainerBG", &T::RootButtonsContainerBG);
    type.Field("FirstSelectedButton", &T::FirstSelectedButton);
    type.Field("FirstSelectedButtonDemo", &T::FirstSelectedButtonDemo);
    type.Field("canvasGroup", &T::canvasGroup);
    type.Field("VersionLabel", &T::VersionLabel);
    type.Field("LanguageButton", &T::LanguageButton);
    type.Field("AchievementProgressFill", &T::AchievementProgressFill);
    type.Field("AchievementProgressLabel", &T::AchievementProgressLabel);
    type.Field("FirstTimeHint", &T::FirstTimeHint);
    type.Field("NewAchievementHint", &T::NewAchievementHint);
    type.Field("ExperimentalBranchDisplay", &T::ExperimentalBranchDisplay);
    type.Field("TitleScreenMessagePanel", &T::TitleScreenMessagePanel);
    type.Field("XboxGamerInfo", &T::XboxGamerInfo);
    type.Field("NewVersionPanel", &T::NewVersionPanel);
    type.Field("SocialButtonPanel", &T::SocialButtonPanel);
    type.Field("SingleplayerModeSelectScreen", &T::SingleplayerModeSelectScreen);
    type.Field("MultiplayerModeSelectScreen", &T::MultiplayerModeSelectScreen);
    type.Field("BannedOverlay", &T::BannedOverlay);
    type.Field("CreditsUI", &T::CreditsUI);
    type.Field("ChallengeSeclectionUI", &T::ChallengeSeclectionUI);
    type.Field("ChapterSelectUI", &T::ChapterSelectUI);
    type.Field("TwitchSetupScreen", &T::TwitchSetupScreen);
    type.Field("DuelInviteMenu", &T::DuelInviteMenu);
    type.Field("BattleRoyaleMenu", &T::BattleRoyaleMenu);
    type.Field("EndlessCoopInviteMenu", &T::EndlessCoopInviteMenu);
    type.Field("CoopChallengesInviteMenu", &T::CoopChallengesInviteMenu);
    type.Method("OnPlaySingleplayerButtonClicked", &T::OnPlaySingleplayerButtonClicked);
    type.Method("OnMultiplayerButtonClicked", &T::OnMultiplayerButtonClicked);
    type.Method("OnDemoButtonClicked", &T::OnDemoButtonClicked);
    type.Method("OnLevelEditorButtonClicked", &T::OnLevelEditorButtonClicked);
    type.Method("OnCloseModeSelectButtonClicked", &T::OnCloseModeSelectButtonClicked);
    type.Method("OnOptionsButtonClicked", &T::OnOptionsButtonClicked);
    type.Method("OnLanguageButtonClicked", &T::OnLanguageButtonClicked);
    type.Method("OnAchievementsButtonClicked", &T::OnAchievementsButtonClicked);
    type.Method("OnCreditsButtonClicked", &T::OnCreditsButtonClicked);
    type.Method("OnAboutButtonClicked", &T::OnAboutButtonClicked);
    type.Method("OnExitButtonClicked", &T::OnExitButtonClicked);
    type.Method("OnBrassmothLogoClicked", &T::OnBrassmothLogoClicked);
    type.Method("OnPlayStoryButtonClicked", &T::OnPlayStoryButtonClicked);
    type.Method("OnPlayEndlessButtonClicked", &T::OnPlayEndlessButtonClicked);
    type.Method("OnChallengeButtonClicked", &T::OnChallengeButtonClicked);
    type.Method("OnTwitchModeButtonClicked", &T::OnTwitchModeButtonClicked);
    type.Method("OnPlayRandomDuelButtonClicked", &T::OnPlayRandomDuelButtonClicked);
    type.Method("OnDuelInviteMenuClicked", &T::OnDuelInviteMenuClicked);
    type.Method("OnPlayBattleRoyaleButtonClicked", &T::OnPlayBattleRoyaleButtonClicked);
    type.Method("OnPlayCoopButtonClicked", &T::OnPlayCoopButtonClicked);
    type.Method("OnPlayCoopChallengesButtonClicked", &T::OnPlayCoopChallengesButtonClicked);
    type.Method("OnButtonIntroAnimationFinished", &T::OnButtonIntroAnimationFinished).ClipsMayCall();
}

void TitleScreenUI::OnCreated()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::AchievementCompleted, this, &TitleScreenUI::refreshAchievementButton);
    events.AddEventListener(GlobalEvents::UILanguageChanged, this, &TitleScreenUI::refreshLanguageButtonImage);
    events.AddEventListener(GlobalEvents::PlayfabTitleDataDownloaded, this, &TitleScreenUI::showSocialButtonPanel);
}

void TitleScreenUI::Show()
{
    Self().SetActive(true);
    App::Current().Get<Interface>().IgnorePresses(0); // there is no fight here whose key presses could hit a button
    canvasGroup->Interactable = true;
    if (!TitleScreenLanguageOverride.empty())
        LocalizationManager::Instance()->SetCurrentLanguage(TitleScreenLanguageOverride);

    CreditsUI->Hide();
    NewVersionPanel->Hide();
    if (GameVersionManager::IsItchBuild())
        NewVersionPanel->ShowIfNewerVersion();
    ChapterSelectUI->Hide();
    ChallengeSeclectionUI->Hide();
    TwitchSetupScreen->Hide();
    MultiplayerModeSelectScreen->Hide();
    SingleplayerModeSelectScreen->Hide();
    while (tarnwick::DuelInviteMenu* menu = OpenInviteMenu())
        menu->Hide();
    FirstTimeHint->SetActive(false);
    NewAchievementHint->SetActive(false);

    PlayMenuSound("BrassmothRiser");
    setLogoAndRootButtonsVisible(true);
    refreshLanguageButtonImage();
    if (!GameVersionManager::IsConsoleBuild())
        SocialButtonPanel->HideOnStartup();
}

void TitleScreenUI::showSocialButtonPanel()
{
    if (!GameVersionManager::IsConsoleBuild() && IsOpen())
        SocialButtonPanel->ShowAndSelectFirstButton();
}

DuelInviteMenu* TitleScreenUI::OpenInviteMenu() const
{
    for (const auto* menu : {&BattleRoyaleMenu, &DuelInviteMenu, &CoopChallengesInviteMenu, &EndlessCoopInviteMenu})
        if ((*menu)->IsOpen())
            return *menu;
    return nullptr;
}

void TitleScreenUI::setLogoAndRootButtonsVisible(bool visible)
{
    const ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    const bool isExperimental = branch && branch->IsExperimentalBranch,
               isConsole = GameVersionManager::IsConsoleBuild();
    RootButtonsContainerBG->SetActive(visible);
    SocialButtonPanel->Self().SetActive(visible && !isConsole);
    TitleScreenMessagePanel->SetActive(visible && !isConsole && !isExperimental);
    XboxGamerInfo->SetActive(visible && GameVersionManager::IsXboxOneBuild());
    ExperimentalBranchDisplay->SetActive(visible && isExperimental);
    if (ArenaCameraManager* cameras = ArenaCameraManager::Instance())
        cameras->SetTitleScreenLogoVisible(visible);
    refreshAchievementButton();
    if (visible)
        SelectFirstButton();
}

void TitleScreenUI::refreshAchievementButton()
{
    const GameplayAchievementManager& achievements = *GameplayAchievementManager::Instance();
    ShowFraction(achievements.GetFractionOfAchievementsCompleted(), *AchievementProgressFill,
                 *AchievementProgressLabel);
    if (_hasButtonIntroAnimationFinished)
        NewAchievementHint->SetActive(achievements.HasNewAchievements());
}

/// Also refreshes the version, whose text depends on the language.
void TitleScreenUI::refreshLanguageButtonImage()
{
    LanguageButton->Sprite = LocalizationManager::Instance()->GetCurrentFlagImage();
    VersionLabel->Text = VersionNumberManager::Instance()->GetUserFacingVersionDescription();
}

void TitleScreenUI::SelectFirstButton()
{
    if (GameUIRoot::Instance()->SteamInitFailedDialog->IsOpen())
        return;
    FocusOn(GameVersionManager::IsDemoVersion() ? FirstSelectedButtonDemo : FirstSelectedButton);
    GameFlowManager::OnTitleScreenInitializeFinished()();
}

void TitleScreenUI::SelectFirstButtonAfterDelay() { Start(selectFirstButtonLater()); }

Routine TitleScreenUI::selectFirstButtonLater()
{
    for (int frame = 0; frame < 9; ++frame)
        co_await EndOfFrame();
    SelectFirstButton();
}

void TitleScreenUI::HideEverythingUntilObjectIsDisabled(Object& target)
{
    setLogoAndRootButtonsVisible(false);
    Start(blockInputsUntilObjectIsDisabled(target));
}

Routine TitleScreenUI::blockInputsUntilObjectIsDisabled(Ref<Object> objectToWaitFor)
{
    canvasGroup->Interactable = false;
    co_await UntilInactive(objectToWaitFor);
    canvasGroup->Interactable = true;
    setLogoAndRootButtonsVisible(true);
}

void TitleScreenUI::SetSinglePlayerModeSelectButtonsVisibile(bool visible)
{
    SingleplayerModeSelectScreen->SetMainScreenVisible(visible);
}

void TitleScreenUI::SetMultiplayerPlayerModeSelectButtonsVisibile(bool visible)
{
    MultiplayerModeSelectScreen->SetMainScreenVisible(visible);
}

// Buttons.

void TitleScreenUI::OnPlaySingleplayerButtonClicked()
{
    if (mustWaitForLevel(*this, &TitleScreenUI::OnPlaySingleplayerButtonClicked))
        return;
    setLogoAndRootButtonsVisible(false);
    SingleplayerModeSelectScreen->Show();
}

void TitleScreenUI::OnMultiplayerButtonClicked()
{
    if (mustWaitForLevel(*this, &TitleScreenUI::OnMultiplayerButtonClicked))
        return;
    setLogoAndRootButtonsVisible(false);
    ShowMultiplayerWindow(true);
}

void TitleScreenUI::ShowMultiplayerWindow(bool show)
{
    if (!show)
        return;
    MultiplayerModeSelectScreen->Show();
    const bool isBanned = MultiplayerLoginManager::Instance()->IsBanned();
    if (isBanned)
        MultiplayerModeSelectScreen->SetMainScreenVisible(false);
    BannedOverlay->SetActive(isBanned);
}

void TitleScreenUI::OnDemoButtonClicked()
{
    if (!mustWaitForLevel(*this, &TitleScreenUI::OnDemoButtonClicked))
        GameFlowManager::Instance()->StartStoryModeGame(false);
}

void TitleScreenUI::OnLevelEditorButtonClicked()
{
    if (mustWaitForLevel(*this, &TitleScreenUI::OnLevelEditorButtonClicked))
        return;
    GameFlowManager::Instance()->StartLevelEditorMode();
    if (App::Current().Get<Input>().MouseFollowsTouch())
        GameUIRoot::Instance()->MessageMenu->Show(
            {.Title = Translated("Level Editor"), .Description = Translated("editorNeedsMouse")});
}

void TitleScreenUI::OnCloseModeSelectButtonClicked()
{
    setLogoAndRootButtonsVisible(true);
    SingleplayerModeSelectScreen->Hide();
    MultiplayerModeSelectScreen->Hide();
    BannedOverlay->SetActive(false);
    MultiplayerMatchmakingManager::Instance()->CancelQuickJoinMatch();
}

void TitleScreenUI::OnOptionsButtonClicked()
{
    SettingsMenu& settings = *GameUIRoot::Instance()->SettingsMenu;
    HideEverythingUntilObjectIsDisabled(settings.Self());
    settings.Show();
}

void TitleScreenUI::OnLanguageButtonClicked()
{
    OnOptionsButtonClicked();
    GameUIRoot::Instance()->SettingsMenu->ShowContentsForLanguageTab();
}

void TitleScreenUI::OnAchievementsButtonClicked()
{
    AchievementProgressUI& achievements = *GameUIRoot::Instance()->AchievementProgressUI;
    HideEverythingUntilObjectIsDisabled(achievements.Self());
    achievements.Show();
}

void TitleScreenUI::OnCreditsButtonClicked()
{
    CreditsCrawlAnimation& crawl = *GameUIRoot::Instance()->CreditsCrawl;
    HideEverythingUntilObjectIsDisabled(crawl.Self());
    crawl.Show();
}

void TitleScreenUI::OnAboutButtonClicked()
{
    HideEverythingUntilObjectIsDisabled(CreditsUI->Self());
    CreditsUI->Show();
}

void TitleScreenUI::OnExitButtonClicked() { QuitGame(); }

void TitleScreenUI::OnBrassmothLogoClicked()
{
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::SimpleAchivementEvent,
                                             SimpleAchievementEvent::ClickedBrassmothLogo);
    GameFlowManager::Instance()->SwapOutTitleScreenLevel();
}

// Cards.

void TitleScreenUI::OnPlayStoryButtonClicked()
{
    ChapterSelectUI->Show();
    SetSinglePlayerModeSelectButtonsVisibile(false);
}

void TitleScreenUI::OnPlayEndlessButtonClicked() { GameFlowManager::Instance()->StartEndlessModeGame(); }

void TitleScreenUI::OnChallengeButtonClicked()
{
    ChallengeSeclectionUI->Show();
    SetSinglePlayerModeSelectButtonsVisibile(false);
}

void TitleScreenUI::OnTwitchModeButtonClicked()
{
    TwitchSetupScreen->Show();
    SetSinglePlayerModeSelectButtonsVisibile(false);
}

void TitleScreenUI::OnPlayRandomDuelButtonClicked()
{
    MultiplayerMatchmakingManager::Instance()->FindAndJoinMatch(GameRequest{.GameType = GameRequestType::RandomDuel});
}

void TitleScreenUI::showInviteMenu(tarnwick::DuelInviteMenu& menu)
{
    menu.Show();
    SetMultiplayerPlayerModeSelectButtonsVisibile(false);
}

void TitleScreenUI::OnDuelInviteMenuClicked() { showInviteMenu(*DuelInviteMenu); }

void TitleScreenUI::OnPlayBattleRoyaleButtonClicked() { showInviteMenu(*BattleRoyaleMenu); }

void TitleScreenUI::OnPlayCoopButtonClicked() { showInviteMenu(*EndlessCoopInviteMenu); }

void TitleScreenUI::OnPlayCoopChallengesButtonClicked() { showInviteMenu(*CoopChallengesInviteMenu); }

// Clips.

void TitleScreenUI::OnButtonIntroAnimationFinished()
{
    _hasButtonIntroAnimationFinished = true;
    refreshAchievementButton();
}

void TitleScreenUI::PlayExplosionAudio()
{
    constexpr float besideMusic = 0.3f;
    const AudioLibrary* library = AudioLibrary::Instance();
    if (!library || library->MortarExplosion.empty())
        return;
    if (WorldAudioSource* sound = AudioManager::Instance()->PlayClipGlobal(library->MortarExplosion.front()))
        sound->SetVolume(besideMusic);
}

void TitleScreenUI::PlayBrassmothAudio() { PlayMenuSound("BrassmothIntro"); }

} // namespace tarnwick
