#pragma once
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

/// The root of an interface. Its object's rectangle covers the whole screen. All lengths are in units of the canvas,
/// which are as large as LeastSize allows.
class Canvas final : public Component
{
public:
    /// At least this many units are visible in each direction, on every screen.
    Vector2 LeastSize{1280, 720};
    /// Canvases with a higher order are drawn above those with a lower one and receive the pointer first.
    int Order = 0;
    /// True for a label or panel that is placed in the world and seen by cameras. Its size is in units of its object
    /// and does not follow the screen. The pointer ignores it.
    bool StandsInWorld = false;
    /// The resolution at which letters are drawn on a canvas in the world.
    float PixelsPerUnitInWorld = 2;

    static void Describe(TypeOf<Canvas>& type);

    float Width() const { return Size().X; }
    float Height() const { return Size().Y; }
    Vector2 Size() const;
    float PixelsPerUnit() const;

    /// Positions count from the canvas's lower left corner. Screen points are in pixels from the upper left corner.
    /// Viewport points run from (0, 0) at the lower left to (1, 1).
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
