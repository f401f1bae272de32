#include "ui/results/ResultScreen.h"

#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "presentation/photo/PhotoManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void ShowTier(Label& label, const EndlessTierDescription* tier)
{
    label.Text = tier ? Translated(tier->TierDescription) : "";
    if (tier)
        label.Tint = tier->TextColor;
}

void ResultScreen::Describe(TypeOf<ResultScreen>& type)
{
    using T = ResultScreen;
    type.Base<GamePanel>();
    type.Field("LevelReachedLabel", &T::LevelReachedLabel);
    type.Field("DifficultyLabel", &T::DifficultyLabel);
    type.Field("MainMenuButton", &T::MainMenuButton);
    type.Field("NextHumanButton", &T::NextHumanButton);
    type.Field("ElementsToHideInPhotoMode", &T::ElementsToHideInPhotoMode);
    type.Method("OnMainMenuClicked", &T::OnMainMenuClicked);
}

void ResultScreen::OnCreated()
{
    for (Event<> event : {GlobalEvents::EnteredPhotoMode, GlobalEvents::ExitedPhotoMode})
        GlobalEventManager::Instance()->AddEventListener(event, this, &ResultScreen::refreshPhotoModeVisibility);
}

void ResultScreen::beginShowing(float waitTimeBeforeShowing)
{
    GameUIRoot& root = *GameUIRoot::Instance();
    _isShowing = true;
    countAsOpen(true);
    _difficultyTierReached = EndlessModeManager::Instance()->GetCurrentDifficultyTier();
    // Once the pause menu is disabled, nothing could close it any more.
    if (root.EscMenu->IsOpen())
        root.EscMenu->Hide();
    root.SetEscMenuDisabled(true);
    refreshPhotoModeVisibility();
    _wait.Stop();
    _wait = root.Start(appearAfter(waitTimeBeforeShowing));
}

Routine ResultScreen::appearAfter(float seconds)
{
    if (seconds > 0)
    {
        co_await Seconds(seconds);
        GameUIRoot::Instance()->IgnorePressesOfFight(); // the player may still be pressing buttons
    }
    appear();
}

void ResultScreen::appear()
{
    Self().SetActive(true);
    Find<Animator>()->Play("Intro");
}

void ResultScreen::Hide()
{
    GameUIRoot& root = *GameUIRoot::Instance();
    if (std::exchange(_isShowing, false))
        root.SetEscMenuDisabled(false);
    _wait.Stop();
    Self().SetActive(false);
    countAsOpen(false);
}

void ResultScreen::OnMainMenuClicked()
{
    if (!_isShowing)
        return;
    Hide();
    GameFlowManager::Instance()->ResetGameToStart(true);
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

void ResultScreen::refreshPhotoModeVisibility()
{
    SetShown(ElementsToHideInPhotoMode, !PhotoManager::Instance()->IsInPhotoMode());
}

} // namespace tarnwick
