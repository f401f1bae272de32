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

/// Owns the panels of the gameplay scene and tracks which ones are open. It passes a press of "cancel" or "pause" to
/// the topmost panel, opens the pause menu if no panel handles the press, and shows the pointer while a panel needs it.
/// Each panel decides for itself whether it needs the pointer and how it closes; see GamePanel.
///
/// All panels are listed in data/panels/GameUIRoot.template; later ones are drawn on top. The fields below are for
/// panels that the rest of the game refers to by name. They are never null.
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
    /// Parent of the elements that other code creates while the game runs, such as markers and reticules.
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

    // Multiplayer.
    Ref<tarnwick::SteamInitFailedDialog> SteamInitFailedDialog;
    Ref<tarnwick::ServerDisconnectedScreen> ServerDisconnectedScreen;
    Ref<tarnwick::MultiplayerConnectingScreen> MultiplayerConnectingScreen;
    Ref<tarnwick::MultiplayerInviteCodeUI> MultiplayerInviteCodeUI;
    Ref<tarnwick::BlockListSettingsUI> BlockListSettingsUI;
    Ref<tarnwick::Multiplayer1v1UI> Multiplayer1v1UI;
    Ref<tarnwick::BattleRoyaleUI> BattleRoyaleUI;
    Ref<tarnwick::CoopUpgradeTimerUI> CoopUpgradeTimerUI;
    /// Shows what a co-op run is waiting for.
    Ref<Object> CoopWaiting;
    Ref<tarnwick::MultiplayerPlayerList> MultiplayerPlayerList;
    Ref<tarnwick::KillFeedUI> KillFeedUI;
    Ref<tarnwick::CurrentlySpectatingUI> CurrentlySpectatingUI;
    Ref<tarnwick::EmoteSelectionUI> EmoteSelectionUI;
    Ref<tarnwick::EmoteSettingsUI> EmoteSettingsUI;

    // Streaming with viewers.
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

    /// Prepares all panels for a new scene. Most of them hide.
    void InitializeUI();
    /// Only GamePanel calls this.
    void CountPanel(GamePanel& panel, bool isOpen);

    /// Shows or hides the pointer, depending on the open panels. Called whenever a panel opens or closes. Call it if
    /// anything else changes that the decision depends on.
    void RefreshCursorEnabled();
    /// For a panel that appears in a fight without being asked for: nothing on it can be pressed for a moment.
    void IgnorePressesOfFight();
    void SetCursorEnabledLockedOn(bool value);

    /// Takes one step back, or opens the pause menu. If both flags are false, the press came from the pause button on
    /// the screen.
    void CloseCurrentMenu(bool uiCancelDown, bool pauseDown, bool force);
    /// Does nothing on the title screen, or while the menu is disabled.
    void TryToShowEscapeMenu();
    void SetEscMenuDisabled(bool value) { _isEscMenuDisabled = value; }
    /// False in a scene without panels.
    static bool IsUpgradeOrEscapeMenuEnabled();
    /// The topmost open tutorial, or null.
    tarnwick::TutorialOverlay* OpenTutorial() const;

    /// Shows or hides energy, clones and crosshairs. They stay hidden if the settings hide the HUD.
    void SetPlayerHUDVisible(bool visible);
    /// Call this when the setting that hides the HUD has changed.
    void RefreshPlayerHUD() { SetPlayerHUDVisible(_isPlayerHUDWanted); }

    // These do nothing in a scene without panels.
    static void ShowSaveIndicator(float duration);
    static void HideSaveIndicator(float duration);

    Object& RootObject() override { return Self(); }
    void ShowError(const std::string& errorMessage) override;
    void ShowCannotSave() override;

    void OnStarted() override;
    void OnFrame() override;
    /// Keeps something selected while a panel is open, so that keys and controllers have something to press.
    void OnLateFrame() override;

private:
    bool isCursorWanted() const;
    Routine showCannotSave();
    /// False if nothing handles the press.
    bool stepBack(const BackPress& press);
    bool closeDropdown();

    /// In drawing order.
    std::vector<Ref<GamePanel>> _openPanels;
    bool _isEscMenuDisabled = false;
    bool _isCursorEnabledLockedOn = false;
    bool _isPlayerHUDWanted = false;
    bool _isInitialized = false;
};

} // namespace tarnwick
