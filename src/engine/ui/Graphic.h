#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Colour.h"
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

class Painter;

/// Something that is drawn on a rectangle. Derive from it to draw custom shapes. Later siblings are drawn above earlier
/// ones.
class Graphic : public Component
{
public:
    Colour Tint = Colour::White();
    /// True if the pointer finds it, and with it the control that it belongs to.
    bool TakesPointer = true;

    static void Describe(TypeOf<Graphic>& type);

    /// Fades to a colour that the tint is multiplied by, within this many real seconds. White shows the graphic
    /// unchanged.
    void FadeTo(const Colour& factor, float seconds);
    const Colour& Fade() const { return _fade; }

    /// Draws in units of the element. `area` is the element's rectangle relative to its pivot.
    virtual void Draw(Painter& painter, const Rect& area) = 0;

    Rectangle* Frame() const;

private:
    friend class Interface;
    friend class Selectable;
    void advance(float seconds);
    Colour _fade = Colour::White(), _fadeFrom = Colour::White(), _fadeTo = Colour::White();
    float _fadeTime = 0, _fadeLength = 0;
    float _dimming = 1; // set by the control that it is a part of
};

} // namespace tarnwick
