#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Moves the picture of its renderer, on a material of its own.
class ScrollMaterial : public Component
{
public:
    /// Repeats a second.
    Vector2 ScrollSpeed;

    static void Describe(TypeOf<ScrollMaterial>& type);
    void SetSpeedMultiplier(float speedMultiplier) { _speedMultiplier = speedMultiplier; }
    void OnFrame() override;

private:
    Vector2 _offset;
    float _speedMultiplier = 1;
};

} // namespace tarnwick
