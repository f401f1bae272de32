#pragma once
#include "engine/input/Controller.h"
#include "engine/world/Callback.h"

namespace tarnwick
{

class Input;
template <class T>
class TypeOf;

/// Something that a player does, on any device: "Jump", "Move Forward". The id never changes. Saved mappings contain
/// the name.
struct InputAction
{
    int Id = 0;
    std::string Name;
    /// For an axis: the names of its two directions.
    std::string Positive, Negative;
    bool IsAxis() const { return !Negative.empty(); }
    /// True if the player can remap it.
    bool IsMappable = true;
    static void Describe(TypeOf<InputAction>& type);
};

enum class AxisRange
{
    Full,
    Positive,
    Negative
};

/// Maps an element of a controller to an action.
struct ElementMapping
{
    int Action = 0;
    int Element = 0;
    /// For an axis: the part of it that is used.
    AxisRange Range = AxisRange::Full;
    /// Drives the action in the negative direction, like the key for "back". Inverts a full axis.
    bool IsNegative = false;
    bool operator==(const ElementMapping&) const = default;
};

/// A player's mappings for one kind of controller and, for game controllers, one model.
struct ControlMap
{
    ControllerKind Kind = ControllerKind::Keyboard;
    std::string Hardware;
    bool IsEnabled = true;
    std::vector<ElementMapping> Mappings;
};

/// A player, with their controllers and mappings. The game queries actions, never devices. An unknown action is
/// reported as not pressed.
class InputPlayer
{
public:
    InputPlayer(Input& input, int id, std::string name) : Id(id), Name(std::move(name)), _input(input) {}
    const int Id;
    const std::string Name;

    bool IsHeld(int action) const { return state(action).Held; }
    bool WentDown(int action) const { return state(action).Held && !state(action).Before; }
    bool WentUp(int action) const { return !state(action).Held && state(action).Before; }
    /// -1..1, or this frame's movement if it comes from a mouse.
    float Axis(int action) const { return state(action).Axis; }
    bool IsHeld(std::string_view action) const { return IsHeld(numberOf(action)); }
    bool WentDown(std::string_view action) const { return WentDown(numberOf(action)); }
    bool WentUp(std::string_view action) const { return WentUp(numberOf(action)); }
    float Axis(std::string_view action) const { return Axis(numberOf(action)); }

    const std::vector<Controller*>& Controllers() const { return _controllers; }
    /// The game controllers among them.
    std::vector<Controller*> Joysticks() const;
    bool Holds(const Controller& controller) const;
    /// Takes the controller away from any other player.
    void Take(Controller& controller);
    /// The controller that was last used, or null before the first input.
    Controller* LastActive() const { return _lastActive; }

    /// In a stable order. May be changed at any time.
    std::vector<ControlMap> Maps;
    /// Replaces all maps. A controller without a map among them gets the one that it would get on connecting.
    void SetMaps(std::vector<ControlMap> maps);
    /// Null if there is none yet.
    ControlMap* MapOf(const Controller& controller);
    /// The mappings for an action on this controller, from all enabled maps, in order.
    std::vector<ElementMapping> MappingsOf(int action, const Controller& controller) const;
    /// Replaces the mappings of all maps of this kind by the defaults of the game.
    void LoadDefaults(ControllerKind kind);
    /// Gives each action of ControlRules::AlwaysMapped a control, if it has none in this map or shares it with an
    /// action that is needed at the same time. Returns true if that has changed the map.
    bool MapLostActions(ControlMap& map) const;

    /// While set, every action is reported as not pressed, because the keys themselves are being read.
    bool IsDeaf = false;
    /// Marks all presses of this frame as handled. Each action is reported as not pressed until its control has been
    /// released.
    void MutePresses();

private:
    friend class Input;
    struct State
    {
        float Axis = 0;
        bool Held = false, Before = false;
        /// The action was pressed while input was ignored. It is ignored until it has been released.
        bool Muted = false;
    };
    const State& state(int action) const;
    int numberOf(std::string_view action) const;
    void advance();
    void giveMap(const Controller& controller);
    bool mapIfLost(const InputAction& action, ControlMap& map) const;
    void drop(const Controller& controller);

    Input& _input;
    std::vector<Controller*> _controllers;
    Controller* _lastActive = nullptr;
    std::vector<State> _states; // parallel to Input::Actions
};

} // namespace tarnwick
