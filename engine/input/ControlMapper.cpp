#include "engine/input/ControlMapper.h"
#include "engine/input/Input.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
Input& input() { return App::Current().Get<Input>(); }
/// How the listing and the changes see a mapping: which end of an action it serves.
bool serves(const ControlMapper::Row& row, const ElementMapping& mapping)
{
    return mapping.Action == row.Action && mapping.IsNegative == row.IsNegative;
}

/// Takes out of a map whatever is `taken`. Of a whole stick that may be one end; the other then stays.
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
                text += (text.empty() ? "" : ", ") + Label(controller->ElementName(mapping.Element));
                if (mapping.Range != AxisRange::Full)
                    text += mapping.Range == AxisRange::Positive ? " +" : " -";
            }
            break; // those of one make stand for all of their kind
        }
    return text;
}

void ControlMapper::Open()
{
    if (_open)
        return;
    _open = true;
    _before = input().Player().Maps;
}

void ControlMapper::Close(bool save)
{
    if (!_open)
        return;
    StopListening();
    _open = false;
    if (!save)
        input().Player().SetMaps(std::move(_before));
    else if (input().Store)
        input().Store->Save();
    Closed();
}

void ControlMapper::Reset()
{
    StopListening();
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

void ControlMapper::Clear(const Row& row, ControllerKind kind)
{
    for (ControlMap& map : input().Player().Maps)
        if (map.Kind == kind)
            takeOut(map, [&](const ElementMapping& mapping) { return serves(row, mapping); });
    Changed();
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

void ControlMapper::serve(const Controller& controller, ElementMapping mapping)
{
    ControlMap* map = input().Player().MapOf(controller);
    if (!map)
        return;
    takeOut(*map, [&](const ElementMapping& other)
            { return serves(_row, other) || (other.Element == mapping.Element && other.Range == mapping.Range); });
    map->Mappings.push_back(mapping);
}

void ControlMapper::OnFrame()
{
    const double waited = Time().UnscaledNow - _listensSince;
    if (!_listening || waited == 0) // the press that asked is no answer
        return;
    if (input().WentDown(Key::Escape) || waited > 5)
        return StopListening();
    const InputAction* action = input().FindAction(_row.Action);
    // A hand that reaches for a button moves the mouse.
    const int first = _kind == ControllerKind::Mouse && action && !action->IsAxis() ? int(MouseElement::Wheel) : 0;
    for (const Controller* controller : input().Player().Controllers())
        for (int element = first; controller->Kind == _kind && element < controller->ElementCount(); ++element)
            if (int end = controller->Pushed(element))
            {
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
