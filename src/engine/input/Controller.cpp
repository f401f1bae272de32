#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include <cmath>

namespace tarnwick
{

Controller::Controller(int id, ControllerKind kind, std::string name, std::string hardware)
    : Id(id), Kind(kind), Name(std::move(name)), Hardware(std::move(hardware))
{
    size_t count = kind == ControllerKind::Keyboard ? KeyCount
                   : kind == ControllerKind::Mouse  ? EnumEntries<MouseElement>().size()
                                                    : EnumEntries<PadElement>().size();
    _now.resize(count);
    _before.resize(count);
}

int Controller::ButtonThatWentDown() const
{
    for (int i = 0; i < ElementCount(); ++i)
        if (IsButton(i) && WentDown(i))
            return i;
    return -1;
}

int Controller::Pushed(int element) const
{
    auto end = [](float value) { return value > 0.7f ? 1 : value < -0.7f ? -1 : 0; };
    return end(Value(element)) == end(before(element)) ? 0 : end(Value(element));
}

bool Controller::IsInUse() const
{
    for (int i = 0; i < ElementCount(); ++i)
        if (IsButton(i)     ? WentDown(i)
            : isMovement(i) ? Value(i) != 0
                            : std::abs(Value(i)) > 0.25f && std::abs(Value(i) - before(i)) > 0.02f)
            return true;
    return false;
}

bool Controller::IsButton(int element) const
{
    return Kind == ControllerKind::Keyboard ||
           element >= static_cast<int>(Kind == ControllerKind::Mouse ? static_cast<int>(MouseElement::Left)
                                                                     : static_cast<int>(PadElement::South));
}

bool Controller::HasTwoEnds(int element) const
{
    return isMovement(element) || (!IsButton(element) && element < static_cast<int>(PadElement::LeftTrigger));
}

bool Controller::isMovement(int element) const
{
    return Kind == ControllerKind::Mouse && element < static_cast<int>(MouseElement::Left);
}

std::string Controller::ElementName(int element) const
{
    if (!isKnown(element))
        return {};
    switch (Kind)
    {
    case ControllerKind::Keyboard:
        return KeyLabel(static_cast<Key>(element));
    case ControllerKind::Mouse:
        return Spaced(EnumName(static_cast<MouseElement>(element))) + (IsButton(element) ? " Button" : "");
    default:
        return Spaced(EnumName(static_cast<PadElement>(element)));
    }
}

int Controller::ElementNamed(std::string_view name) const
{
    for (int i = 0; i < ElementCount(); ++i)
        if (ElementName(i) == name)
            return i;
    Key key;
    MouseElement mouse;
    PadElement pad;
    int element = Kind == ControllerKind::Keyboard ? (EnumValue(name, key) ? static_cast<int>(key) : -1)
                  : Kind == ControllerKind::Mouse  ? (EnumValue(name, mouse) ? static_cast<int>(mouse) : -1)
                                                   : (EnumValue(name, pad) ? static_cast<int>(pad) : -1);
    return isKnown(element) ? element : -1;
}

void Controller::Set(int element, float value)
{
    if (_input && isKnown(element) && std::isfinite(value))
        _input->report({.Device = this, .Element = element, .Value = value});
}

void Controller::beginFrame()
{
    _before = _now;
    for (int i = 0; i < ElementCount(); ++i)
        if (isMovement(i))
            _now[static_cast<size_t>(i)] = 0;
}

} // namespace tarnwick
