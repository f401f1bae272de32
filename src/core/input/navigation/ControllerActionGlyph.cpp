/*
 * Shows which button triggers an action on the device in use. On each frame updateHintGlyph picks
 * the device, findMapping looks for the element that is mapped to the action, and findActionGlyph
 * shows its picture or else its name. If findActionGlyph returns false, it has left the display
 * alone and the caller can try the next device. updateWords runs last because it needs the
 * _showsMouseButton that updateHintGlyph has just set.
 */
#include "core/input/navigation/ControllerActionGlyph.h"

#include "core/foundation/GameVersionManager.h"
#include "core/input/GlyphTables.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/localization/LocalizedTextField.h"
#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tarnwick
{

void ControllerActionGlyph::Describe(TypeOf<ControllerActionGlyph>& type)
{
    using T = ControllerActionGlyph;
    type.Field("ActionName", &T::ActionName);
    type.Field("ActionAxisRange", &T::ActionAxisRange);
    type.Field("FallBackText", &T::FallBackText);
    type.Field("ImageToRenderAs", &T::ImageToRenderAs);
    type.Field("TextFrame", &T::TextFrame);
    type.Field("Keys", &T::Keys);
    type.Field("TouchPicture", &T::TouchPicture);
    type.Field("Words", &T::Words);
}

void ControllerActionGlyph::OnFrame()
{
    updateHintGlyph();
    if (Words && !Words->LocalizationID.empty())
        updateWords();
}

void ControllerActionGlyph::updateHintGlyph()
{
    // Reset before the early returns. Otherwise updateWords could rely on an action that is no
    // longer found.
    _showsMouseButton = false;
    Input& devices = App::Current().Get<Input>();
    const InputManager* manager = InputManager::Instance();
    const InputAction* action = devices.FindAction(ActionName);
    if (!manager || !action)
        return;
    const InputPlayer& player = devices.Player();
    const bool usesTouch = devices.HasTouchScreen || devices.MouseIsFinger, showsTouch = TouchPicture && usesTouch;
    if (Keys)
    {
        // Keys is shown unless a touch picture or a connected controller takes its place. It
        // replaces the image, and the method ends there. Without an image the code goes on, so the
        // text is still updated.
        const bool usesKeys = !showsTouch && !(manager->IsControllerActive() && !player.Joysticks().empty());
        Keys->SetActive(usesKeys);
        if (usesKeys && ImageToRenderAs)
            return ImageToRenderAs->Self().SetActive(false);
    }
    // If there is no joystick, or it has no mapping for the action, the mouse and keyboard are
    // tried below. Consoles stop before that and keep the current display.
    if (manager->IsControllerActive())
    {
        const std::vector<Controller*> joysticks = player.Joysticks();
        if (!joysticks.empty() && findActionGlyph(*joysticks.front(), *action))
            return;
    }
    if (GameVersionManager::IsConsoleBuild())
        return;
    // The mouse is tried before the keyboard. "N/A" needs a FallBackText, because showText would
    // otherwise just hide the image.
    if (showsTouch)
        showPicture(TouchPicture);
    else if (usesTouch)
        showText({}); // what it belongs to is itself the button
    else if (findActionGlyph(devices.Mouse(), *action))
        _showsMouseButton = true;
    else if (!findActionGlyph(devices.Keyboard(), *action) && FallBackText)
        showText("N/A");
}

void ControllerActionGlyph::updateWords()
{
    Input& devices = App::Current().Get<Input>();
    const Controller& keyboard = devices.Keyboard();
    // Built anew from the translation on each frame, so the key name does not pile up: "Fire" with
    // the key F gives "Fire (F)".
    std::string text = LocalizationManager::Instance()->GetTranslatedString(Words->LocalizationID);
    // _showsMouseButton is only true if FindAction succeeded earlier in this frame, so its result
    // can be dereferenced.
    if (const auto key = _showsMouseButton ? findMapping(keyboard, *devices.FindAction(ActionName)) : std::nullopt)
        text += " (" + keyboard.ElementName(key->Element) + ")";
    Words->Find<Label>()->Text = text;
}

/// Returns the part of the device that triggers the action.
std::optional<ElementMapping> ControllerActionGlyph::findMapping(const Controller& controller,
                                                                 const InputAction& action) const
{
    std::optional<ElementMapping> found;
    for (const ElementMapping& mapping : App::Current().Get<Input>().Player().MappingsOf(action.Id, controller))
    {
        // An element with two ends that is mapped with its full range serves either direction.
        // Otherwise the sign must match: for Negative, a key whose IsNegative is false is passed
        // over. The loop runs to the end, so the last match wins.
        const bool servesBothEnds = mapping.Range == AxisRange::Full && controller.HasTwoEnds(mapping.Element);
        if (ActionAxisRange == AxisRange::Full || servesBothEnds ||
            mapping.IsNegative == (ActionAxisRange == AxisRange::Negative))
            found = mapping;
    }
    return found;
}

bool ControllerActionGlyph::findActionGlyph(const Controller& controller, const InputAction& action)
{
    const std::optional<ElementMapping> found = findMapping(controller, action);
    if (!found)
        return false;

    const InputManager& icons = *InputManager::Instance();
    std::shared_ptr<Sprite> picture;
    if (controller.Kind == ControllerKind::Keyboard)
        picture = icons.GetKeyboardIcon(found->Element);
    else if (controller.Kind == ControllerKind::Mouse)
        picture = icons.GetMouseIcon(found->Element);
    else if (controller.Kind == ControllerKind::Joystick)
    {
        // All controllers have their buttons in the same places, so the table also has pictures for unknown models.
        picture = icons.GetControllerIcon(controller.Hardware, found->Element, found->Range);
        if (!picture)
            picture = icons.GetControllerIcon(GlyphTables::AnyController, found->Element, found->Range);
    }
    if (picture)
        return showPicture(std::move(picture)), true;
    const std::string name = controller.ElementName(found->Element);
    if (!name.empty())
        showText(name);
    return !name.empty();
}

void ControllerActionGlyph::showPicture(std::shared_ptr<Sprite> picture)
{
    if (!ImageToRenderAs)
        return;
    ImageToRenderAs->Sprite = std::move(picture);
    ImageToRenderAs->Self().SetActive(true);
    if (FallBackText)
        FallBackText->Self().SetActive(false);
    if (TextFrame)
        TextFrame->SetActive(false);
}

void ControllerActionGlyph::showText(const std::string& text)
{
    if (ImageToRenderAs)
        ImageToRenderAs->Self().SetActive(false);
    if (!FallBackText)
        return;
    FallBackText->Text = text;
    // An empty text hides the label, and its frame as well.
    FallBackText->Self().SetActive(!text.empty());
    if (TextFrame)
        TextFrame->SetActive(!text.empty());
}

} // namespace tarnwick
