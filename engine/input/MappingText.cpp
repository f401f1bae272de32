#include "engine/input/MappingText.h"
#include "engine/describe/TypeOf.h"
#include "engine/input/Input.h"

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

void ControlsFile::Describe(TypeOf<ControlsFile>& type)
{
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
