#pragma once

#include "core/foundation/Overlays.h"
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class AchievementProgressUI;
class BattleRoyaleUI;
class BlockListSettingsUI;
class ChallengeCompleteScreen;
class ChallengePlaytestSuccessScreen;
class Chapter4BluescreenMessageUI;
class ChapterLoadingScreen;
class CheerProgressPanel;
class CloneUI;
class ControlMapperUI;
class CoopUpgradeTimerUI;
class CreditsCrawlAnimation;
class CrosshairsUI;
class CurrentlySpectatingUI;
class DebugMenu;
class DevStreamTimeline;
class DifficultyShiftUI;
class EmoteSelectionUI;
class EmoteSettingsUI;
class EndChapter2Panel;
class EndChapter3Panel;
class EndChapterPanel;
class EndlessCoopResultScreen;
class EndlessResultScreen;
class EnergyUI;
class ErrorWindow;
class EscMenu;
class GamePanel;
class GhostWinUI;
class KillFeedUI;
class LevelEditorUI;
class LoadingScreen;
class MessageMenu;
class Multiplayer1v1UI;
class MultiplayerConnectingScreen;
class MultiplayerInviteCodeUI;
class MultiplayerPlayerList;
class PhotoModeControlsDisplay;
class PlaytestSuccessScreen;
class RateLastLevelUI;
class RewardPrompt;
class SaveDataResetDialog;
class SaveIndicator;
class ServerDisconnectedScreen;
class SettingsMenu;
class SteamInitFailedDialog;
class TimeAttackUI;
class TitleScreenUI;
class TutorialOverlay;
class TwitchBetPoolDisplay;
class TwitchBetWinUI;
class TwitchCloneCreatedUI;
class TwitchEnemySettingsMenu;
class TwitchEnemyVoteUI;
class TwitchModeSidebar;
class TwitchRoundSpawnInfo;
class TwitchSkipCurrentLevelHint;
class TwitchWorkshopSuggestionUI;
class UpgradeUI;
class WinLoseDialog;
class WorkshopChallengeCompleteScreen;
struct BackPress;

/// Owns the panels of the gameplay scene. It knows which ones are open: it hands a press of "cancel" or "pause" to the
/// topmost, opens the pause menu if none takes it, and shows the pointer while one of them needs it. What a panel needs
/// and how it closes, the panel says itself; see GamePanel.
///
/// Every panel stands in data/panels/GameUIRoot.template, the later the higher. These fields are for those that the
/// rest of the game uses by name, and are never null.
class GameUIRoot : public Singleton<GameUIRoot, Overlays>
{
public:
    // Menus.
    Ref<tarnwick::TitleScreenUI> TitleScreenUI;
    Ref<tarnwick::EscMenu> EscMenu;
    Ref<tarnwick::SettingsMenu> SettingsMenu;
    Ref<tarnwick::ControlMapperUI> ControlMapperUI;
    Ref<tarnwick::DebugMenu> DebugMenu;
    Ref<tarnwick::AchievementProgressUI> AchievementProgressUI;

    // Messages. `EulaMenu` is the licence that one console shows before the title screen.
    Ref<tarnwick::MessageMenu> MessageMenu, EulaMenu;
    Ref<tarnwick::ErrorWindow> ErrorWindow;
    Ref<tarnwick::SaveDataResetDialog> SaveDataResetDialog;
    Ref<tarnwick::SaveIndicator> SaveIndicator;
    Ref<Object> CannotSaveNotice;
    Ref<tarnwick::RewardPrompt> RewardPrompt;

    // The run.
    Ref<tarnwick::UpgradeUI> UpgradeUI;
    Ref<tarnwick::EnergyUI> EnergyUI;
    Ref<tarnwick::CloneUI> CloneUI;
    Ref<tarnwick::CrosshairsUI> CrosshairsUI;
    Ref<tarnwick::DifficultyShiftUI> DifficultyShiftUI;
    Ref<tarnwick::LoadingScreen> LoadingScreen;
    Ref<tarnwick::ChapterLoadingScreen> ChapterLoadingScreen;
    Ref<tarnwick::TimeAttackUI> TimeAttackUI;
    Ref<tarnwick::PhotoModeControlsDisplay> PhotoModeControlsDisplay;
    Ref<tarnwick::TutorialOverlay> TutorialOverlay, TutorialOverlayBow, TutorialOverlayJetpack, TutorialOverlayKick,
        TutorialOverlayHammer, TutorialOverlayFlameBreath, TutorialOverlayAimTime;
    Ref<tarnwick::WinLoseDialog> WinLoseDialog;
    Ref<tarnwick::EndlessResultScreen> EndlessResultScreen;
    Ref<tarnwick::EndlessCoopResultScreen> EndlessCoopResultScreen;
    /// The parent of what others make while the game runs: markers, reticules.
    Ref<Object> InstantiatedUIObject;

    // The story.
    Ref<tarnwick::GhostWinUI> GhostWinUI;
    Ref<tarnwick::EndChapter2Panel> EndChapter2Panel;
    Ref<tarnwick::EndChapter3Panel> EndChapter3Panel;
    Ref<EndChapterPanel> EndChapter4Panel;
    Ref<tarnwick::Chapter4BluescreenMessageUI> Chapter4BluescreenMessageUI;
    Ref<CreditsCrawlAnimation> CreditsCrawl;

