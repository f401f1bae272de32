#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

class Slider;
class TextInput;

/// Shows all shades of one hue: greyer to the left, darker towards the bottom. The pointer picks one of them.
class ShadeArea final : public Graphic, public PointerReceiver, public DragReceiver
{
public:
    /// Saturation (X) and brightness (Y) of the chosen shade, 0..1 each.
    float Hue = 0;
    Vector2 Chosen{0, 1};
    /// Raised when the pointer picks a shade.
    Signal<> Changed;

    static void Describe(TypeOf<ShadeArea>& type);
    void Draw(Painter& painter, const Rect& area) override;
    void OnPointerDown(const PointerEvent& event) override { follow(event.Position); }
    void OnDrag(const PointerEvent& event) override { follow(event.Position); }
    bool DragsAtOnce() const override { return true; }

private:
    void follow(Vector2 screenPoint);
};

/// Shows all hues, from left to right.
class HueStrip final : public Graphic
{
public:
    static void Describe(TypeOf<HueStrip>& type);
    void Draw(Painter& painter, const Rect& area) override;
};

/// Lets the player pick a colour by eye or type it as "RRGGBB". The colour is always opaque.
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
    /// Raises the change event before it returns, if the value differs.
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
