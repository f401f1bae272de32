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

/// What a player may map to what. App::Kept holds that of the game.
struct ControlRules
{
    struct Situation
    {
        std::string Name;
        std::vector<std::string> Actions;
        static void Describe(TypeOf<Situation>& type);
    };
    /// What is wanted at the same moment. Actions that stand in none are wanted in all of them.
    std::vector<Situation> Situations;
    /// Those that a movement of the mouse may serve.
    std::vector<std::string> MovedByMouse;

    /// Whether one key must not serve both.
    bool Clash(const InputAction& a, const InputAction& b) const;
    static void Describe(TypeOf<ControlRules>& type);
};

/// The game's controls as data/input/Controls.json holds them.
struct ControlsFile
{
    ControlRules Rules;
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
