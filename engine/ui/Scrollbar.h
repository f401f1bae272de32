#pragma once
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// Shows and moves the part of a longer content that is seen. Scroll views lead theirs.
class Scrollbar final : public Selectable, public DragReceiver
{
public:
    bool Vertical = true;
    /// Its parent is the whole way.
    Ref<Rectangle> Handle;
    std::vector<BoundCall> OnChanged;
    Signal<float> Changed;

    static void Describe(TypeOf<Scrollbar>& type);
    /// 0 at the left or lower end, 1 at the other.
    float Value() const { return _value; }
    /// Raises the change event, inside the call, when it differs.
    void SetValue(float value);
    /// The part that is seen, 0..1.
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
    float _grip = 0; // where the handle is held, from its lower end, in parts of the way
};

} // namespace tarnwick
