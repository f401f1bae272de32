#pragma once
#include "engine/input/Controller.h"
#include "engine/world/Callback.h"

namespace tarnwick
{

class Input;
template <class T>
class TypeOf;

/// Something a player does, whatever the device: "Jump", "Move Forward". The number never changes; the name stands in
/// saved mappings.
struct InputAction
{
    int Id = 0;
    std::string Name;
    /// What its two directions are called, for an axis.
    std::string Positive, Negative;
    bool IsAxis() const { return !Negative.empty(); }
    /// Whether the player may map it anew.
    bool IsMappable = true;
    static void Describe(TypeOf<InputAction>& type);
};

enum class AxisRange
{
    Full,
    Positive,
    Negative
};

/// One element of a controller that serves an action.
struct ElementMapping
{
    int Action = 0;
    int Element = 0;
    /// The part of the element that counts, where it is an axis.
    AxisRange Range = AxisRange::Full;
    /// Pulls the action down instead of up: the key for "back"; a whole axis turned round.
    bool IsNegative = false;
    bool operator==(const ElementMapping&) const = default;
};

/// What the elements of one kind (and, for game controllers, model) of controller do for a player.
struct ControlMap
{
    ControllerKind Kind = ControllerKind::Keyboard;
    std::string Hardware;
    bool IsEnabled = true;
    std::vector<ElementMapping> Mappings;
};

/// Somebody who plays, with controllers and mappings. The game asks for actions, never for devices. An unknown action
/// reads as not pressed.
class InputPlayer
{
public:
    InputPlayer(Input& input, int id, std::string name) : Id(id), Name(std::move(name)), _input(input) {}
    const int Id;
    const std::string Name;

    bool IsHeld(int action) const { return state(action).Held; }
    bool WentDown(int action) const { return state(action).Held && !state(action).Before; }
    bool WentUp(int action) const { return !state(action).Held && state(action).Before; }
    /// -1..1, or a movement of this frame where a mouse gives it.
    float Axis(int action) const { return state(action).Axis; }
    bool IsHeld(std::string_view action) const { return IsHeld(numberOf(action)); }
    bool WentDown(std::string_view action) const { return WentDown(numberOf(action)); }
    bool WentUp(std::string_view action) const { return WentUp(numberOf(action)); }
    float Axis(std::string_view action) const { return Axis(numberOf(action)); }

    const std::vector<Controller*>& Controllers() const { return _controllers; }
    /// The game controllers among them.
    std::vector<Controller*> Joysticks() const;
    bool Holds(const Controller& controller) const;
    /// Takes it from whoever had it.
    void Take(Controller& controller);
    /// The one that gave input last; null before the first.
    Controller* LastActive() const { return _lastActive; }

    /// In a stable order. Change them at will.
    std::vector<ControlMap> Maps;
    /// Replaces them all; a controller that finds none among them gets the one that it would get when it connects.
    void SetMaps(std::vector<ControlMap> maps);
    /// Null when there is none yet.
    ControlMap* MapOf(const Controller& controller);
    /// What serves an action on that controller, in enabled maps, in order.
    std::vector<ElementMapping> MappingsOf(int action, const Controller& controller) const;
    /// Replaces all maps of that kind by those the game comes with.
    void LoadDefaults(ControllerKind kind);

    /// While set, every action reads as not pressed: somebody is listening to the bare keys.
    bool IsDeaf = false;
    /// What went down in this frame has been used up: it reads as not pressed until it was let go.
    void MutePresses();

private:
    friend class Input;
    struct State
    {
        float Axis = 0;
        bool Held = false, Before = false;
        /// Pressed while nobody was to hear it: counts again once it was let go.
        bool Muted = false;
    };
    const State& state(int action) const;
    int numberOf(std::string_view action) const;
    void advance();
    void giveMap(const Controller& controller);
    void drop(const Controller& controller);

    Input& _input;
    std::vector<Controller*> _controllers;
    Controller* _lastActive = nullptr;
    std::vector<State> _states; // beside Input::Actions
};

} // namespace tarnwick
