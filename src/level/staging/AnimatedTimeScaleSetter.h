#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Slow motion for an animation, whose keys control the speed of the game. Works in the story only.
class AnimatedTimeScaleSetter : public Component
{
public:
    float OverrideTimeScale = 1;

    static void Describe(TypeOf<AnimatedTimeScaleSetter>& type);
    void OnStarted() override;
    void OnDestroyed() override;

private:
    void onValueAnimated(const std::string& fieldName);

    bool _hasChangedTimeScale = false;
};

} // namespace tarnwick
