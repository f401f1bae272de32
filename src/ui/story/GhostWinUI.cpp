#include "ui/story/GhostWinUI.h"

#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/animation/Animator.h"
#include "flow/GameFlowManager.h"
#include "story/CutSceneManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/FeedbackOverlay.h"

namespace tarnwick
{

void GhostWinUI::Describe(TypeOf<GhostWinUI>& type)
{
    using T = GhostWinUI;
    type.Field("ContinuePanel", &T::ContinuePanel);
    type.Method("OnMainMenuClicked", &T::OnMainMenuClicked);
    type.Method("OnContinueButtonClicked", &T::OnContinueButtonClicked);
    type.Method("OnFeedbackButtonClicked", &T::OnFeedbackButtonClicked);
}

void GhostWinUI::ShowSubtitles()
{
    ContinuePanel->SetActive(false);
    Self().SetActive(true);
}

void GhostWinUI::ShowContinue()
{
    ContinuePanel->SetActive(true);
    GameUIRoot::Instance()->RefreshCursorEnabled();
    Find<Animator>()->Play("Show");
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->GhostWin1HumansEscapedSound);
}

bool GhostWinUI::NeedsPointer() const { return ContinuePanel && ContinuePanel->IsActive(); }

void GhostWinUI::OnMainMenuClicked()
{
    Hide();
    GameFlowManager::Instance()->ResetGameToStart(false);
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

void GhostWinUI::OnContinueButtonClicked()
{
    Hide();
    CutSceneManager::Instance()->HideCutsceneObjects();
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(false);
}

void GhostWinUI::OnFeedbackButtonClicked() { FeedbackOverlay::LaunchFeedbackForm(); }

} // namespace tarnwick
