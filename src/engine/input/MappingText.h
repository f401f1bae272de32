#pragma once
#include "engine/input/InputPlayer.h"

namespace tarnwick
{

class Input;

/// A mapping as it is stored in files: with names, so that it stays valid when actions are added.
struct MappingText
{
    std::string Action;
    std::string Element;
    AxisRange Range = AxisRange::Full;
    bool IsNegative = false;
    static void Describe(TypeOf<MappingText>& type);
};

/// Rules for which controls the player can map to which actions. The game's rules are in App::Kept.
struct ControlRules
{
    struct Situation
    {
        std::string Name;
        std::vector<std::string> Actions;
        static void Describe(TypeOf<Situation>& type);
    };
    /// Groups of actions that are needed at the same time. Actions that are in no group are needed in all of them.
    std::vector<Situation> Situations;
    /// The actions that mouse movement can be mapped to.
    std::vector<std::string> MovedByMouse;
    /// Actions that never stay without a control. If another action takes theirs, they move to a free one.
    std::vector<std::string> AlwaysMapped;

    /// True if the same key must not be mapped to both actions.
    bool Clash(const InputAction& a, const InputAction& b) const;
    static void Describe(TypeOf<ControlRules>& type);
};

/// The game's controls, as stored in data/input/Controls.json.
struct ControlsFile
{
    ControlRules Rules;
    std::vector<InputAction> Actions;
    std::vector<MappingText> Keyboard, Mouse, Joystick;
    static void Describe(TypeOf<ControlsFile>& type);
};

/// Mappings with unknown actions or elements are left out.
std::vector<ElementMapping> ReadMappings(const Input& input, ControllerKind kind,
                                         const std::vector<MappingText>& texts);
std::vector<MappingText> WriteMappings(const Input& input, ControllerKind kind,
                                       const std::vector<ElementMapping>& mappings);

} // namespace tarnwick
