/*
 * Gives testers buttons that wipe the save data or jump ahead in achievements, challenges and
 * story progress, and a toggle for the relay setting. Each button handler plays the mascot's
 * greeting and then hands the work to a manager singleton. The toggle is filled from the settings
 * in OnStarted, and its changes are stored only after that.
 */
#include "ui/twitch/ExperimentalBranchInfoPanel.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Toggle.h"
#include "flow/GameFlowManager.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/records/MetagameProgressManager.h"

namespace tarnwick
{

void ExperimentalBranchInfoPanel::Describe(TypeOf<ExperimentalBranchInfoPanel>& type)
{
    using T = ExperimentalBranchInfoPanel;
    type.Field("MascotAnimator", &T::MascotAnimator);
    type.Field("ForceRelayToggle", &T::ForceRelayToggle);
    type.Method("OnRelayToggleValueChanged", &T::OnRelayToggleValueChanged);
    type.Method("OnResetDataClicked", &T::OnResetDataClicked);
    type.Method("OnCompleteAllAchievementsClicked", &T::OnCompleteAllAchievementsClicked);
    type.Method("OnCompleteNextAchievementClicked", &T::OnCompleteNextAchievementClicked);
    type.Method("OnCompleteStoryModeClicked", &T::OnCompleteStoryModeClicked);
    type.Method("OnCompleteAllChallengesClicked", &T::OnCompleteAllChallengesClicked);
    type.Method("OnTrySpaceCombatClicked", &T::OnTrySpaceCombatClicked);
}

void ExperimentalBranchInfoPanel::OnStarted()
{
    if (ForceRelayToggle)
        ForceRelayToggle->SetOn(SettingsManager::Instance()->GetForceRelayConnection());
    // Set after SetOn, so that a value change reported by SetOn itself is not written back to the
    // settings. It is set even if there is no toggle.
    _hasPopulatedRelaySettingOnce = true;
}

void ExperimentalBranchInfoPanel::OnRelayToggleValueChanged(bool isOn)
{
    if (_hasPopulatedRelaySettingOnce)
        SettingsManager::Instance()->SetForceRelayConnection(isOn);
}

void ExperimentalBranchInfoPanel::greet() const { MascotAnimator->Play("Greet"); }

void ExperimentalBranchInfoPanel::OnResetDataClicked()
{
    greet();
    // The reset is requested before the exit, so that the main menu is not entered with the old
    // data.
    DataRepository::Instance()->ResetAllSaveData();
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

void ExperimentalBranchInfoPanel::OnCompleteAllAchievementsClicked()
{
    greet();
    GameplayAchievementManager::Instance()->CompleteAllAchievements();
}

void ExperimentalBranchInfoPanel::OnCompleteNextAchievementClicked()
{
    greet();
    GameplayAchievementManager::Instance()->CompleteNextAchievement();
}

void ExperimentalBranchInfoPanel::OnCompleteStoryModeClicked()
{
    greet();
    // Passes a fixed stage, whatever the progress was before. This one is P10, while
    // OnTrySpaceCombatClicked goes on to P12.
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P10_ConqueredBattlecruiser);
}

void ExperimentalBranchInfoPanel::OnCompleteAllChallengesClicked()
{
    greet();
    ChallengeManager::Instance()->MarkAllChallengesComplete();
}

void ExperimentalBranchInfoPanel::OnTrySpaceCombatClicked()
{
    greet();
    // Progress is set before the game starts, so that story mode begins with P12 in place.
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P12_DefeatedStoryMode);
    GameFlowManager::Instance()->StartStoryModeGame(true);
}

} // namespace tarnwick
