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

/// A command that is being executed. Things that must only happen once (animations, sounds, events) belong to its first
/// execution.
struct CommandStep
{
    const FPMoveCommand& Command;
    const FPMoveCommandInput& Input;
    int ServerFrame;
    bool IsFirstExecution;
    bool IsImmobile = false;
};

/// The directions in which a command pushes, whether or not the robot moves there.
struct Push
{
    explicit Push(const FPMoveCommandInput& input);
    bool Forward, Back, Left, Right;
};

/// Stores a value for each command that may still be unconfirmed, as it was after that command.
template <class T>
class CommandHistory
{
public:
    void Save(int serverFrame, const T& value) { _entries[placeOf(serverFrame)] = {serverFrame, value}; }
    /// Does not change `value` if that command has been forgotten.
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

/// One of the things that a FirstPersonMover can do, with the state that it needs. Only the faculty itself writes that
/// state; others call its functions. Its tuning values are fields of the robot, where templates can set them. The robot
/// decides when each faculty runs.
class Faculty
{
public:
    explicit Faculty(Faculties& its);
    Faculty(const Faculty&) = delete;
    virtual ~Faculty() = default;

    /// Called when the robot is attached, to follow its replicated state.
    virtual void Listen(FirstPersonMoverState&) {}
    /// Called when the model has been created. That may be after the first values of the state have arrived.
    virtual void ShowState() {}
    /// Called after each command. Values that the server's result contains are written there. Everything else that the
    /// next command depends on goes into a CommandHistory.
    virtual void Save(int /*serverFrame*/, FPMoveCommandResult&) {}
    /// Called for a correction. Restores what that command left; the later commands are then executed again.
    virtual void Restore(int /*serverFrame*/, const FPMoveCommandResult&) {}

protected:
    // The replicated state. These return null while the robot is detached, and on peers that they are not meant for.
    FirstPersonMoverState* state() const;
    /// For writing what other peers should see.
    FirstPersonMoverState* ownState() const;
    /// Only where another peer's keys move the robot.
    const FirstPersonMoverState* uncontrolledState() const;
    /// Only where its commands are not executed at all.
    const FirstPersonMoverState* observedState() const;
    template <class F>
    void listen(Property& property, void (F::*changed)())
    {
        addCallback(property, [self = static_cast<F*>(this), changed] { (self->*changed)(); });
    }

    // These can return null.
    CharacterModel* model() const;
    Object* cameraHolder() const;
    Animator* cameraAnimator() const;
    /// The robot's own energy, even while it is riding.
    EnergySource* energy() const;
    UpgradeCollection* upgrades() const;

    // State that the robot inherits from Character.
    std::set<MechBodyPartType>& damagedBodyParts() const;
    void rememberKicker(Character* kicker) const;
    bool hasEverHadLocalControl() const;
    bool hasCameraLookAtTarget() const;
    const Vector3& cameraHolderPlace() const;
    /// If `mount` is null, the keys only move the robot itself.
    void forwardKeysTo(Character* mount) const;
    static Faculties& facultiesOf(FirstPersonMover& other);

    // For both halves of the body, if there is a model.
    void playBoth(std::string_view animationName) const;
    void setBothBools(std::string_view property, bool value) const;
    /// Dispatches the event if this is the robot of this peer's player.
    void tellPlayer(Event<> event) const;

    FirstPersonMover& _robot;
    Faculties& _its;

private:
    void addCallback(Property& property, std::function<void()> changed);
};

} // namespace tarnwick
