/*
 * Registers the game's UI classes with an App, so that its type registry knows the panels, list
 * entries, labels and small helper behaviours that make up the interface. One function does all of
 * it: it first adds a theme record class to the app's resources, then fills the app's type
 * registry through a series of template calls, and finally hands the same registry to a separate
 * function for the mobile types. The class names are template arguments, so they are resolved at
 * compile time and every one of them must be declared by a header included here. The calls have no
 * conditions around them and share no state except the App passed in.
 */
#include "ui/GameUiTypes.h"

#include "core/input/navigation/GameUIThemeData.h"
#include "editor/LevelEditorUI.h"
#include "engine/world/App.h"
#include "ui/AnalyticsManager.h"
#include "ui/AndroidAdLib.h"
#include "ui/ErrorWindow.h"
#include "ui/GameUIRoot.h"
#include "ui/Main.h"
#include "ui/SaveDataResetDialog.h"
#include "ui/SaveIndicator.h"
#include "ui/UIManager.h"
#include "ui/achievements/AchievementProgressUI.h"
#include "ui/achievements/AchievementUIEntry.h"
#include "ui/community/DevStreamSocialPopout.h"
#include "ui/community/DevStreamTimeline.h"
#include "ui/community/DevStreamTimelineItem.h"
#include "ui/community/EarlyAccessNewsPanel.h"
#include "ui/community/SocialButtonPanel.h"
#include "ui/community/SocialSurveyPopout.h"
#include "ui/community/SocialTabButton.h"
#include "ui/community/SocialTabPopout.h"
#include "ui/community/SocialTikTokPopout.h"
#include "ui/community/TitleScreenMessagePanel.h"
#include "ui/community/TwitchDevLivePanel.h"
#include "ui/community/TwitchLiveNowUI.h"
#include "ui/community/TwitchStreamerInfoContainer.h"
#include "ui/community/WebImageLoader.h"
#include "ui/debug/DebugManager.h"
#include "ui/debug/DebugMenu.h"
#include "ui/editor/ChallengeCompleteScreen.h"
#include "ui/editor/ChallengeDisplay.h"
#include "ui/editor/ChallengePlaytestSuccessScreen.h"
#include "ui/editor/ChallengeSelectionUI.h"
#include "ui/editor/PlaytestSuccessScreen.h"
#include "ui/editor/PreviousAndNextWorkshopLevelDisplay.h"
#include "ui/editor/RateLastLevelUI.h"
#include "ui/editor/SpeechSequenceSelectorUI.h"
#include "ui/editor/WorkshopChallengeCompleteScreen.h"
#include "ui/editor/WorkshopChallengeDisplay.h"
#include "ui/editor/WorkshopItemDetailsDisplay.h"
#include "ui/hud/ChapterLoadingScreen.h"
#include "ui/hud/DifficultyShiftUI.h"
#include "ui/hud/LoadingScreen.h"
#include "ui/hud/PhotoModeControlsDisplay.h"
#include "ui/hud/TimeAttackUI.h"
#include "ui/match/BattleRoyaleResultScreen.h"
#include "ui/match/BattleRoyaleUI.h"
#include "ui/match/BattleRoyaleWinTrackingPanel.h"
#include "ui/match/CoopUpgradeTimerUI.h"
#include "ui/match/CurrentlySpectatingUI.h"
#include "ui/match/EmoteSelectionUI.h"
#include "ui/match/EmoteSelectionUIItem.h"
#include "ui/match/EmoteSettingsUI.h"
#include "ui/match/EnemyNameTag.h"
#include "ui/match/KillFeedItem.h"
#include "ui/match/KillFeedUI.h"
#include "ui/match/MatchNews.h"
#include "ui/match/Multiplayer1v1ResultScreen.h"
#include "ui/match/Multiplayer1v1UI.h"
#include "ui/match/MultiplayerPlayerInfoLabel.h"
#include "ui/match/MultiplayerPlayerInfoPanel.h"
#include "ui/match/MultiplayerPlayerList.h"
#include "ui/match/MultiplayerUpgradeCountdownLabel.h"
#include "ui/match/PlayerStatusPanel1v1.h"
#include "ui/match/WaitingNotice.h"
#include "ui/menus/ControllerEventImplementation.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/FeedbackOverlay.h"
#include "ui/menus/MessageMenu.h"
#include "ui/menus/TutorialOverlay.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/mobile/MobileTypes.h"
#include "ui/online/BlockListMultiplayerEntryUI.h"
#include "ui/online/BlockListMultiplayerUI.h"
#include "ui/online/BlockListSettingsUI.h"
#include "ui/online/BlockUserButton.h"
#include "ui/online/DuelInviteMenu.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/online/QuickJoinMenu.h"
#include "ui/online/ReportUserMenu.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include "ui/online/SteamInitFailedDialog.h"
#include "ui/online/custom/BattleRoyaleCustomGameSettingsPanel.h"
#include "ui/online/custom/BattleRoyaleWorkshopLevelDisplay.h"
#include "ui/online/custom/CustomGameSettingsPanels.h"
#include "ui/results/EndlessCoopResultScreen.h"
#include "ui/results/EndlessHighScoreDisplay.h"
#include "ui/results/EndlessResultScreen.h"
#include "ui/results/RoundInfoDisplay.h"
#include "ui/settings/ControlMapperUI.h"
#include "ui/settings/SettingsGroup.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/settings/SettingsMenuTabButton.h"
#include "ui/story/Chapter4BluescreenMessageUI.h"
#include "ui/story/Chapter5SpaceTutorialUI.h"
#include "ui/story/ChapterEnding.h"
#include "ui/story/ControllerActionGlyphTutorialPressTracker.h"
#include "ui/story/CreditsCrawlAnimation.h"
#include "ui/story/EndChapter2Panel.h"
#include "ui/story/EndChapter3Panel.h"
#include "ui/story/EndChapterPanel.h"
#include "ui/story/GhostWinUI.h"
#include "ui/story/StoryAllyNameTag.h"
#include "ui/story/StoryModeChapterSelect.h"
#include "ui/title/CreditsUI.h"
#include "ui/title/GameModeCardButton.h"
#include "ui/title/GameModeSelectScreen.h"
#include "ui/title/MultiplayerButtonController.h"
#include "ui/title/MultiplayerErrorPopupBubble.h"
#include "ui/title/PrivacyPolicyArrowShower.h"
#include "ui/title/SetVisibilityBasedOnMultiplayerInitialization.h"
#include "ui/title/TitleScreenLogoAnimator.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/twitch/CheerProgressPanel.h"
#include "ui/twitch/ExperimentalBranchInfoPanel.h"
#include "ui/twitch/NewVersionPanel.h"
#include "ui/twitch/TwitchBetAlternativeDisplay.h"
#include "ui/twitch/TwitchBetPoolDisplay.h"
#include "ui/twitch/TwitchBetPoolDisplayGroup.h"
#include "ui/twitch/TwitchBetWinUI.h"
#include "ui/twitch/TwitchCloneCreatedUI.h"
#include "ui/twitch/TwitchEnemiesPerRoundSlider.h"
#include "ui/twitch/TwitchEnemySettingsMenu.h"
#include "ui/twitch/TwitchEnemyVoteDisplay.h"
#include "ui/twitch/TwitchEnemyVoteUI.h"
#include "ui/twitch/TwitchLoginScreen.h"
#include "ui/twitch/TwitchModeSidebar.h"
#include "ui/twitch/TwitchRoundSpawnInfo.h"
#include "ui/twitch/TwitchSetupScreen.h"
#include "ui/twitch/TwitchSkipCurrentLevelHint.h"
#include "ui/twitch/TwitchUsernameDisplay.h"
#include "ui/twitch/TwitchWorkshopSuggestionUI.h"
#include "ui/widgets/BuildFlavourRules.h"
#include "ui/widgets/CastsShadowsToggle.h"
#include "ui/widgets/ControlsHintPanel.h"
#include "ui/widgets/CountdownPanel.h"
#include "ui/widgets/Foo.h"
#include "ui/widgets/LayoutHelpers.h"
#include "ui/widgets/Markers.h"
#include "ui/widgets/MessageButton.h"
#include "ui/widgets/PlatformIcon.h"
#include "ui/widgets/SimpleButton.h"
#include "ui/widgets/TextRenderer.h"
#include "ui/widgets/UIAnimations.h"
#include "ui/widgets/UIColorSwapper.h"
#include "ui/widgets/WebLinkButton.h"

