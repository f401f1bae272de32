#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class HighScoreData;
class Label;

/// A row in the list of best runs.
class EndlessHighScoreDisplay : public Component
{
public:
    Ref<Label> LevelReachedLabel, HumanNameLabel;
    /// In game time.
    float WaitBeforeShowingPlayerName = 0;

    static void Describe(TypeOf<EndlessHighScoreDisplay>& type);

    void Populate(int rank, const HighScoreData& highScoreData);
    /// Plays the intro for the run that has just ended: the row stays empty for a while and then lights up.
    void PlayPlayerIntro();

    void OnFrame() override;

private:
    void showLabels(bool shown);

    double _timeToAnimateIn = -1;
};

} // namespace tarnwick
