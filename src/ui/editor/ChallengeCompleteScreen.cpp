/*
 * Fills in the victory screen of a challenge before it appears: which set of buttons to offer and
 * which upgrade, if any, was unlocked. The buttons are then checked again on each frame, while the
 * reward is settled once in Show.
 */
#include "ui/editor/ChallengeCompleteScreen.h"

#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "ui/widgets/MenuHelpers.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void ChallengeCompleteScreen::Describe(TypeOf<ChallengeCompleteScreen>& type)
{
    using T = ChallengeCompleteScreen;
    type.Base<VictoryScreen>();
    type.Field("ButtonDisplayBoth", &T::ButtonDisplayBoth);
    type.Field("ButtonDisplayOnlyMainMenu", &T::ButtonDisplayOnlyMainMenu);
    type.Field("RewardLabel", &T::RewardLabel);
}

void ChallengeCompleteScreen::Show(bool hasBeatenChallengeBefore)
{
    refreshButtons();
    // The argument must not count the win just made, or the reward would never be shown.
    const UpgradeDescription* reward = hasBeatenChallengeBefore
                                           ? nullptr
                                           : UpgradeManager::Instance()->GetUpgradeUnlockedByChallenge(
                                                 ChallengeManager::Instance()->GetCurrentChallengeIDOrEmpty());
    RewardLabel->Self().SetActive(reward != nullptr);
    // The sentence is translated with its {0} still in place, because that is part of the text
    // looked up.
    if (reward)
        RewardLabel->Text = Replace(Translated("Upgrade Unlocked: {0}"), "{0}", Translated(reward->UpgradeName));
    appear();
}

void ChallengeCompleteScreen::refreshButtons()
{
    const bool goesOn =
        GameModeManager::OffersToKeepPlayingAfterChallengeComplete() && !GameFlowManager::Instance()->HasLostRound();
    ButtonDisplayBoth->SetActive(goesOn);
    ButtonDisplayOnlyMainMenu->SetActive(!goesOn);
}

} // namespace tarnwick
