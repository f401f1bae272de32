#pragma once

#include "core/foundation/Singleton.h"

namespace tarnwick
{

class Rectangle;

/// Converts between the world, the screen and the root of the interface. Positions there count from its lower left
/// corner, in its units.
class UIManager : public Singleton<UIManager>
{
public:
    Ref<Rectangle> UIRoot;

    static void Describe(TypeOf<UIManager>& type);

    /// As the main camera sees it; the lower left corner while there is none.
    Vector2 GetUIRootAnchoredPosition(const Vector3& worldPosition) const;
    /// With `respectCameraRect` the viewport is the part of the screen that the player's camera fills.
    Vector2 GetUIRootAnchoredPositionFromViewportPosition(const Vector3& viewportPosition,
                                                          bool respectCameraRect) const;
    Vector2 GetUIRootAnchoredPositionFromMousePosition() const;
    Vector2 GetViewportPositionFromAnchoredPosition(Vector2 anchoredPosition) const;
    float GetScreenHeight() const;

    /// The topmost picture or text there belongs to the root.
    bool IsMouseOverUIElement() const;
    /// Whatever lies above it.
    bool IsMouseOverUIElement(const Object& uiElement) const;

    /// Says "ScreenDimensionsChanged" from now on.
    void OnStarted() override;
};

} // namespace tarnwick
