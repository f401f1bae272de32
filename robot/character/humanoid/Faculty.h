#pragma once
#include "core/foundation/GlobalEvents.h"
#include "engine/world/Callback.h"
#include "net/schema/MechBodyPartID.h"
#include <array>
#include <set>
#include <string_view>

namespace tarnwick
{

class Animator;
class Character;
class CharacterModel;
class EnergySource;
class FirstPersonMover;
class FirstPersonMoverState;
class FPMoveCommand;
class FPMoveCommandInput;
class FPMoveCommandResult;
class Object;
class Property;
struct Vector3;
class UpgradeCollection;

struct Faculties;

/// A command as it is being executed. What must happen once (animations, sounds, events) belongs to its first
/// execution.
struct CommandStep
{
    const FPMoveCommand& Command;
    const FPMoveCommandInput& Input;
    int ServerFrame;
    bool IsFirstExecution;
    bool IsImmobile = false;
};

/// Which ways a command pushes, whether or not the robot goes there.
struct Push
{
    explicit Push(const FPMoveCommandInput& input);
    bool Forward, Back, Left, Right;
};

/// A value as each of the commands that may be unconfirmed has left it.
template <class T>
class CommandHistory
{
public:
    void Save(int serverFrame, const T& value) { _entries[placeOf(serverFrame)] = {serverFrame, value}; }
    /// Leaves the value alone when that command is forgotten.
    bool Restore(int serverFrame, T& value) const
    {
        const Entry& entry = _entries[placeOf(serverFrame)];
        if (entry.ServerFrame != serverFrame)
            return false;
        value = entry.Value;
        return true;
    }

private:
    struct Entry
    {
        int ServerFrame = -1;
        T Value{};
    };
    size_t placeOf(int serverFrame) const { return static_cast<size_t>(serverFrame) % _entries.size(); }

    std::array<Entry, 128> _entries;
};

/// One of the things that a FirstPersonMover can do, with the state that it takes. It alone writes that state; the
/// others ask it. Its tuning stands on the robot, where templates name it, and the robot says when its turn has come.
class Faculty
{
public:
    explicit Faculty(Faculties& its);
    Faculty(const Faculty&) = delete;
    virtual ~Faculty() = default;

    /// The robot is attached: follow its replicated state.
    virtual void Listen(FirstPersonMoverState&) {}
    /// The model has come, perhaps after the first values of the state.
    virtual void ShowState() {}
    /// After each command: what the server's result carries goes there, all else that the next command depends on
    /// into a CommandHistory.
    virtual void Save(int /*serverFrame*/, FPMoveCommandResult&) {}
    /// A correction: back to what that command has left. The later ones are executed again.
    virtual void Restore(int /*serverFrame*/, const FPMoveCommandResult&) {}

protected:
    // The replicated state: none while the robot is detached, and on peers that are not meant.
    FirstPersonMoverState* state() const;
    /// To write what others shall see.
    FirstPersonMoverState* ownState() const;
    /// Where another peer's keys move it.
    const FirstPersonMoverState* uncontrolledState() const;
    /// Where its commands are not executed at all.
    const FirstPersonMoverState* observedState() const;
    template <class F>
    void listen(Property& property, void (F::*changed)())
    {
        addCallback(property, [self = static_cast<F*>(this), changed] { (self->*changed)(); });
    }

    // Each may be none.
    CharacterModel* model() const;
    Object* cameraHolder() const;
    Animator* cameraAnimator() const;
    /// The robot's own, also while it rides.
    EnergySource* energy() const;
    UpgradeCollection* upgrades() const;

    // What the robot keeps as every robot does.
    std::set<MechBodyPartType>& damagedBodyParts() const;
    void rememberKicker(Character* kicker) const;
    bool hasEverHadLocalControl() const;
    bool hasCameraLookAtTarget() const;
    const Vector3& cameraHolderPlace() const;
    /// Null: they are for itself alone.
    void forwardKeysTo(Character* mount) const;
    static Faculties& facultiesOf(FirstPersonMover& other);

    // For both halves of the body, when there is a model.
    void playBoth(std::string_view animationName) const;
    void setBothBools(std::string_view property, bool value) const;
    /// On the bus, when it is the robot of this peer's player.
    void tellPlayer(Event<> event) const;

    FirstPersonMover& _robot;
    Faculties& _its;

private:
    void addCallback(Property& property, std::function<void()> changed);
};

} // namespace tarnwick
