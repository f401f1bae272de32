#include "ui/hud/PhotoModeControlsDisplay.h"
#include "engine/input/ControlMapper.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

namespace
{
/// Returns the key that tutorials show, too: the last one that is mapped to this end of the action.
std::string shownKey(std::string_view name, bool isNegative)
{
    Input& input = App::Current().Get<Input>();
    std::string key;
    if (const InputAction* action = input.FindAction(name))
        for (const ElementMapping& mapping : input.Player().MappingsOf(action->Id, input.Keyboard()))
            if (mapping.IsNegative == isNegative)
                key = input.Keyboard().ElementName(mapping.Element);
    return App::Current().World.First<ControlMapper>(Look::Everywhere)->Label(key);
}
} // namespace

void PhotoModeControlsDisplay::Describe(TypeOf<PhotoModeControlsDisplay>& type)
{
    type.Field("_fly", &PhotoModeControlsDisplay::_fly);
    type.Field("_up", &PhotoModeControlsDisplay::_up);
    type.Field("_roll", &PhotoModeControlsDisplay::_roll);
}

void PhotoModeControlsDisplay::OnCreated()
{
    App::Current().Get<Input>().LayoutChanged.Add(this, &PhotoModeControlsDisplay::refresh);
}

void PhotoModeControlsDisplay::refresh()
{
    const Input& input = App::Current().Get<Input>();
    _fly->Text = shownKey("Move Forward", false) + " " + shownKey("Move Sideways", true) + " " +
                 shownKey("Move Forward", true) + " " + shownKey("Move Sideways", false);
    _up->Text = shownKey("Jump", false);
    _roll->Text = KeyLabel(input.InPlaceOf(Key::Q)) + " " + KeyLabel(input.InPlaceOf(Key::E));
}

} // namespace tarnwick
