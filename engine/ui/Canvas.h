#pragma once
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

/// The root of an interface: its object's rectangle is the whole screen. Everything is measured in the canvas's units,
/// as many as fit.
class Canvas final : public Component
{
public:
    /// At least so many units are visible in each direction, on every screen.
    Vector2 LeastSize{1280, 720};
    /// Higher ones are drawn above lower ones and take the pointer first.
    int Order = 0;
    /// A label or panel that stands in the world and is seen by cameras. Its rectangle keeps its own size, in units of
    /// its object; the pointer does not find it.
    bool StandsInWorld = false;
    /// Of what stands in the world: how finely letters are drawn.
    float PixelsPerUnitInWorld = 2;

    static void Describe(TypeOf<Canvas>& type);

    float Width() const { return Size().X; }
    float Height() const { return Size().Y; }
    Vector2 Size() const;
    float PixelsPerUnit() const;

    /// Positions count from the canvas's lower left corner; points of the screen in pixels from its upper left; points
    /// of the viewport from (0, 0) at the lower left to (1, 1).
    Vector2 FromScreen(Vector2 screenPoint) const;
    Vector2 ToScreen(Vector2 position) const;
    Vector2 FromViewport(Vector2 viewportPoint) const
    {
        return {viewportPoint.X * Width(), viewportPoint.Y * Height()};
    }
    Vector2 ToViewport(Vector2 position) const { return {position.X / Width(), position.Y / Height()}; }

    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
