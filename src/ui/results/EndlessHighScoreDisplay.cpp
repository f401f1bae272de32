#include "ui/results/EndlessHighScoreDisplay.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "flow/EndlessModeManager.h"
#include "flow/records/HighScoreData.h"

namespace tarnwick
{

void EndlessHighScoreDisplay::Describe(TypeOf<EndlessHighScoreDisplay>& type)
{
    type.Field("LevelReachedLabel", &EndlessHighScoreDisplay::LevelReachedLabel);
    type.Field("HumanNameLabel", &EndlessHighScoreDisplay::HumanNameLabel);
    type.Field("WaitBeforeShowingPlayerName", &EndlessHighScoreDisplay::WaitBeforeShowingPlayerName);
}

void EndlessHighScoreDisplay::Populate(int rank, const HighScoreData& highScoreData)
{
    _timeToAnimateIn = -1;
    LevelReachedLabel->Text = std::to_string(highScoreData.LevelReached);
    if (const auto* tier =
            EndlessModeManager::Instance()->GetNextLevelDifficultyTierDescription(highScoreData.LevelReached - 1))
        LevelReachedLabel->Tint = tier->TextColor;
    HumanNameLabel->Text = std::to_string(rank) + ". " + highScoreData.HumanFacts.GetFullName();
    showLabels(true);
    Find<Animator>()->Play("Idle");
}

void EndlessHighScoreDisplay::PlayPlayerIntro()
{
    showLabels(false);
    _timeToAnimateIn = Time().Now + WaitBeforeShowingPlayerName;
}

void EndlessHighScoreDisplay::OnFrame()
{
    if (_timeToAnimateIn <= 0 || Time().Now <= _timeToAnimateIn)
        return;
    _timeToAnimateIn = -1;
    showLabels(true);
    Find<Animator>()->Play("Intro");
}

void EndlessHighScoreDisplay::showLabels(bool shown)
{
    LevelReachedLabel->Self().SetActive(shown);
    HumanNameLabel->Self().SetActive(shown);
}

} // namespace tarnwick
