#pragma once
#include "engine/ui/PointerReceiver.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Lets the mouse drag its object by its collider, in a plane of the world's x and y. All components of the object hear
/// of it by name: "OnDraggingStarted", "OnDraggingUpdated" in every frame and "OnDraggingEnded"; or "OnTapOnDragObject"
/// when it stayed where it was.
class Draggable final : public Component, public WorldPointerReceiver
{
public:
    bool IsDraggingEnabled = true;
    /// Where the plane lies, and where the object goes back to.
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
