#include "engine/input/Input.h"
#include "engine/input/MappingText.h"
#include "engine/world/App.h"
#include <algorithm>
#include <cmath>

namespace tarnwick
{

std::vector<Controller*> InputPlayer::Joysticks() const
{
    std::vector<Controller*> joysticks;
    for (Controller* controller : _controllers)
        if (controller->Kind == ControllerKind::Joystick)
            joysticks.push_back(controller);
    return joysticks;
}

bool InputPlayer::Holds(const Controller& controller) const
{
    return std::find(_controllers.begin(), _controllers.end(), &controller) != _controllers.end();
}

void InputPlayer::Take(Controller& controller)
{
    if (Holds(controller))
        return;
    for (const auto& other : _input.Players())
        other->drop(controller);
    _controllers.push_back(&controller);
    giveMap(controller);
}

void InputPlayer::SetMaps(std::vector<ControlMap> maps)
{
    Maps = std::move(maps);
    for (const Controller* controller : _controllers)
        giveMap(*controller);
}

void InputPlayer::giveMap(const Controller& controller)
{
    if (MapOf(controller))
        return;
    for (const ControlMap& map : _input._defaults)
        if (map.Kind == controller.Kind)
        {
            ControlMap& own = Maps.emplace_back(map);
            own.Hardware = controller.Hardware;
            if (_input.Store && _input.Store->Read(*this, own))
                MapLostActions(own);
        }
}

void InputPlayer::drop(const Controller& controller)
{
    std::erase(_controllers, &controller);
    if (_lastActive == &controller)
        _lastActive = nullptr;
}

ControlMap* InputPlayer::MapOf(const Controller& controller)
{
    for (ControlMap& map : Maps)
        if (map.Kind == controller.Kind && map.Hardware == controller.Hardware)
            return &map;
    return nullptr;
}

std::vector<ElementMapping> InputPlayer::MappingsOf(int action, const Controller& controller) const
{
    std::vector<ElementMapping> found;
    for (const ControlMap& map : Maps)
        if (map.IsEnabled && map.Kind == controller.Kind && map.Hardware == controller.Hardware)
            std::copy_if(map.Mappings.begin(), map.Mappings.end(), std::back_inserter(found),
                         [&](const ElementMapping& mapping) { return mapping.Action == action; });
    return found;
}

void InputPlayer::LoadDefaults(ControllerKind kind)
{
    for (ControlMap& map : Maps)
        if (map.Kind == kind)
            for (const ControlMap& fresh : _input._defaults)
                if (fresh.Kind == kind)
                    map.Mappings = fresh.Mappings;
}

bool InputPlayer::MapLostActions(ControlMap& map) const
{
    bool hasChanged = false;
    for (const std::string& name : App::Current().Kept<ControlRules>().AlwaysMapped)
        if (const InputAction* action = _input.FindAction(name))
            hasChanged |= mapIfLost(*action, map);
    return hasChanged;
}

bool InputPlayer::mapIfLost(const InputAction& action, ControlMap& map) const
{
    const auto defaults = std::ranges::find(_input._defaults, map.Kind, &ControlMap::Kind);
    const auto isIts = [&](const ElementMapping& mapping) { return mapping.Action == action.Id; };
    const auto rivalAt = [&](int element)
    {
        return std::ranges::find_if(map.Mappings,
                                    [&](const ElementMapping& mapping)
                                    {
                                        const InputAction* other = _input.FindAction(mapping.Action);
                                        return mapping.Element == element && other && other != &action &&
                                               App::Current().Kept<ControlRules>().Clash(*other, action);
                                    });
    };
    const auto isFree = [&](int element) { return rivalAt(element) == map.Mappings.end(); };
    if (defaults == _input._defaults.end() ||
        std::ranges::any_of(map.Mappings, [&](const ElementMapping& one) { return isIts(one) && isFree(one.Element); }))
        return false;
    const auto home = std::ranges::find_if(defaults->Mappings, isIts);
    if (home == defaults->Mappings.end())
        return false;

    std::vector<int> places{home->Element};
    // If the player has swapped two actions, the one that is there now has left its own place.
    if (const auto rival = rivalAt(home->Element); rival != map.Mappings.end())
        for (const ElementMapping& one : defaults->Mappings)
            if (one.Action == rival->Action)
                places.push_back(one.Element);
    for (const ElementMapping& one : defaults->Mappings)
        places.push_back(one.Element);
    const Controller sample(0, map.Kind, {});
    const auto place =
        std::ranges::find_if(places, [&](int element) { return !sample.HasTwoEnds(element) && isFree(element); });
    if (place == places.end())
        return false;
    std::erase_if(map.Mappings, isIts);
    map.Mappings.push_back({.Action = action.Id, .Element = *place});
    return true;
}

const InputPlayer::State& InputPlayer::state(int action) const
{
    static constexpr State nothing;
    for (size_t i = 0; i < _states.size() && i < _input.Actions.size(); ++i)
        if (_input.Actions[i].Id == action)
            return _states[i];
    return nothing;
}

int InputPlayer::numberOf(std::string_view action) const
{
    const InputAction* found = _input.FindAction(action);
    return found ? found->Id : -1;
}

void InputPlayer::advance()
{
    struct Sum
    {
        float Buttons = 0, Strongest = 0;
        bool IsMovement = false;
    };
    const std::vector<std::string>& movedByMouse = App::Current().Kept<ControlRules>().MovedByMouse;
    std::vector<Sum> sums(_input.Actions.size());
    _states.resize(sums.size());
    for (State& state : _states)
        state.Before = std::exchange(state.Held, false);
    for (Controller* controller : _controllers)
    {
        if (controller->IsInUse())
            _lastActive = controller;
        if (controller->Kind == ControllerKind::Mouse && (_input.MouseIsFinger || _input.MouseFollowsTouch()))
            continue; // fingers only press on-screen controls
        for (const ControlMap& map : Maps)
        {
            if (!map.IsEnabled || map.Kind != controller->Kind || map.Hardware != controller->Hardware)
                continue;
            for (const ElementMapping& mapping : map.Mappings)
            {
                const InputAction* action = _input.FindAction(mapping.Action);
                if (!action)
                    continue;
                auto at = static_cast<size_t>(action - _input.Actions.data());
                float value = controller->Value(mapping.Element);
                if (mapping.Range != AxisRange::Full)
                    value = std::max(0.0f, mapping.Range == AxisRange::Positive ? value : -value);
                if (mapping.IsNegative)
                    value = -value;
                // Mouse movement does not count as a press. Otherwise, MutePresses would interrupt the player's looking
                // around.
                const bool isGlance = controller->Kind == ControllerKind::Mouse &&
                                      mapping.Element < static_cast<int>(MouseElement::Wheel);
                _states[at].Held |= value > 0.5f && !isGlance;
                if (controller->IsButton(mapping.Element))
                {
                    sums[at].Buttons += value;
                    sums[at].IsMovement |= value != 0 && controller->Kind != ControllerKind::Joystick &&
                                           std::ranges::count(movedByMouse, action->Name) > 0;
                }
                else if (std::abs(value) > std::abs(sums[at].Strongest))
                    sums[at].Strongest = value;
            }
        }
    }
    for (size_t i = 0; i < sums.size(); ++i)
    {
        float buttons = std::clamp(sums[i].Buttons, -1.0f, 1.0f);
        // Keys that replace the mouse must turn the view as far in a second, however many frames that has.
        if (sums[i].IsMovement)
            buttons *= Time().UnscaledDelta * 60;
        State& state = _states[i];
        state.Axis = std::abs(buttons) > std::abs(sums[i].Strongest) ? buttons : sums[i].Strongest;
        state.Muted = IsDeaf || (state.Muted && (state.Held || std::abs(state.Axis) > 0.5f));
        if (state.Muted)
            state.Held = false, state.Axis = 0;
    }
}

void InputPlayer::MutePresses()
{
    for (State& state : _states)
        if (state.Held && !state.Before)
            state = {.Muted = true};
}

} // namespace tarnwick
