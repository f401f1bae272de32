#include "engine/ui/ColourPicker.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"

namespace tarnwick
{

void ShadeArea::Describe(TypeOf<ShadeArea>& type) { type.Base<Graphic>(); }

void ShadeArea::Draw(Painter& painter, const Rect& area)
{
    const Colour full = Colour::FromHsb(Hue, 1, 1), white = Colour::White(), black, clear = Colour::Clear();
    painter.Area(area, {white, white, full, full});
    painter.Area(area, {black, clear, clear, black});
    const Vector2 at(area.X + area.Width * Chosen.X, area.Y + area.Height * Chosen.Y);
    for (auto [size, tint] :
         {std::pair(16.0f, black), {12.0f, white}, {8.0f, Colour::FromHsb(Hue, Chosen.X, Chosen.Y)}})
        painter.Area(Rect{at.X - size / 2, at.Y - size / 2, size, size}, tint);
}

void ShadeArea::follow(Vector2 screenPoint)
{
    const std::optional<Vector2> point = Frame()->FromScreen(screenPoint);
    if (!point)
        return;
    const Rect area = Frame()->Area();
    Chosen = {InverseLerp(area.X, area.X + area.Width, point->X), InverseLerp(area.Y, area.Y + area.Height, point->Y)};
    Changed();
}

void HueStrip::Describe(TypeOf<HueStrip>& type) { type.Base<Graphic>(); }

void HueStrip::Draw(Painter& painter, const Rect& area)
{
    constexpr int parts = 6; // within each part, two of the three colour channels stay constant
    const float width = area.Width / parts;
    for (int i = 0; i < parts; ++i)
    {
        const Colour from = Colour::FromHsb(static_cast<float>(i) / parts, 1, 1),
                     to = Colour::FromHsb(static_cast<float>((i + 1) % parts) / parts, 1, 1);
        painter.Area(Rect{area.X + width * static_cast<float>(i), area.Y, width, area.Height}, {from, from, to, to});
    }
}

void ColourPicker::Describe(TypeOf<ColourPicker>& type)
{
    type.Field("Shades", &ColourPicker::Shades);
    type.Field("Hue", &ColourPicker::Hue);
    type.Field("Code", &ColourPicker::Code);
    type.Field("Sample", &ColourPicker::Sample);
}

void ColourPicker::OnCreated()
{
    Shades->Changed.Add({*this, [this] { mix(); }});
    Hue->Changed.Add({*this, [this](float) { mix(); }});
    Code->Changed.Add({*this, [this](const std::string& text)
                       {
                           Colour typed;
                           if (!_isShowing && text.size() >= 6 && Colour::FromHex(text, typed))
                               SetValue(typed);
                       }});
    Code->EndEdit.Add({*this, [this](const std::string&) { show(); }});
    show();
}

void ColourPicker::mix()
{
    if (_isShowing)
        return;
    Shades->Hue = Hue->Value();
    take(Colour::FromHsb(Shades->Hue, Shades->Chosen.X, Shades->Chosen.Y));
}

void ColourPicker::SetValue(const Colour& value)
{
    const Colour opaque = value.WithAlpha(1);
    if (opaque == _value)
        return;
    float hue = 0, saturation = 0, brightness = 0;
    opaque.ToHsb(hue, saturation, brightness);
    // Grey has no hue of its own, and black no saturation: the previous ones are kept.
    if (saturation > 0)
        Shades->Hue = hue;
    Shades->Chosen = {brightness > 0 ? saturation : Shades->Chosen.X, Clamp01(brightness)};
    take(opaque);
}

void ColourPicker::take(const Colour& value)
{
    const bool isNew = !(value == _value);
    _value = value;
    show();
    if (isNew)
        Changed(_value);
}

void ColourPicker::show()
{
    _isShowing = true;
    Hue->SetValue(Shades->Hue);
    if (!Code->IsTyping())
        Code->SetText(_value.Hex().substr(0, 6));
    if (Sample)
        Sample->Tint = _value;
    _isShowing = false;
}

} // namespace tarnwick
