/*
 * Moves an object with the mouse and tells its other components about it. A press records where
 * the object was grabbed, each frame moves it by that offset, and the release decides between the
 * end of a drag and a tap. _isDragging links the three steps, so frames and releases without an
 * accepted press do nothing.
 */
#include "editor/Draggable.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"

namespace tarnwick
{

namespace
{
constexpr float depthOfPointer = 10, leastMovement = 0.05f;
} // namespace

void Draggable::Describe(TypeOf<Draggable>& type)
{
    type.Field("IsDraggingEnabled", &Draggable::IsDraggingEnabled);
    type.Field("ZWhenDragging", &Draggable::ZWhenDragging);
    type.Field("ZNormal", &Draggable::ZNormal);
}

Vector3 Draggable::pointerInWorld() const
{
    const Camera& eye = *Camera::Main();
    const Ray ray = eye.RayThroughPixel(App::Current().Get<Input>().MousePosition());
    // The division measures the depth along the camera's view direction instead of along the ray.
    // If the dot product is 0.5, the point lies 20 units along the ray, but still 10 in front of
    // the camera.
    Vector3 point = ray.Origin + ray.Direction * (depthOfPointer / Dot(ray.Direction, eye.Forward()));
    point.Z = ZWhenDragging;
    return point;
}

void Draggable::setZ(float z) const { Self().SetPosition({Position().X, Position().Y, z}); }

void Draggable::tell(std::string_view method) const
{
    App& app = App::Current();
    const std::span<Component* const> all = Self().Components();
    // Loops over a copy, because a called method may add or remove components. IsAlive skips those
    // that an earlier call has destroyed.
    for (Component* component : std::vector(all.begin(), all.end()))
        if (const MethodInfo* answer = component->IsAlive() ? component->Type().FindMethod(method) : nullptr)
            app.World.Guard(*component, std::string(method).c_str(),
                            [&] { answer->Call(app.Types, dynamic_cast<void*>(component), {}); });
}

void Draggable::OnPointerDown()
{
    if (!IsDraggingEnabled)
        return;
    _isDragging = true;
    _draggingHasMovedPosition = false;
    // Must come before the offset is taken. Both points then have the same z, so the offset has
    // none and the object stays in its dragging plane.
    setZ(ZWhenDragging);
    _initialMouseOffset = pointerInWorld() - Position();
}

void Draggable::OnFrame()
{
    if (!_isDragging)
        return;
    const Vector3 target = pointerInWorld() - _initialMouseOffset;
    // Ignores movements of up to 0.05, so that a slightly shaky click still counts as a tap.
    if (Distance(Position(), target) > leastMovement)
    {
        if (!std::exchange(_draggingHasMovedPosition, true))
            tell("OnDraggingStarted");
        Self().SetPosition(target);
    }
    tell("OnDraggingUpdated");
}

void Draggable::OnPointerUp()
{
    // IsDraggingEnabled is not asked here, so a drag that has begun is still finished after
    // dragging is disabled.
    if (!std::exchange(_isDragging, false))
        return;
    setZ(ZNormal);
    tell(_draggingHasMovedPosition ? "OnDraggingEnded" : "OnTapOnDragObject");
}

} // namespace tarnwick
