#include "core/foundation/SceneTransitionManager.h"
#include "core/input/navigation/SelectableUI.h"
#include "editor/LevelEditorUI.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/ui/Cover.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Selectable.h"
#include "engine/world/App.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerSpectateManager.h"
#include "net/schema/GameMode.h"
#include "presentation/photo/PhotoManager.h"
#include "ui/GameUIRoot.h"
#include "ui/SaveDataResetDialog.h"
#include "ui/achievements/AchievementProgressUI.h"
#include "ui/community/DevStreamTimeline.h"
#include "ui/debug/DebugMenu.h"
#include "ui/editor/ChallengeSelectionUI.h"
#include "ui/hud/ChapterLoadingScreen.h"
#include "ui/match/BattleRoyaleUI.h"
#include "ui/match/EmoteSettingsUI.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/MessageMenu.h"
#include "ui/menus/TutorialOverlay.h"
#include "ui/mobile/RewardPrompt.h"
#include "ui/online/BlockListSettingsUI.h"
#include "ui/online/DuelInviteMenu.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include "ui/results/EndlessCoopResultScreen.h"
#include "ui/results/EndlessResultScreen.h"
#include "ui/settings/ControlMapperUI.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/story/CreditsCrawlAnimation.h"
#include "ui/story/StoryModeChapterSelect.h"
#include "ui/title/CreditsUI.h"
#include "ui/title/GameModeSelectScreen.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/twitch/TwitchEnemySettingsMenu.h"
#include "ui/twitch/TwitchEnemyVoteUI.h"
#include "ui/twitch/TwitchSetupScreen.h"
#include "ui/upgrades/UpgradeUI.h"

