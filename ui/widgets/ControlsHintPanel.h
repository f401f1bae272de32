#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Tells the player, while he plays, what the robot that he rides or his laser can do.
class ControlsHintPanel : public Component
{
public:
    Ref<Object> RaptorInstructions, LaserInstructions;

    static void Describe(TypeOf<ControlsHintPanel>& type);

    void OnFrame() override;

private:
    /// Null for none.
    Object* wantedHint() const;
    void showOnly(const Object* hint);

    double _timeOfLastCheck = 0;
};

} // namespace tarnwick
