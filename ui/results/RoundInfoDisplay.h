#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Camera;
class Label;

/// Writes round and tier onto a board. A camera of its own takes the board's picture, and both are active only for
/// half a second after a change.
class RoundInfoDisplay : public Component
{
public:
    Ref<Object> Panel;
    Ref<Label> RoundNumberLabel, DifficultyLabel;
    /// In its place while a single level is tried out.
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
    void setAwake(bool isAwake);

    Vector2 _endlessTextPosition;
    double _disableTimer = 0;
};

} // namespace tarnwick
