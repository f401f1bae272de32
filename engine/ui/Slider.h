#pragma once
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// A number between two ends, dragged or moved by keys.
class Slider final : public Selectable, public DragReceiver
{
public:
    float Minimum = 0, Maximum = 1;
    bool WholeNumbers = false;
    bool Vertical = false;
    /// Reaches from the lower end to the value; its parent is the whole way.
    Ref<Rectangle> Filled;
    /// Stands at the value; its parent is the whole way.
    Ref<Rectangle> Handle;
    std::vector<BoundCall> OnChanged;
    Signal<float> Changed;

    static void Describe(TypeOf<Slider>& type);
    /// Always between the ends.
    float Value() const { return fitting(_value); }
    /// Raises the change event, inside the call, when it differs.
    void SetValue(float value);
    /// 0..1 between the ends.
    float Portion() const { return InverseLerp(Minimum, Maximum, Value()); }
    void SetPortion(float portion) { SetValue(Lerp(Minimum, Maximum, portion)); }

    void OnEnabled() override;
    void OnFrame() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override { follow(event.Position); }
    bool DragsAtOnce() const override { return true; }
    bool OnMove(Direction direction) override;

private:
    float fitting(float value) const;
    void follow(Vector2 screenPoint);
    float _value = 0;
    float _shown = -1;
    Vector2 _grip; // from the handle's middle to the finger, in pixels
};

} // namespace tarnwick
