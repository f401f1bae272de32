#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Colour.h"
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

class Painter;

/// Something drawn on a rectangle: derive from it for shapes of one's own. What comes later among siblings is drawn
/// above.
class Graphic : public Component
{
public:
    Colour Tint = Colour::White();
    /// Whether the pointer finds it, and with it the control it belongs to.
    bool TakesPointer = true;

    static void Describe(TypeOf<Graphic>& type);

    /// Multiplies the tint by a colour that is reached after so many real seconds. White shows it as it is.
    void FadeTo(const Colour& factor, float seconds);
    const Colour& Fade() const { return _fade; }

    /// Draws in units of the element; `area` is its rectangle as seen from the pivot.
    virtual void Draw(Painter& painter, const Rect& area) = 0;

    Rectangle* Frame() const;

private:
    friend class Interface;
    friend class Selectable;
    void advance(float seconds);
    Colour _fade = Colour::White(), _fadeFrom = Colour::White(), _fadeTo = Colour::White();
    float _fadeTime = 0, _fadeLength = 0;
    float _dimming = 1; // by the control it is a part of
};

} // namespace tarnwick
