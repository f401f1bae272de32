#pragma once
#include "engine/ui/PointerReceiver.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Lets the mouse drag its object by its collider, in a plane parallel to the world's x and y axes. All components of
/// the object are notified by calling their methods by name: "OnDraggingStarted", "OnDraggingUpdated" in every frame,
/// and "OnDraggingEnded"; or "OnTapOnDragObject" if the object has not moved.
class Draggable final : public Component, public WorldPointerReceiver
{
public:
    bool IsDraggingEnabled = true;
    /// The object's z while it is dragged, and afterwards.
    float ZWhenDragging = -1, ZNormal = 0;

    static void Describe(TypeOf<Draggable>& type);

    void OnPointerDown() override;
    void OnPointerUp() override;
    void OnFrame() override;

private:
    Vector3 pointerInWorld() const;
    void setZ(float z) const;
    void tell(std::string_view method) const;

    bool _isDragging = false, _draggingHasMovedPosition = false;
    Vector3 _initialMouseOffset;
};

} // namespace tarnwick