namespace tarnwick
{

// What a press of "cancel" or "pause" does. In each function the first step that applies is the only one.

void GameUIRoot::CloseCurrentMenu(bool uiCancelDown, bool pauseDown, bool force)
{
    // In the editor the same key also pauses.
    if (closeDropdown() && (uiCancelDown || LevelEditorUI->Self().IsActive()))
        return;
    tarnwick::TutorialOverlay* tutorial = OpenTutorial();
    if (SaveDataResetDialog->IsActiveAndEnabled())
        SaveDataResetDialog->Hide();
    else if (DebugMenu->IsOpen() && !Cover::Covers(DebugMenu->Self()))
        DebugMenu->Hide();
    else if (tutorial && !Cover::Covers(tutorial->Self()))
        tutorial->OnOKClicked();
    else if (RewardPrompt->IsOpen() && !Cover::Covers(RewardPrompt->Self()))
        RewardPrompt->Hide();
    else if (SettingsMenu->IsOpen())
        stepBackInSettings(force);
    else if (GameModeManager::IsOnTitleScreen())
        stepBackOnTitleScreen(uiCancelDown, pauseDown, force);
    else
    {
        stepBackInGame(uiCancelDown, pauseDown);
        RefreshCursorEnabled();
    }
}

/// True also for a list that this very press has closed already.
bool GameUIRoot::closeDropdown()
{
    const Interface& toolkit = App::Current().Get<Interface>();
    const Object* selected = toolkit.Selected();
    if (ControllerDropdownItem* item =
            selected ? selected->Find<ControllerDropdownItem>() : Found<ControllerDropdownItem>())
        return item->CloseParentDropdown(), true;
    for (Selectable* control : toolkit.Selectables())
        if (auto* dropdown = control->As<Dropdown>(); dropdown && dropdown->Self().ChildNamed("Dropdown List"))
            return dropdown->Hide(), true;
    return false;
}

bool GameUIRoot::closeMessage()
{
    const bool closes = MessageMenu->IsActiveAndEnabled() && MessageMenu->HideOnBackButtonPress();
    if (closes)
        MessageMenu->OnEscapePressed();
    return closes;
}

void GameUIRoot::stepBackInSettings(bool force)
{
    if (TwitchEnemySettingsMenu->IsOpen())
        TwitchEnemySettingsMenu->Hide();
    else if (closeMessage())
        return;
    else if (ControlMapperUI->IsOpen())
        ControlMapperUI->Close(force);
    else if (EmoteSettingsUI->IsEmoteLibraryOpen())
        EmoteSettingsUI->OnCancelSelectEmoteClicked();
    else if (EmoteSettingsUI->IsOpen())
        EmoteSettingsUI->Hide();
    else if (BlockListSettingsUI->IsOpen())
        BlockListSettingsUI->Hide();
    else if (AchievementProgressUI->IsOpen())
        AchievementProgressUI->Hide();
    else
        SettingsMenu->Hide();
}

void GameUIRoot::stepBackInGame(bool uiCancelDown, bool pauseDown)
{
    if (PhotoManager& photos = *PhotoManager::Instance(); photos.IsInPhotoMode())
    {
        photos.TriggerPhotoModeOnOff(false);
        if (pauseDown)
            EscMenu->Show();
    }
    else if (closeMessage() || EndlessResultScreen->IsShowing() || EndlessCoopResultScreen->IsShowing() ||
             ServerDisconnectedScreen->IsOpen())
        return;
    else if (UpgradeUI->Self().IsActiveSelf() && !EscMenu->IsOpen() &&
             GameModeManager::ShouldExitUpgradeUIOnEscPressed())
    {
        UpgradeUI->HideIfExitButtonActive();
        if (pauseDown)
            EscMenu->Show();
    }
    else if (LevelEditorUI->CloseDialog())
        return;
    else if (AchievementProgressUI->IsOpen()) // before the menu below it, or the fight would go on unseen
        AchievementProgressUI->Hide();
    else if (EscMenu->IsOpen())
        EscMenu->HandleEscPauseOrCancel(uiCancelDown);
    else if (TwitchEnemyVoteUI->IsOpen())
        TwitchEnemyVoteUI->OnContinueButtonClicked();
    else if (MultiplayerConnectingScreen->IsOpen())
    {
        WorkshopLevelManager::Instance()->ClearPlaytestData();
        SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
    }
    else if (ChapterLoadingScreen->Self().IsActiveSelf())
        SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
    else if (GameModeManager::Is(GameMode::BattleRoyale) &&
             MultiplayerSpectateManager::Instance()->IsInMultiplayerSpectatorMode() &&
             !BattleRoyaleUI->IsResultScreenVisible())
        BattleRoyaleUI->ShowResultScreen();
    else if (CreditsCrawl->IsOpen())
        CreditsCrawl->OnEscOrCancelButtonClicked();
    else if (!uiCancelDown && !_isEscMenuDisabled)
        EscMenu->Show();
}

void GameUIRoot::stepBackOnTitleScreen(bool uiCancelDown, bool pauseDown, bool force)
{
    tarnwick::TitleScreenUI& title = *TitleScreenUI;
    if (closeMessage())
        return;
    if (DevStreamTimeline->IsOpen())
        DevStreamTimeline->Hide();
    else if (CreditsCrawl->IsOpen())
        CreditsCrawl->OnEscOrCancelButtonClicked();
    else if (DuelInviteMenu* invite = title.OpenInviteMenu())
        invite->HandleEscPauseOrCancel(uiCancelDown);
    else if (TwitchEnemySettingsMenu->IsOpen())
        TwitchEnemySettingsMenu->Hide();
    else if (title.TwitchSetupScreen->IsOpen())
        title.TwitchSetupScreen->OnExitButtonClicked();
    else if (title.ChallengeSeclectionUI->IsOpen())
        title.ChallengeSeclectionUI->OnExitButtonClicked();
    else if (title.ChapterSelectUI->IsOpen())
        title.ChapterSelectUI->OnExitClicked();
    else if (title.SingleplayerModeSelectScreen->IsOpen() || title.MultiplayerModeSelectScreen->IsOpen())
        title.OnCloseModeSelectButtonClicked();
    else if (title.CreditsUI->IsOpen())
        title.CreditsUI->OnExitButtonClicked();
    else if (AchievementProgressUI->IsOpen())
        AchievementProgressUI->Hide();
    else if (ControlMapperUI->IsOpen())
        ControlMapperUI->Close(force);
    else if (!EulaMenu->IsActiveAndEnabled() && !uiCancelDown && !pauseDown)
        title.OnOptionsButtonClicked();
}

} // namespace tarnwick
