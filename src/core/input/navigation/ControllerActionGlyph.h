#pragma once

#include "engine/input/InputPlayer.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Controller;
class Image;
class Label;
class LocalizedTextField;
class Sprite;

/// Shows which key or button triggers an action on the device that the player is using, as a picture or by name.
class ControllerActionGlyph : public Component
{
public:
    /// A name from data/input/Controls.json.
    std::string ActionName;
    /// Which end of an axis to show.
    AxisRange ActionAxisRange = AxisRange::Full;
    Ref<Label> FallBackText;
    Ref<Image> ImageToRenderAs;
    /// Optional. The picture of a keycap, shown behind the text.
    Ref<Object> TextFrame;
    /// Optional. Shown instead of this glyph while the player uses keys, for the four keys that replace one stick.
    Ref<Object> Keys;
    /// Optional. The picture of the on-screen control, shown while the player uses touch.
    std::shared_ptr<Sprite> TouchPicture;
    /// Optional. The words beside the glyph. While it shows a mouse button, they also name the key that does the same:
    /// "Next weapon (R)". Touchpads have no middle button.
    Ref<LocalizedTextField> Words;

    static void Describe(TypeOf<ControllerActionGlyph>& type);

    void OnEnabled() override { updateHintGlyph(); }
    void OnFrame() override;

private:
    void updateHintGlyph();
    void updateWords();
    std::optional<ElementMapping> findMapping(const Controller& controller, const InputAction& action) const;
    bool findActionGlyph(const Controller& controller, const InputAction& action);
    void showPicture(std::shared_ptr<Sprite> picture);
    void showText(const std::string& text);

    bool _showsMouseButton = false;
};

} // namespace tarnwick
