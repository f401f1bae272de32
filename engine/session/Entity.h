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

/// Makes an object known to all peers of a session. It stands on the root of a template, before the behaviours that
/// live from it. An object that nobody attached is a local one like any other: robots walk on the title screen without
/// a session. The server owns every entity. Destroying its object there removes it on every peer.
class Entity final : public Component
{
public:
    ~Entity() override;

    /// By which every peer finds the template.
    int32_t TemplateId = 0;
    /// The class of its replicated state: "FirstPersonMoverState".
    std::string StateType;
    static void Describe(TypeOf<Entity>& type);

    /// None while it is detached.
    NetworkId Id() const { return _id; }
    bool IsAttached() const { return !_id.IsNone(); }
    bool IsOwner() const;
    /// Whether this peer's keys move it.
    bool HasControl() const { return _hasControl; }
    /// The peer that controls it; null when this one does, or nobody.
    Connection* Controller() const { return _controller; }
    tarnwick::State* State() const { return _state.get(); }

    /// On the server: makes a replicated entity of an object that is none yet, with a new id and an empty state.
    void Attach();
    /// The object stays as a local one. On the server this counts for every peer.
    void Detach();

    // On the server.
    void TakeControl();
    void AssignControl(Connection& to);
    void RevokeControl();

    /// From SimulateController: what is wanted in this tick.
    void QueueInput(CommandData& input);

    std::string Printed() const;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    friend class Session;
    friend class Replication;
    friend class State;
    friend class EntityBehaviour;

    /// How far the frame of a command may lie ahead of the server's clock, and behind it. A controller has one command
    /// a frame; with more room it could run faster than the others.
    static constexpr int MostAhead = 30, MostBehind = 120;

    /// The last values that came for a smoothed property.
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
        /// From a result that the server has confirmed; what came after it follows again.
        FromConfirmed,
        Again
    };
    void execute(Command& command, Execution execution);
    bool mayCommand() const;
    void simulate();
    void hear(NetworkEvent& event);
    /// Notes a value that came for a smoothed property.
    void follow(int property, const SchemaObject& from, int frame);
    /// Shows the smoothed properties as they were in that frame of the server.
    void smooth(int frame);

    NetworkId _id;
    Session* _session = nullptr;
    std::unique_ptr<tarnwick::State> _state;
    std::vector<Ref<EntityBehaviour>> _behaviours;
    Connection* _controller = nullptr;
    bool _hasControl = false;
    bool _isNew = false;   // other peers have not heard of it
    bool _isFresh = false; // came in this tick: callbacks wait until it has started
    std::vector<Track> _tracks;

    std::vector<Hold<Command>> _queued;  // in this tick
    std::deque<Hold<Command>> _commands; // controller: not confirmed yet; owner: arrived and waiting
    int _lastFrame = 0;                  // of the newest command queued here
    Hold<Command> _executed;             // owner: the last one of a remote controller
    Hold<Command> _confirmed;            // controller: the owner's result that differs from the prediction
};

} // namespace tarnwick
