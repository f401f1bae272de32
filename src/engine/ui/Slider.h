#pragma once
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// Lets the player choose a number in a range, by dragging or with keys.
class Slider final : public Selectable, public DragReceiver
{
public:
    float Minimum = 0, Maximum = 1;
    bool WholeNumbers = false;
    bool Vertical = false;
    /// Extends from the lower end to the value. Its parent is the track.
    Ref<Rectangle> Filled;
    /// Placed at the value. Its parent is the track.
    Ref<Rectangle> Handle;
    std::vector<BoundCall> OnChanged;
    Signal<float> Changed;

    static void Describe(TypeOf<Slider>& type);
    /// Always in the range.
    float Value() const { return fitting(_value); }
    /// Raises the change event before it returns, if the value differs.
    void SetValue(float value);
    /// The position in the range, 0..1.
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
    Vector2 _grip; // from the centre of the handle to the finger, in pixels
};

} // namespace tarnwick
