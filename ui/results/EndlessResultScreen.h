#pragma once

#include "ui/results/ResultScreen.h"

namespace tarnwick
{

class EndlessHighScoreDisplay;
class HighScoreData;
class Label;
class WorkshopItemDetailsDisplay;

/// The end of an endless run: how far it came, and where it stands among the best.
class EndlessResultScreen : public ResultScreen
{
public:
    /// The best first; and one more row, for a run that is not among them.
    std::vector<Ref<EndlessHighScoreDisplay>> HighScoreDisplays;
    Ref<EndlessHighScoreDisplay> NotTopDisplay;
    Ref<Label> HumanNameLabel;
    Ref<tarnwick::WorkshopItemDetailsDisplay> WorkshopItemDetailsDisplay;

    static void Describe(TypeOf<EndlessResultScreen>& type);

    /// `ourHighScore` is the very entry that was just put into the list.
    void Show(const HighScoreData& ourHighScore, float waitTimeBeforeShowing);
    void OnNextHumanClicked();

private:
    void appear() override;
    void populate(const HighScoreData& ourHighScore);
};

} // namespace tarnwick
