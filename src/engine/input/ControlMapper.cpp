#include "engine/input/ControlMapper.h"
#include "engine/input/Input.h"
#include "engine/input/MappingText.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
Input& input() { return App::Current().Get<Input>(); }
const ControlRules& rules() { return App::Current().Kept<ControlRules>(); }
/// True if the mapping belongs to this row, which is one end of an action.
bool serves(const ControlMapper::Row& row, const ElementMapping& mapping)
{
    return mapping.Action == row.Action && mapping.IsNegative == row.IsNegative;
}

/// Removes all mappings from a map for which `taken` returns true. If that applies to only one end of a stick, the
/// other end stays.
void takeOut(ControlMap& map, const std::function<bool(const ElementMapping&)>& taken)
{
    const Controller sample(0, map.Kind, {});
    std::vector<ElementMapping> left;
    for (const ElementMapping& mapping : map.Mappings)
    {
        const InputAction* action = input().FindAction(mapping.Action);
        const bool isWhole = mapping.Range == AxisRange::Full && sample.HasTwoEnds(mapping.Element);
        const ElementMapping upper{mapping.Action, mapping.Element, AxisRange::Positive, mapping.IsNegative},
            lower{mapping.Action, mapping.Element, AxisRange::Negative, !mapping.IsNegative};
        if (!action || !action->IsMappable || !(isWhole ? taken(upper) || taken(lower) : taken(mapping)))
            left.push_back(mapping);
        else if (isWhole)
            for (const ElementMapping& end : {upper, lower})
                if (!taken(end) && (action->IsAxis() || !end.IsNegative))
                    left.push_back(end);
    }
    map.Mappings = std::move(left);
}
} // namespace

std::vector<ControlMapper::Row> ControlMapper::Rows() const
{
    std::vector<Row> rows;
    for (const InputAction& action : input().Actions)
        if (action.IsMappable)
        {
            rows.push_back({action.Id, false, Label(action.IsAxis() ? action.Positive : action.Name)});
            if (action.IsAxis())
                rows.push_back({action.Id, true, Label(action.Negative)});
        }
    return rows;
}

std::string ControlMapper::Elements(const Row& row, ControllerKind kind) const
{
    std::string text;
    for (const Controller* controller : input().Player().Controllers())
        if (controller->Kind == kind)
        {
            for (const ElementMapping& mapping : input().Player().MappingsOf(row.Action, *controller))
            {
                const bool isWhole = mapping.Range == AxisRange::Full && controller->HasTwoEnds(mapping.Element);
                if (!isWhole && !serves(row, mapping))
                    continue;
                const AxisRange end = !isWhole               ? mapping.Range
                                      : serves(row, mapping) ? AxisRange::Positive
                                                             : AxisRange::Negative;
                text += (text.empty() ? "" : ", ") + nameOf(*controller, mapping.Element, end);
            }
            break; // the first controller represents all of its kind
        }
    return text;
}

bool ControlMapper::TakesMovement(const Row& row) const
{
    const InputAction* action = input().FindAction(row.Action);
    return action && std::ranges::count(rules().MovedByMouse, action->Name) > 0;
}

std::string ControlMapper::nameOf(const Controller& controller, int element, AxisRange range) const
{
    const std::string name = controller.ElementName(element);
    if (range == AxisRange::Full)
        return Label(name);
    const char* end = range == AxisRange::Positive ? " +" : " -";
    auto label = Labels.find(name + end);
    return label == Labels.end() ? Label(name) + end : label->second;
}

void ControlMapper::Open()
{
    if (_open)
        return;
    _open = true;
    _robbed.clear();
    _before = input().Player().Maps;
    _layoutBefore = input().Layout();
}

void ControlMapper::Close(bool save)
{
    if (!_open)
        return;
    StopListening();
    _open = false;
    if (!save)
    {
        for (ControlMap& map : _before)
            input().FollowLayout(map, _layoutBefore, true);
        input().Player().SetMaps(std::move(_before));
    }
    else if (input().Store)
        input().Store->Save();
    Closed();
}

void ControlMapper::Reset()
{
    StopListening();
    _robbed.clear();
    for (ControllerKind kind : {ControllerKind::Joystick, ControllerKind::Keyboard, ControllerKind::Mouse})
        input().Player().LoadDefaults(kind);
    Changed();
}

void ControlMapper::Listen(const Row& row, ControllerKind kind)
{
    _row = row;
    _kind = kind;
    _listening = true;
    _listensSince = Time().UnscaledNow;
    input().Player().IsDeaf = true;
}

std::string ControlMapper::Label(const std::string& text) const
{
    auto label = Labels.find(text);
    return label == Labels.end() ? text : label->second;
}

void ControlMapper::StopListening()
{
    if (_listening)
        input().Player().IsDeaf = false;
    _listening = false;
}

bool ControlMapper::isTaken(const Controller& controller, int element) const
{
    const InputAction* wanted = input().FindAction(_row.Action);
    const ControlMap* map = input().Player().MapOf(controller);
    return map && wanted &&
           std::ranges::any_of(map->Mappings,
                               [&](const ElementMapping& mapping)
                               {
                                   const InputAction* action = input().FindAction(mapping.Action);
                                   return mapping.Element == element && action && !action->IsMappable &&
                                          rules().Clash(*action, *wanted);
                               });
}

void ControlMapper::serve(const Controller& controller, ElementMapping mapping)
{
    ControlMap* map = input().Player().MapOf(controller);
    const InputAction* wanted = input().FindAction(mapping.Action);
    if (!map || !wanted)
        return;
    std::vector<Row> robbed;
    takeOut(*map,
            [&](const ElementMapping& other)
            {
                if (serves(_row, other))
                    return true;
                const bool clashes = other.Element == mapping.Element && other.Range == mapping.Range &&
                                     rules().Clash(*input().FindAction(other.Action), *wanted);
                if (clashes)
                    robbed.push_back({other.Action, other.IsNegative, {}});
                return clashes;
            });
    map->Mappings.push_back(mapping);
    input().Player().MapLostActions(*map);
    _robbed.clear();
    for (const Row& row : Rows())
        if (std::ranges::any_of(robbed, [&](const Row& one)
                                { return one.Action == row.Action && one.IsNegative == row.IsNegative; }))
            _robbed.push_back(row.Name);
}

void ControlMapper::OnFrame()
{
    const double waited = Time().UnscaledNow - _listensSince;
    if (!_listening || waited == 0) // the press that started the listening must not be mapped itself
        return;
    if (input().WentDown(Key::Escape) || waited > 5)
        return StopListening();
    // Ignores mouse movement, because a hand that reaches for a button moves the mouse.
    const int first =
        _kind == ControllerKind::Mouse && !TakesMovement(_row) ? static_cast<int>(MouseElement::Wheel) : 0;
    for (const Controller* controller : input().Player().Controllers())
        for (int element = first; controller->Kind == _kind && element < controller->ElementCount(); ++element)
            if (int end = controller->Pushed(element))
            {
                if (isTaken(*controller, element))
                {
                    _listensSince = Time().UnscaledNow;
                    return Refused(Label(controller->ElementName(element)));
                }
                const AxisRange range = !controller->HasTwoEnds(element) ? AxisRange::Full
                                        : end > 0                        ? AxisRange::Positive
                                                                         : AxisRange::Negative;
                serve(*controller, {_row.Action, element, range, _row.IsNegative});
                StopListening();
                Changed();
                return;
            }
}

void ControlMapper::OnDisabled() { StopListening(); }

} // namespace tarnwick
