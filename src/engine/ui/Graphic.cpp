#include "engine/ui/Graphic.h"

namespace tarnwick
{

void Graphic::Describe(TypeOf<Graphic>& type)
{
    type.Field("Tint", &Graphic::Tint);
    type.Field("TakesPointer", &Graphic::TakesPointer);
}

Rectangle* Graphic::Frame() const { return Find<Rectangle>(); }

void Graphic::FadeTo(const Colour& factor, float seconds)
{
    _fadeFrom = _fade, _fadeTo = factor;
    _fadeTime = 0, _fadeLength = seconds;
    if (seconds <= 0)
        _fade = factor;
}

void Graphic::advance(float seconds)
{
    if (_fadeTime >= _fadeLength)
        return;
    _fadeTime += seconds;
    _fade = Lerp(_fadeFrom, _fadeTo, _fadeTime / _fadeLength);
}

} // namespace tarnwick
