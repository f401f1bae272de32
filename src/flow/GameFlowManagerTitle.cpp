#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/run/StartUp.h"
#include "level/light/LevelEditorLightManager.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "story/emperor/EmperorArrivalManager.h"
#include "twitch/TwitchManager.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/DifficultyShiftUI.h"
#include "ui/menus/MessageMenu.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/story/CreditsCrawlAnimation.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
void showTitleScreenPanel()
{
    GameUIRoot::Instance()->TitleScreenUI->Show();
    StartUp::ShowMessageLeftForTitleScreen();
}

void showAgreement()
{
    MessageMenu::Args agreement;
    agreement.Title = Translated("licenceTitle");
    agreement.Description = Translated("licenceText");
    agreement.OkButtonText = Translated("licenceAccept");
    agreement.HideOnBackButtonPress = false;
    agreement.OnButtonPressed = [](MessageMenu::PressedButton)
    {
        SettingsManager::Instance()->SetReadEULA();
        showTitleScreenPanel();
    };
    GameUIRoot::Instance()->EulaMenu->Show(agreement);
}

void setLevelCameraSwaying(bool sways)
{
    if (Animator* animator = ArenaCameraManager::Instance()->TitleScreenLevelCamera->Find<Animator>())
        animator->SetEnabled(sways);
}
} // namespace

bool GameFlowManager::IsOnTitleScreen() const
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    return panels && panels->TitleScreenUI->Self().IsActiveSelf();
}

bool GameFlowManager::IsInMainMenu() const
{
    return IsOnTitleScreen() && GameUIRoot::Instance()->TitleScreenUI->RootButtonsContainerBG->IsActiveSelf();
}

bool GameFlowManager::IsOnCreditsScreen() const
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    return panels && panels->CreditsCrawl->Self().IsActiveSelf();
}

bool GameFlowManager::IsOnEulaScreen() const
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    return panels && panels->EulaMenu->Self().IsActiveSelf();
}

void GameFlowManager::ResetForTitleScreen()
{
    if (!GameVersionManager::IsConsoleBuild())
        TwitchManager::Instance()->LogOut();
    SpeechAudioManager::Instance()->StopCurrentSequence();
    GameUIRoot& panels = *GameUIRoot::Instance();
    panels.SetPlayerHUDVisible(false);
    panels.WinLoseDialog->Hide();
    EmperorArrivalManager::Instance()->SetBattleCruiserVisible(false);
}

void GameFlowManager::ShowTitleScreen()
{
    LevelManager::Instance()->SpawnCurrentLevelNow();
    AudioManager::Instance()->PlayMusicClip(TitleScreenMusic);
    _titleScreenCamera = Start(showTitleScreenCamera());
    if (GameVersionManager::IsPS4Build() && !SettingsManager::Instance()->GetReadEULA())
        showAgreement();
    else
        showTitleScreenPanel();
}

Routine GameFlowManager::showTitleScreenCamera()
{
    co_await Seconds(0.05); // by then, the level's own camera position has started
    ArenaCameraManager::Instance()->ShowTitleScreenCamera();
    ArenaCameraManager::Instance()->SetArenaPreviewModeActive(true);
    ArenaCameraManager::Instance()->SkipHiddenCommentators();
    LevelEditorLightManager::Instance()->RefreshLightInSceneNextFrame();
}

void GameFlowManager::SwapOutTitleScreenLevel()
{
    if (_titleScreenSwap.IsRunning())
        return;
    LevelManager::Instance()->CleanUpLevelThisFrame();
    LevelManager::Instance()->PickNextLevel();
    ArenaCameraManager& cameras = *ArenaCameraManager::Instance();
    cameras.WaitForPreviewCameraToSpawnThenPanToIt();
    _titleScreenSwap = Start(swapInTitleScreenLevel());
    if (Animator* logo = cameras.TitleScreenLogoCamera->Find<Animator>())
        logo->Play("RobotClicked");
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->MascotVoteUpZap);
}

Routine GameFlowManager::swapInTitleScreenLevel()
{
    setLevelCameraSwaying(false);
    co_await LevelManager::Instance()->SpawnCurrentLevel(true);
    ArenaCameraManager& cameras = *ArenaCameraManager::Instance();
    cameras.ShowTitleScreenCamera();
    if (cameras.IsWaitingForPreviewCameraToSpawn())
        cameras.SetArenaPreviewModeActive(true);
    setLevelCameraSwaying(true);
}

void GameFlowManager::HideTitleScreen(bool showPlayerUIStuff)
{
    // Otherwise, either routine would bring the title screen's camera back in the middle of the game.
    _titleScreenCamera.Stop();
    _titleScreenSwap.Stop();
    ArenaCameraManager::Instance()->HideTitleScreenCamera();
    GameUIRoot& panels = *GameUIRoot::Instance();
    panels.TitleScreenUI->Hide();
    if (showPlayerUIStuff)
    {
        panels.DifficultyShiftUI->Reset();
        EmperorArrivalManager::Instance()->SetBattleCruiserVisible(true);
        panels.SetPlayerHUDVisible(true);
    }
}

} // namespace tarnwick
