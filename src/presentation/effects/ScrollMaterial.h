#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Scrolls the texture of its renderer, using its own copy of the material.
class ScrollMaterial : public Component
{
public:
    /// Texture repeats per second.
    Vector2 ScrollSpeed;

    static void Describe(TypeOf<ScrollMaterial>& type);
    void SetSpeedMultiplier(float speedMultiplier) { _speedMultiplier = speedMultiplier; }
    void OnFrame() override;

private:
    Vector2 _offset;
    float _speedMultiplier = 1;
};

} // namespace tarnwick
