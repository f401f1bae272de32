#include "engine/input/MappingText.h"
#include "engine/describe/TypeOf.h"
#include "engine/input/Input.h"
#include <algorithm>

namespace tarnwick
{

void InputAction::Describe(TypeOf<InputAction>& type)
{
    type.Field("Id", &InputAction::Id);
    type.Field("Name", &InputAction::Name);
    type.Field("Positive", &InputAction::Positive);
    type.Field("Negative", &InputAction::Negative);
    type.Field("IsMappable", &InputAction::IsMappable);
}

void MappingText::Describe(TypeOf<MappingText>& type)
{
    type.Field("Action", &MappingText::Action);
    type.Field("Element", &MappingText::Element);
    type.Field("Range", &MappingText::Range);
    type.Field("IsNegative", &MappingText::IsNegative);
}

void ControlRules::Situation::Describe(TypeOf<Situation>& type)
{
    type.Field("Name", &Situation::Name);
    type.Field("Actions", &Situation::Actions);
}

void ControlRules::Describe(TypeOf<ControlRules>& type)
{
    type.Field("Situations", &ControlRules::Situations);
    type.Field("MovedByMouse", &ControlRules::MovedByMouse);
    type.Field("AlwaysMapped", &ControlRules::AlwaysMapped);
}

bool ControlRules::Clash(const InputAction& a, const InputAction& b) const
{
    const auto isIn = [](const Situation& situation, const InputAction& action)
    { return std::ranges::count(situation.Actions, action.Name) > 0; };
    const auto isAlways = [&](const InputAction& action)
    { return std::ranges::none_of(Situations, [&](const Situation& one) { return isIn(one, action); }); };
    return isAlways(a) || isAlways(b) ||
           std::ranges::any_of(Situations, [&](const Situation& one) { return isIn(one, a) && isIn(one, b); });
}

void ControlsFile::Describe(TypeOf<ControlsFile>& type)
{
    type.Field("Rules", &ControlsFile::Rules);
    type.Field("Actions", &ControlsFile::Actions);
    type.Field("Keyboard", &ControlsFile::Keyboard);
    type.Field("Mouse", &ControlsFile::Mouse);
    type.Field("Joystick", &ControlsFile::Joystick);
}

std::vector<ElementMapping> ReadMappings(const Input& input, ControllerKind kind, const std::vector<MappingText>& texts)
{
    Controller sample(0, kind, {});
    std::vector<ElementMapping> mappings;
    for (const MappingText& text : texts)
        if (const InputAction* action = input.FindAction(text.Action))
            if (int element = sample.ElementNamed(text.Element); element >= 0)
                mappings.push_back({action->Id, element, text.Range, text.IsNegative});
    return mappings;
}

std::vector<MappingText> WriteMappings(const Input& input, ControllerKind kind,
                                       const std::vector<ElementMapping>& mappings)
{
    Controller sample(0, kind, {});
    std::vector<MappingText> texts;
    for (const ElementMapping& mapping : mappings)
        if (const InputAction* action = input.FindAction(mapping.Action))
            texts.push_back({action->Name, sample.ElementName(mapping.Element), mapping.Range, mapping.IsNegative});
    return texts;
}

} // namespace tarnwick
