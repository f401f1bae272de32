#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Shows players during the game what their laser, or the robot they ride, can do.
class ControlsHintPanel : public Component
{
public:
    Ref<Object> RaptorInstructions, LaserInstructions;

    static void Describe(TypeOf<ControlsHintPanel>& type);

    void OnFrame() override;

private:
    /// Null if no hint is needed.
    Object* wantedHint() const;
    void showOnly(const Object* hint);

    double _timeOfLastCheck = 0;
};

} // namespace tarnwick