    // The editor and challenges.
    Ref<tarnwick::LevelEditorUI> LevelEditorUI;
    Ref<tarnwick::RateLastLevelUI> RateLastLevelUI;
    Ref<tarnwick::ChallengeCompleteScreen> ChallengeCompleteScreen;
    Ref<tarnwick::WorkshopChallengeCompleteScreen> WorkshopChallengeCompleteScreen;
    Ref<tarnwick::PlaytestSuccessScreen> PlaytestSuccessScreen;
    Ref<tarnwick::ChallengePlaytestSuccessScreen> ChallengePlaytestSuccessScreen;

    // Playing with others.
    Ref<tarnwick::SteamInitFailedDialog> SteamInitFailedDialog;
    Ref<tarnwick::ServerDisconnectedScreen> ServerDisconnectedScreen;
    Ref<tarnwick::MultiplayerConnectingScreen> MultiplayerConnectingScreen;
    Ref<tarnwick::MultiplayerInviteCodeUI> MultiplayerInviteCodeUI;
    Ref<tarnwick::BlockListSettingsUI> BlockListSettingsUI;
    Ref<tarnwick::Multiplayer1v1UI> Multiplayer1v1UI;
    Ref<tarnwick::BattleRoyaleUI> BattleRoyaleUI;
    Ref<tarnwick::CoopUpgradeTimerUI> CoopUpgradeTimerUI;
    /// What a run of several waits for.
    Ref<Object> CoopWaiting;
    Ref<tarnwick::MultiplayerPlayerList> MultiplayerPlayerList;
    Ref<tarnwick::KillFeedUI> KillFeedUI;
    Ref<tarnwick::CurrentlySpectatingUI> CurrentlySpectatingUI;
    Ref<tarnwick::EmoteSelectionUI> EmoteSelectionUI;
    Ref<tarnwick::EmoteSettingsUI> EmoteSettingsUI;

    // Playing before viewers.
    Ref<tarnwick::TwitchEnemySettingsMenu> TwitchEnemySettingsMenu;
    Ref<TwitchBetPoolDisplay> TwitchKillerBetPoolDisplay, TwitchGameOverBetPoolDisplay;
    Ref<TwitchBetWinUI> TwitchKillerBetWinUI, TwitchGameOverBetWinUI;
    Ref<tarnwick::TwitchCloneCreatedUI> TwitchCloneCreatedUI;
    Ref<tarnwick::TwitchModeSidebar> TwitchModeSidebar;
    Ref<tarnwick::TwitchSkipCurrentLevelHint> TwitchSkipCurrentLevelHint;
    Ref<tarnwick::TwitchWorkshopSuggestionUI> TwitchWorkshopSuggestionUI;
    Ref<CheerProgressPanel> TwitchCheerProgressPanel;
    Ref<tarnwick::TwitchEnemyVoteUI> TwitchEnemyVoteUI;
    Ref<tarnwick::TwitchRoundSpawnInfo> TwitchRoundSpawnInfo;
    Ref<tarnwick::DevStreamTimeline> DevStreamTimeline;

    static void Describe(TypeOf<GameUIRoot>& type);

    /// Prepares all panels for a new scene. Nearly all of them hide.
    void InitializeUI();
    /// Only GamePanel calls this.
    void CountPanel(GamePanel& panel, bool isOpen);

    /// Opening and closing a panel does this. Call it when the answer depends on something else that has changed.
    void RefreshCursorEnabled();
    void SetCursorEnabledLockedOn(bool value);

    /// One step back, or the pause menu. With both keys up it stands for the pause button on the screen.
    void CloseCurrentMenu(bool uiCancelDown, bool pauseDown, bool force);
    /// Not on the title screen, nor while it is disabled.
    void TryToShowEscapeMenu();
    void SetEscMenuDisabled(bool value) { _isEscMenuDisabled = value; }
    /// False in a scene without panels.
    static bool IsUpgradeOrEscapeMenuEnabled();
    /// The topmost, or null.
    tarnwick::TutorialOverlay* OpenTutorial() const;

    /// Energy, clones and crosshairs; never while the settings hide them.
    void SetPlayerHUDVisible(bool visible);
    /// After that setting has changed.
    void RefreshPlayerHUD() { SetPlayerHUDVisible(_isPlayerHUDWanted); }

    // Nothing happens in a scene without panels.
    static void ShowSaveIndicator(float duration);
    static void HideSaveIndicator(float duration);

    Object& RootObject() override { return Self(); }
    void ShowError(const std::string& errorMessage) override;
    void ShowCannotSave() override;

    void OnStarted() override;
    void OnFrame() override;
    /// While a panel is open something is selected, so that keys and controllers have something to press.
    void OnLateFrame() override;

private:
    bool isCursorWanted() const;
    Routine showCannotSave();
    /// False when nothing takes the press.
    bool stepBack(const BackPress& press);
    bool closeDropdown();

    /// In the order in which they are drawn.
    std::vector<Ref<GamePanel>> _openPanels;
    bool _isEscMenuDisabled = false;
    bool _isCursorEnabledLockedOn = false;
    bool _isPlayerHUDWanted = false;
    bool _isInitialized = false;
};

} // namespace tarnwick
