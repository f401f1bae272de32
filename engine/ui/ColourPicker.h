#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

class Slider;
class TextInput;

/// All shades of one hue: greyer to the left, darker below. The pointer takes one of them.
class ShadeArea final : public Graphic, public PointerReceiver, public DragReceiver
{
public:
    /// 0..1 each: from grey to full, and from black to bright.
    float Hue = 0;
    Vector2 Chosen{0, 1};
    /// By the pointer.
    Signal<> Changed;

    static void Describe(TypeOf<ShadeArea>& type);
    void Draw(Painter& painter, const Rect& area) override;
    void OnPointerDown(const PointerEvent& event) override { follow(event.Position); }
    void OnDrag(const PointerEvent& event) override { follow(event.Position); }
    bool DragsAtOnce() const override { return true; }

private:
    void follow(Vector2 screenPoint);
};

/// All hues, from left to right.
class HueStrip final : public Graphic
{
public:
    static void Describe(TypeOf<HueStrip>& type);
    void Draw(Painter& painter, const Rect& area) override;
};

/// A colour that the player picks by eye or types as "RRGGBB". It has no transparency.
class ColourPicker final : public Component
{
public:
    Ref<ShadeArea> Shades;
    /// From 0 to 1.
    Ref<Slider> Hue;
    Ref<TextInput> Code;
    /// Shows the colour.
    Ref<Graphic> Sample;
    Signal<const Colour&> Changed;

    static void Describe(TypeOf<ColourPicker>& type);

    const Colour& Value() const { return _value; }
    /// Raises the change event, inside the call, when it differs.
    void SetValue(const Colour& value);

    void OnCreated() override;

private:
    void mix();
    void take(const Colour& value);
    void show();
    Colour _value = Colour::White();
    bool _isShowing = false;
};

} // namespace tarnwick
