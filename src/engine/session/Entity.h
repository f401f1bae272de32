#pragma once
#include "engine/session/Command.h"
#include "engine/session/State.h"
#include "engine/world/Component.h"
#include <deque>

namespace tarnwick
{

class Connection;
class EntityBehaviour;
class NetworkEvent;
class Session;
template <class T>
class TypeOf;

/// Makes an object known to all peers of a session. Put it on the root of a template, before the behaviours that need
/// it. An object that is not attached is an ordinary local one: robots walk on the title screen without a session. The
/// server owns every entity. Destroying its object there removes it on every peer.
class Entity final : public Component
{
public:
    ~Entity() override;

    /// The id by which every peer finds the template.
    int32_t TemplateId = 0;
    /// The class of its replicated state: "FirstPersonMoverState".
    std::string StateType;
    static void Describe(TypeOf<Entity>& type);

    /// Zero while the entity is detached.
    NetworkId Id() const { return _id; }
    bool IsAttached() const { return !_id.IsNone(); }
    bool IsOwner() const;
    /// True if the input of this peer moves it.
    bool HasControl() const { return _hasControl; }
    /// The remote peer that controls it. Null if this peer does, or nobody.
    Connection* Controller() const { return _controller; }
    tarnwick::State* State() const { return _state.get(); }

    /// On the server: turns an object that is not attached into a replicated entity, with a new id and an empty state.
    void Attach();
    /// Keeps the object as a local one. On the server, this applies to all peers.
    void Detach();

    // On the server.
    void TakeControl();
    void AssignControl(Connection& to);
    void RevokeControl();

    /// Call this from SimulateController with the input for this tick.
    void QueueInput(CommandData& input);

    std::string Printed() const;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    friend class Session;
    friend class Replication;
    friend class State;
    friend class EntityBehaviour;

    /// How many frames a command may be ahead of the server's clock, or behind it. A controller has one command per
    /// frame. If more were allowed, it could move faster than the others.
    static constexpr int MostAhead = 30, MostBehind = 120;

    /// The latest values received for a smoothed property.
    struct Track
    {
        struct Sample
        {
            int Frame;
            float Values[7];
        };
        int Property;
        std::vector<Sample> Samples;
    };

    template <class F>
    void eachBehaviour(const char* callback, F&& call);
    void begin(Session& session, NetworkId id, std::unique_ptr<tarnwick::State> state);
    void end();
    void setControl(bool here);
    void forgetCommands();
    enum class Execution
    {
        First,
        /// Starts from a result that the server has confirmed. Later commands are then executed again.
        FromConfirmed,
        Again
    };
    void execute(Command& command, Execution execution);
    bool mayCommand() const;
    void simulate();
    void hear(NetworkEvent& event);
    /// Records a value received for a smoothed property.
    void follow(int property, const SchemaObject& from, int frame);
    /// Sets the smoothed properties to their values in that frame of the server.
    void smooth(int frame);

    NetworkId _id;
    Session* _session = nullptr;
    std::unique_ptr<tarnwick::State> _state;
    std::vector<Ref<EntityBehaviour>> _behaviours;
    Connection* _controller = nullptr;
    bool _hasControl = false;
    bool _isNew = false;   // the other peers have not been told of it yet
    bool _isFresh = false; // created in this tick: change callbacks wait until it has started
    std::vector<Track> _tracks;

    std::vector<Hold<Command>> _queued;  // queued in this tick
    std::deque<Hold<Command>> _commands; // controller: not confirmed yet; owner: received and waiting
    int _lastFrame = 0;                  // frame of the newest command that was queued or received here
    Hold<Command> _executed;             // owner: the last command of a remote controller
    Hold<Command> _confirmed;            // controller: the owner's result that differs from the prediction
};

} // namespace tarnwick