namespace tarnwick
{

// To register another class, include its header and name it in one of the Add calls; at present no
// class is named twice in this function. A class is registered once however many panels are made
// from it: TutorialOverlay appears once below, although GameUIRoot has seven references of that
// type. Not every class that GameUIRoot refers to is in these lists: UpgradeUI, EnergyUI, CloneUI,
// CrosshairsUI and RewardPrompt are not among them. There is no guard against a second call, which
// would repeat every registration on the same app.
void AddGameUi(App& app)
{
    // GameUIThemeData is the one class here that goes to the app's resources as a record. It is
    // not in the type lists below, so moving it into one of them would register it in a different
    // place.
    app.Resources.AddRecords<GameUIThemeData>();
    // This must stay a reference. All the calls below, including the one to AddMobileTypes, have
    // to fill the app's own registry, and additions to a local copy would be gone when the
    // function returns.
    Types& types = app.Types;
    // These eight classes have their headers directly in ui/, not in one of its subfolders, which
    // is why no folder label stands above them. AndroidAdLib is listed without a platform
    // condition, so its header has to compile on every platform that builds this code.
    types.Add<AnalyticsManager, AndroidAdLib, ErrorWindow, GameUIRoot, Main, SaveDataResetDialog, SaveIndicator,
              UIManager>();
    // The headers in ui/twitch are spread over several calls: this one, the next one and the two
    // under the "twitch" label further down. Search all of them before adding a class from that
    // folder. TwitchBetPoolDisplay is registered once but serves two fields of GameUIRoot, one for
    // the killer bet and one for the game-over bet.
    types.Add<CheerProgressPanel, GameOverBetPoolDisplay, KillerBetPoolDisplay, TwitchBetAlternativeDisplay,
              TwitchBetPoolDisplay, TwitchBetPoolDisplayGroup, TwitchBetWinUsername, TwitchRoundSpawnInfo,
              ExperimentalBranchInfoPanel, ExperimentalBranchVersionController, LoadingBar, DelayLoadingScreenHiding>();
    // Both screens also come from ui/twitch. Add is called repeatedly on the same registry, so a
    // group can be split or merged without changing which classes are named.
    types.Add<TwitchLoginScreen, TwitchSetupScreen>();
    // achievements
    types.Add<AchievementProgressUI, AchievementUIEntry>();
    // debug
    types.Add<DebugManager, DebugMenu, DebugSphereManager>();
    // editor
    types.Add<ChallengeCompleteScreen, ChallengeDisplay, ChallengePlaytestSuccessScreen, ChallengeSelectionUI,
              LevelEditorUI, SpeechSequenceSelectorUI, PlaytestSuccessScreen, RateLastLevelUI,
              PreviousAndNextWorkshopLevelDisplay, WorkshopChallengeCompleteScreen, WorkshopChallengeDisplay,
              WorkshopItemDetailsDisplay>();
    // hud
    types.Add<ChapterLoadingScreen, DifficultyShiftUI, LoadingScreen, PhotoModeControlsDisplay, TimeAttackUI>();
    // match
    types
        .Add<BattleRoyaleResultScreen, BattleRoyaleWinTrackingPanel, BattleRoyaleWorkshopLevelDisplay, WebLinkButton>();
    // Eight of these eleven classes are panels that GameUIRoot refers to by name.
    // EmoteSelectionUIItem, Multiplayer1v1ResultScreen and PlayerStatusPanel1v1 have no field
    // there, but they are registered in the same way.
    types.Add<BattleRoyaleUI, CoopUpgradeTimerUI, CurrentlySpectatingUI, EmoteSelectionUI, EmoteSelectionUIItem,
              EmoteSettingsUI, KillFeedUI, Multiplayer1v1ResultScreen, Multiplayer1v1UI, MultiplayerPlayerList,
              PlayerStatusPanel1v1>();
    // None of these classes has a field in GameUIRoot. The CoopWaiting field there is a plain
    // Object reference, so its declaration does not lead to any particular class in this list.
    types.Add<EnemyNameTag, KillFeedItem, MatchNews, MultiplayerPlayerInfoItem, MultiplayerPlayerInfoLabel,
              MultiplayerPlayerInfoPanel, MultiplayerUpgradeCountdownLabel, WaitingNotice>();
    // menus
    types.Add<ControllerEventImplementation, EscMenu, FeedbackOverlay, MessageMenu, TutorialOverlay, WinLoseDialog>();
    // online
    types
        .Add<BlockListMultiplayerEntryUI, BlockListMultiplayerUI, BlockListSettingsEntryUI, BlockListSettingsUI,
             BlockUserButton, DuelInviteMenu, InvitedFriendsLabel, MultiplayerConnectingScreen, MultiplayerInviteCodeUI,
             QuickJoinMenu, ReportUserMenu, ServerDisconnectedScreen, SteamInitFailedDialog>();
    // The labels follow the header folders only roughly. These settings panels belong with
    // ui/online/custom, but BattleRoyaleWorkshopLevelDisplay, whose header is in that folder too,
    // is registered in the match group above.
    types.Add<BattleRoyaleCustomGameSettingsPanel, CoopChallengesCustomGameSettingsPanel,
              Multiplayer1v1CustomGameSettingsPanel, MultiplayerCoopCustomGameSettingsPanel>();
    // results
    types.Add<EndlessCoopResultScreen, EndlessHighScoreDisplay, EndlessResultScreen, RoundInfoDisplay>();
    // settings
    types.Add<ControlMapperUI, SettingsControllerTabNavigationSetter, SettingsGroup, SettingsItemsVisibilityController,
              SettingsMenu, SettingsMenuTabButton, SettingsVerticalGroup>();
    // story
    types.Add<Chapter4BluescreenMessageUI, ChapterEnding, CreditsCrawlAnimation, EndChapter2Panel, EndChapter3Panel,
              EndChapterPanel, GhostWinUI, StoryAllyNameTag, StoryModeChapterSelect, Chapter5SpaceTutorialUI,
              ControllerActionGlyphTutorialPressTracker>();
    // title
    types.Add<CreditsUI, GameModeCardButton, GameModeSelectScreen, MultiplayerButtonController,
              MultiplayerErrorPopupBubble, PrivacyPolicyArrowShower, SetVisibilityBasedOnMultiplayerInitialization,
              TitleScreenLogoAnimator, TitleScreenUI>();
    // twitch
    types.Add<TwitchEnemyVoteUI, TwitchEnemyVoteDisplay, TwitchUsernameDisplay>();
    // Each name has to match its class declaration letter for letter, including
    // TwitchEnemySettingDiplay. Changing the spelling here alone stops the build, so rename the
    // class and this entry together. TwitchBetWinUI is another class with one registration and two
    // fields in GameUIRoot.
    types.Add<TwitchEnemiesPerRoundSlider, TwitchEnemySettingDiplay, NewVersionPanel, TwitchEnemySettingsMenu,
              TwitchBetWinUI, TwitchCloneCreatedUI, TwitchModeSidebar, TwitchSkipCurrentLevelHint,
              TwitchWorkshopSuggestionUI>();
    // community
    types.Add<SocialButtonPanel, SocialTabButton, SocialTabPopout, SocialSurveyPopout, SocialTikTokPopout,
              TwitchLiveNowUI, TwitchStreamerInfoContainer, DevStreamSocialPopout, DevStreamTimeline,
              DevStreamTimelineItem, TwitchDevLivePanel, TwitchDevLiveInstantiator, EarlyAccessNewsPanel,
              EarlyAccessNewsButton, TitleScreenMessagePanel, WebImageLoader, WebLinkButtonWithSimpleAchievement>();
    // widgets
    types.Add<AnimatorBoolSaver, CastsShadowsToggle, ChangeTextIfGameVersion, ChangeUIPositionIfConsoleVersion,
              ControlsHintPanel, CountdownPanel, DestroyOnSelectedPlaftorm, DisableForScaleRatios, DivideScaleByParent,
              FallingUIElement, Foo, GamePanel, HideIfGameVersion, HideIfMainCameraActive, HideIfNotInEditor,
              HideIfSteamNotInitialized, ImageSpriteAnimation, LayoutCopyBiggestHeight, LineByLineTextWriter,
              MessageButton, PlatformIcon, ShowIfGameVersion, ShowIfPS4Region, SimpleButton, SimpleSpriteButton,
              TextRenderer, TimedTextSwapper, UIColorSwapper, UISelectionColorSwapper>();
    // No header included above is named after any of these four classes, so their declarations
    // arrive through headers with other names. Take care when removing an include that looks
    // unused, because this line may depend on it. CameModeSelectScreen is a separate class from
    // GameModeSelectScreen, which is registered in the title group; the two entries are not
    // duplicates.
    types.Add<CameModeSelectScreen, ColorSelectionPanel, DropDownPausedFixer, SettingsGridGroup>();
    // No class is named here from ui/mobile; that part is delegated to this function, which
    // receives the same registry. The call is unconditional, so it is made on desktop and console
    // builds of this code as well.
    AddMobileTypes(types);
}

} // namespace tarnwick
