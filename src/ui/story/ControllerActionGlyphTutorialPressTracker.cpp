#include "ui/story/ControllerActionGlyphTutorialPressTracker.h"
#include "core/input/navigation/ControllerActionGlyph.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

namespace
{
bool isPerformed(const ControllerActionGlyph& glyph)
{
    constexpr float pushed = 0.7f;
    const InputPlayer& player = App::Current().Get<Input>().Player();
    const MobileCtrLib* thumbs = MobileCtrLib::Instance();
    if (glyph.ActionAxisRange == AxisRange::Full)
        return player.IsHeld(glyph.ActionName) ||
               (thumbs && (thumbs->StateOf(glyph.ActionName) == ButtonState::Pressed ||
                           thumbs->StateOf(glyph.ActionName) == ButtonState::Held));
    const float axis = player.Axis(glyph.ActionName) + (thumbs ? thumbs->Pushed(glyph.ActionName) : 0);
    return glyph.ActionAxisRange == AxisRange::Positive ? axis > pushed : axis < -pushed;
}
} // namespace

void ControllerActionGlyphTutorialPressTracker::Describe(TypeOf<ControllerActionGlyphTutorialPressTracker>& type)
{
    type.Field("PressColor", &ControllerActionGlyphTutorialPressTracker::PressColor);
    type.Field("HasPressedColor", &ControllerActionGlyphTutorialPressTracker::HasPressedColor);
}

void ControllerActionGlyphTutorialPressTracker::OnFrame()
{
    const ControllerActionGlyph* glyph = Find<ControllerActionGlyph>();
    if (!glyph)
        return;
    _isCurrentlyPressing = isPerformed(*glyph);
    _hasBeenPressed |= _isCurrentlyPressing;
    if (!_hasBeenPressed)
        return;
    // Keys without a picture of their own are shown as their name on a keycap.
    Image* keycap = glyph->TextFrame ? glyph->TextFrame->Find<Image>() : nullptr;
    for (Graphic* part : std::initializer_list<Graphic*>{glyph->ImageToRenderAs, glyph->FallBackText, keycap})
        if (part)
            part->Tint = _isCurrentlyPressing ? PressColor : HasPressedColor;
}

} // namespace tarnwick
