#pragma once

#include "engine/input/InputPlayer.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Controller;
class Image;
class Label;
class Sprite;

/// Shows which key or button does something, on the device that the player has in his hands: its picture, or its name.
class ControllerActionGlyph : public Component
{
public:
    /// As in data/input/Controls.json.
    std::string ActionName;
    /// The end of an axis that is meant.
    AxisRange ActionAxisRange = AxisRange::Full;
    Ref<Label> FallBackText;
    Ref<Image> ImageToRenderAs;
    /// Optional: shown together with the text, as the key that it stands on.
    Ref<Object> TextFrame;
    /// Optional: shown while it is a key that serves. For the other three keys that do what one stick does.
    Ref<Object> FurtherKeys;
    /// Optional: the picture of the on-screen control, shown while fingers play.
    std::shared_ptr<Sprite> TouchPicture;

    static void Describe(TypeOf<ControllerActionGlyph>& type);

    void OnEnabled() override { updateHintGlyph(); }
    void OnFrame() override { updateHintGlyph(); }

private:
    void updateHintGlyph();
    bool findActionGlyph(const InputPlayer& player, const Controller& controller, const InputAction& action);
    void showPicture(std::shared_ptr<Sprite> picture);
    void showText(const std::string& text);
};

/// Colours the glyph of its object while the action is pressed, and differently once it has been.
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
