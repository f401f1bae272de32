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
                if (serves(row, mapping) ||
                    (mapping.Range == AxisRange::Full && !controller->IsButton(mapping.Element)))
                    text += (text.empty() ? "" : ", ") + Label(controller->ElementName(mapping.Element));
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
    stopListening();
    _open = false;
    if (!save)
        input().Player().Maps = std::move(_before);
    else if (input().Store)
        input().Store->Save();
    Closed();
}

void ControlMapper::Reset()
{
    stopListening();
    for (ControllerKind kind : {ControllerKind::Joystick, ControllerKind::Keyboard, ControllerKind::Mouse})
        input().Player().LoadDefaults(kind);
    Changed();
}

void ControlMapper::Listen(const Row& row, ControllerKind kind)
{
    _row = row;
    _kind = kind;
    _listening = true;
    _listensUntil = Time().UnscaledNow + 5;
    input().Player().IsDeaf = true;
}

void ControlMapper::Clear(const Row& row, ControllerKind kind)
{
    for (ControlMap& map : input().Player().Maps)
        if (map.Kind == kind)
            std::erase_if(map.Mappings, [&](const ElementMapping& mapping) { return serves(row, mapping); });
    Changed();
}

std::string ControlMapper::Label(const std::string& text) const
{
    auto label = Labels.find(text);
    return label == Labels.end() ? text : label->second;
}

void ControlMapper::stopListening()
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
    std::erase_if(map->Mappings,
                  [&](const ElementMapping& other)
                  {
                      bool sameEnd = other.Range == mapping.Range || other.Range == AxisRange::Full;
                      return serves(_row, other) || (other.Element == mapping.Element && sameEnd);
                  });
    map->Mappings.push_back(mapping);
}

void ControlMapper::OnFrame()
{
    if (!_listening)
        return;
    if (input().WentDown(Key::Escape) || Time().UnscaledNow > _listensUntil)
    {
        stopListening();
        return;
    }
    for (const Controller* controller : input().Player().Controllers())
    {
        if (controller->Kind != _kind)
            continue;
        ElementMapping mapping{
            .Action = _row.Action, .Element = controller->ButtonThatWentDown(), .IsNegative = _row.IsNegative};
        for (int i = 0; mapping.Element < 0 && i < controller->ElementCount(); ++i)
            if (float value = controller->Value(i); !controller->IsButton(i) && std::abs(value) > 0.7f)
            {
                mapping.Element = i;
                mapping.Range = value > 0 ? AxisRange::Positive : AxisRange::Negative;
            }
        if (mapping.Element < 0)
            continue;
        serve(*controller, mapping);
        stopListening();
        Changed();
        return;
    }
}

void ControlMapper::OnDisabled() { stopListening(); }

} // namespace tarnwick
