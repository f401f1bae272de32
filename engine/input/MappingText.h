#pragma once
#include "engine/input/InputPlayer.h"

namespace tarnwick
{

class Input;

/// A mapping as files hold it: by names, so that it survives new actions.
struct MappingText
{
    std::string Action;
    std::string Element;
    AxisRange Range = AxisRange::Full;
    bool IsNegative = false;
    static void Describe(TypeOf<MappingText>& type);
};

/// The game's controls as data/input/Controls.json holds them.
struct ControlsFile
{
    std::vector<InputAction> Actions;
    std::vector<MappingText> Keyboard, Mouse, Joystick;
    static void Describe(TypeOf<ControlsFile>& type);
};

/// Those of unknown actions and elements are left out.
std::vector<ElementMapping> ReadMappings(const Input& input, ControllerKind kind,
                                         const std::vector<MappingText>& texts);
std::vector<MappingText> WriteMappings(const Input& input, ControllerKind kind,
                                       const std::vector<ElementMapping>& mappings);

} // namespace tarnwick
