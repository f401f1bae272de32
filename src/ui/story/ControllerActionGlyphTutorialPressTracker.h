#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Colours the ControllerActionGlyph on its object while the player performs that action, with a key or a finger, and
/// in another colour from then on.
class ControllerActionGlyphTutorialPressTracker : public Component
{
public:
    Colour PressColor, HasPressedColor;

    static void Describe(TypeOf<ControllerActionGlyphTutorialPressTracker>& type);

    bool HasBeenPressed() const { return _hasBeenPressed; }
    bool IsCurrentlyPressing() const { return _isCurrentlyPressing; }

    void OnFrame() override;

private:
    bool _hasBeenPressed = false, _isCurrentlyPressing = false;
};

} // namespace tarnwick
