#pragma once

#include "core/foundation/Singleton.h"

namespace tarnwick
{

class Rectangle;

/// Converts positions between the world, the screen and the root of the interface. Positions in the root are in its own
/// units, from its lower left corner.
class UIManager : public Singleton<UIManager>
{
public:
    Ref<Rectangle> UIRoot;

    static void Describe(TypeOf<UIManager>& type);

    /// Where the main camera sees `worldPosition`, or the lower left corner if there is no main camera.
    Vector2 GetUIRootAnchoredPosition(const Vector3& worldPosition) const;
    /// If `respectCameraRect` is set, the viewport is the part of the screen that the player's camera fills.
    Vector2 GetUIRootAnchoredPositionFromViewportPosition(const Vector3& viewportPosition,
                                                          bool respectCameraRect) const;
    Vector2 GetUIRootAnchoredPositionFromMousePosition() const;
    Vector2 GetViewportPositionFromAnchoredPosition(Vector2 anchoredPosition) const;
    float GetScreenHeight() const;

    /// True if the topmost picture or text under the mouse belongs to the root.
    bool IsMouseOverUIElement() const;
    /// True if the mouse is over `uiElement`, even if other elements cover it.
    bool IsMouseOverUIElement(const Object& uiElement) const;

    /// From here on, "ScreenDimensionsChanged" is sent whenever the size of the screen changes.
    void OnStarted() override;
};

} // namespace tarnwick
