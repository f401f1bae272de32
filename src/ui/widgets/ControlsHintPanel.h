#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class LocalizedTextField;

/// Shows players during the game what the key for their ability, or the robot they ride, can do.
class ControlsHintPanel : public Component
{
public:
    Ref<Object> RaptorInstructions, LaserInstructions, NextAbilityInstructions;
    /// In the LaserInstructions, which serve all abilities.
    Ref<LocalizedTextField> AbilityText;

    static void Describe(TypeOf<ControlsHintPanel>& type);

    void OnFrame() override;

private:
    /// Null if no hint is needed.
    Object* wantedHint() const;
    void showOnly(const Object* hint);

    double _timeOfLastCheck = 0;
};

} // namespace tarnwick
