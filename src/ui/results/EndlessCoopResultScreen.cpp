#include "ui/results/EndlessCoopResultScreen.h"

#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "net/schema/MatchEvents.h"
#include "ui/GameUIRoot.h"
#include "ui/results/RematchVotes.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void EndlessCoopResultScreen::Describe(TypeOf<EndlessCoopResultScreen>& type)
{
    type.Base<ResultScreen>();
    type.Field("NextHumanLabel", &EndlessCoopResultScreen::NextHumanLabel);
    type.Method("OnNextHumanClicked", &EndlessCoopResultScreen::OnNextHumanClicked);
}

void EndlessCoopResultScreen::Show(float waitTimeBeforeShowing)
{
    NextHumanButton->Interactable = true;
    _numPlayersWantingRematch = 0;
    updateNextGameButton();

    const int won = LevelManager::Instance()->GetNumberOfLevelsWon();
    LevelReachedLabel->Text = std::to_string(won + 1);
    // The tier of the last level won, not of the one that was lost.
    ShowTier(*DifficultyLabel, GameModeManager::HasDifficultyTiers()
                                   ? EndlessModeManager::Instance()->GetNextLevelDifficultyTierDescription(won - 1)
                                   : nullptr);

    if (!std::exchange(_hasAddedEventListeners, true))
    {
        GlobalEventManager& events = *GlobalEventManager::Instance();
        events.AddEventListener(GlobalEvents::MultiplayerClientWantsToPlayAgain, this,
                                &EndlessCoopResultScreen::onClientWantsToPlayAgain);
        events.AddEventListener(GlobalEvents::NumMultiplayerPlayersChanged, this,
                                &EndlessCoopResultScreen::updateNextGameButton);
    }
    beginShowing(waitTimeBeforeShowing);
}

void EndlessCoopResultScreen::onClientWantsToPlayAgain()
{
    ++_numPlayersWantingRematch;
    updateNextGameButton();
}

void EndlessCoopResultScreen::updateNextGameButton()
{
    NextHumanLabel->Text = Translated("Play again!") + DescribeRematchVotes(_numPlayersWantingRematch);
}

void EndlessCoopResultScreen::OnNextHumanClicked()
{
    if (!IsShowing())
        return;
    GameUIRoot::Instance()->SetEscMenuDisabled(false);
    ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone);
    NextHumanButton->Interactable = false;
}

bool EndlessCoopResultScreen::IsWaitingOn(const Object& button) const
{
    return IsShowing() && &button == &NextHumanButton->Self() && !NextHumanButton->Interactable;
}

} // namespace tarnwick
