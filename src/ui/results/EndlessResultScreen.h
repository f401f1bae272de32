#pragma once

#include "ui/results/ResultScreen.h"

namespace tarnwick
{

class EndlessHighScoreDisplay;
class HighScoreData;
class Label;
class WorkshopItemDetailsDisplay;

/// The end of an endless run: how far the player got, and how the run ranks among the best.
class EndlessResultScreen : public ResultScreen
{
public:
    /// Best run first. The last row is for a run that did not make the list.
    std::vector<Ref<EndlessHighScoreDisplay>> HighScoreDisplays;
    Ref<EndlessHighScoreDisplay> NotTopDisplay;
    Ref<Label> HumanNameLabel;
    Ref<tarnwick::WorkshopItemDetailsDisplay> WorkshopItemDetailsDisplay;

    static void Describe(TypeOf<EndlessResultScreen>& type);

    /// `ourHighScore` must be the entry that has just been added to the list.
    void Show(const HighScoreData& ourHighScore, float waitTimeBeforeShowing);
    void OnNextHumanClicked();

private:
    void appear() override;
    void populate(const HighScoreData& ourHighScore);
};

} // namespace tarnwick
