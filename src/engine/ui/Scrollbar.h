#pragma once
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// Shows which part of a longer content is visible, and scrolls it. A scroll view updates its own scrollbars.
class Scrollbar final : public Selectable, public DragReceiver
{
public:
    bool Vertical = true;
    /// Its parent is the track.
    Ref<Rectangle> Handle;
    std::vector<BoundCall> OnChanged;
    Signal<float> Changed;

    static void Describe(TypeOf<Scrollbar>& type);
    /// 0 at the left or lower end, 1 at the other end.
    float Value() const { return _value; }
    /// Raises the change event before it returns, if the value differs.
    void SetValue(float value);
    /// The fraction of the content that is visible, 0..1.
    float Size() const { return _size; }
    void SetSize(float size);

    void OnEnabled() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override { follow(event.Position); }
    bool DragsAtOnce() const override { return true; }

private:
    void follow(Vector2 screenPoint);
    void show();
    float _value = 1, _size = 1;
    float _grip = 0; // where the handle is held, from its lower end, as a fraction of the track
};

} // namespace tarnwick
