#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Camera;
class Label;

/// Writes round and tier on a board. The board is filmed by its own camera, and both are active only for half a second
/// after a change.
class RoundInfoDisplay : public Component
{
public:
    Ref<Object> Panel;
    Ref<Label> RoundNumberLabel, DifficultyLabel;
    /// Shown instead while a single level is being playtested.
    Ref<Object> PlaytestPanel;
    Ref<Label> PlaytestRoundNumberLabel, PlaytestDifficultyLabel;
    Ref<Object> ChallengePlaytestWarningLabel;
    Ref<Camera> DisplayCamera;

    static void Describe(TypeOf<RoundInfoDisplay>& type);

    void OnStarted() override;
    void OnFrame() override;

private:
    void refreshlabel();
    void showPlaytest();
    void stayAwake();
    void setAwake(bool isAwake);

    Vector2 _endlessTextPosition;
    double _disableTimer = 0;
};

} // namespace tarnwick
