#include "ui/results/EndlessResultScreen.h"

#include "engine/ui/Label.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/HighScoreData.h"
#include "twitch/TwitchBettingManager.h"
#include "ui/editor/WorkshopItemDetailsDisplay.h"
#include "ui/results/EndlessHighScoreDisplay.h"

namespace tarnwick
{

void EndlessResultScreen::Describe(TypeOf<EndlessResultScreen>& type)
{
    using T = EndlessResultScreen;
    type.Base<ResultScreen>();
    type.Field("HighScoreDisplays", &T::HighScoreDisplays);
    type.Field("NotTopDisplay", &T::NotTopDisplay);
    type.Field("HumanNameLabel", &T::HumanNameLabel);
    type.Field("WorkshopItemDetailsDisplay", &T::WorkshopItemDetailsDisplay);
    type.Method("OnNextHumanClicked", &T::OnNextHumanClicked);
}

void EndlessResultScreen::Show(const HighScoreData& ourHighScore, float waitTimeBeforeShowing)
{
    WorkshopItemDetailsDisplay->ShowCurrentItemOrHide();
    populate(ourHighScore);
    beginShowing(waitTimeBeforeShowing);
}

void EndlessResultScreen::appear()
{
    ResultScreen::appear();
    TwitchBettingManager::Instance()->SettleGameOverBetAndGetUIWaitTime(_difficultyTierReached);
}

void EndlessResultScreen::populate(const HighScoreData& ourHighScore)
{
    const HighScoreList* kept = GameDataManager::Instance()->GetHighScores();
    const HighScoreList best = kept ? *kept : HighScoreList();
    NotTopDisplay->Self().SetActive(false);
    for (size_t i = 0; i < HighScoreDisplays.size(); ++i)
        HighScoreDisplays[i]->Self().SetActive(i < best.size());
    for (size_t i = 0; i < best.size(); ++i)
    {
        const bool isOurs = best[i].get() == &ourHighScore, isTop = i < HighScoreDisplays.size();
        if (!isTop && !isOurs)
            continue;
        EndlessHighScoreDisplay& row = isTop ? *HighScoreDisplays[i] : *NotTopDisplay;
        row.Self().SetActive(true);
        row.Populate(static_cast<int>(i) + 1, *best[i]);
        if (isOurs)
            row.PlayPlayerIntro();
    }

    HumanNameLabel->Text = ourHighScore.HumanFacts.GetFullName();
    LevelReachedLabel->Text = std::to_string(ourHighScore.LevelReached);
    ShowTier(*DifficultyLabel,
             EndlessModeManager::Instance()->GetNextLevelDifficultyTierDescription(ourHighScore.LevelReached - 1));
}

void EndlessResultScreen::OnNextHumanClicked()
{
    if (!IsShowing())
        return;
    Hide();
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(true);
}

} // namespace tarnwick
