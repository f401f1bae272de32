#pragma once
#include "engine/session/Connection.h"
#include "engine/session/Entity.h"
#include "engine/session/Schema.h"
#include "engine/session/Transport.h"
#include "engine/world/App.h"

namespace tarnwick
{

class GlobalListener;

/// Thrown when a session cannot do what was requested.
class SessionError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// What the peers of a game share: entities, events and a clock. Every game runs in a session; single player is a local
/// server without peers. All queries also work before a session has started. Requests are answered in a later frame, by
/// calls to all GlobalListeners.
class Session : public System
{
public:
    Session();
    ~Session() override;

    static constexpr const char* AlreadyRunning = "The session is already running";
    /// The tick at which the server's clock starts. Stored times near zero mean "not set", so the clock must never show
    /// them.
    static constexpr int FirstServerFrame = 120;

    // Roles.
    bool IsRunning() const { return _role != Role::None; }
    /// Always true on a server. True on a client once it has been let in.
    bool IsConnected() const { return IsServer() || _isConnected; }
    bool IsServer() const { return _role == Role::SinglePlayer || _role == Role::Server; }
    bool IsClient() const { return _role == Role::Client; }
    bool IsSinglePlayer() const { return _role == Role::SinglePlayer; }
    /// True from the request to leave until the session has ended.
    bool IsLeaving() const { return _leaves; }

    /// On a client: the number of seconds since anything has arrived from the server.
    float Silence() const;
    /// Seconds since this peer's session began, counted in ticks. Unlike the server's time, it is never corrected. So
    /// use it only for things that no other peer needs to know.
    float NetworkTime() const { return static_cast<float>(_ticks) * App::Current().Time.Step; }

    // Starting and ending. A start throws SessionError(AlreadyRunning) if there is a session already.
    void StartSinglePlayer();
    void StartServer(std::unique_ptr<Transport> transport, std::string hostName = {});
    void StartClient(std::unique_ptr<Transport> transport);
    /// Can be called repeatedly, and without a session.
    void Leave(std::string reason = "requested");

    // Joining, on a client.
    struct Offer
    {
        uint64_t Id;
        std::string HostName;
    };
    /// The servers that were reached.
    std::vector<Offer> Offers() const;
    /// The token is sent with the request. It must not be longer than Link::PacketSize less 256 bytes.
    void Join(uint64_t offer, std::shared_ptr<const Token> token = nullptr);

    // Peers.
    /// On a server: the peers that have joined and are still connected. On a client: the server.
    std::vector<Connection*> Connections() const;
    /// Null unless this is a client that has been let in.
    Connection* ServerConnection() const;

    // Entities.
    /// Sets the path of the template with that id: "entities/SawBlade".
    void AddTemplate(int32_t id, std::string path) { _templatePaths[id] = std::move(path); }
    /// The same, for a template made by code.
    void AddTemplate(int32_t id, Object& root) { _templates[id] = &root; }
    /// On the server: creates a new object on every peer. When this returns, the entity is attached and its state can
    /// be written. The other peers are told at the end of the tick, and get the state as it is then.
    Entity& Instantiate(int32_t templateId, const Placement& placement = {});
    Entity& Instantiate(const Object& templateRoot, const Placement& placement = {});
    Found<Entity> Find(NetworkId id) const;
    /// In the order in which they were attached.
    std::vector<Entity*> Entities() const;

    tarnwick::Schema Schema;
    TokenClasses Tokens;

    /// Everything written to the network so far.
    struct Traffic
    {
        uint64_t Packets = 0, Bytes = 0;
    };
    Traffic Written;

    void OnReceive() override;
    void OnSimulate() override;
    void OnTickEnd() override;
    void OnAnswers() override;

private:
    friend class Entity;
    friend class NetworkEvent;
    friend class GlobalListener;
    friend class Replication;
    friend class State;
    enum class Role : uint8_t
    {
        None,
        SinglePlayer,
        Server,
        Client
    };
    enum class Message : uint8_t
    {
        Hello,
        Join,
        Accepted,
        Refused,
        Create,
        Destroy,
        Detach,
        Control,
        Event
    };

    /// Calls every listener that has been created, active or not.
    void tell(const char* callback, const std::function<void(GlobalListener&)>& call);
    void request(Role role, std::unique_ptr<Transport> transport);
    void start();
    void failToStart(const std::string& reason);
    void shutDown();
    void pump();
    void lost(Connection& connection);
    void drop(Connection& peer, const char* reason);
    /// For peers that have not joined yet, it stops after the message by which they join.
    void readMessages(Connection& from);
    /// Returns false if there is no further message.
    bool readMessage(Connection& from);
    /// On a server: reads and handles what a client has sent, as far as its share reaches. The rest waits.
    void serve(Connection& client);
    /// Does something for a client, which pays for it with its share.
    template <class F>
    void charge(Connection& client, F&& work);
    void takeLife(Connection& from, BitReader& message);
    void takeMessage(Connection& from, BitReader& message);
    void takeEvent(Connection& from, BitReader& message, bool reliable);
    void send(Connection& to, BitWriter& message);
    void answerJoin(Connection& peer, std::shared_ptr<const Token> token, bool isWelcome);
    void accept(Connection& peer, std::shared_ptr<const Token> token);

    Entity& attach(Entity& entity);
    void detach(Entity& entity, bool destroyed);
    void tellEnd(uint32_t entity, Message how);
    void introduce(Entity& entity, Connection& to);
    void takeCreation(BitReader& from);
    Object* templateOf(int32_t id);
    void tellControl(Entity& entity, Connection& peer, bool gained);
    void controlChanged(Entity& entity, bool here);

    void queue(NetworkEvent& event);
    void hear(NetworkEvent& event);
    void pass(NetworkEvent& event);
    bool goesTo(const NetworkEvent& event, const Connection& peer) const;
    void writeEvent(BitWriter& to, const NetworkEvent& event);
    void flushStream(Connection& to);
    void write(Connection& to, const std::vector<uint8_t>& packet, bool reliable);
    /// Calls `take` with a reader for the bytes. If they are invalid, the error is logged and the rest is dropped.
    template <class F>
    void read(Connection& from, const std::vector<uint8_t>& bytes, F&& take);
    void complain(Connection& of, const char* what);
    static int readFrame(BitReader& from);
    void hearClock(int frame);
    /// Lets a client follow the server's clock. The client's own clock is corrected rarely, because each correction
    /// makes arrows jump.
    void followClock();

    Role _role = Role::None, _wanted = Role::None;
    bool _starts = false, _leaves = false, _isConnected = false;
    std::string _reason, _hostName;
    uint64_t _id = 0;
    std::unique_ptr<Transport> _transport, _nextTransport;
    std::vector<std::unique_ptr<Connection>> _connections; // including those that have disconnected in this frame
    std::vector<std::unique_ptr<Connection>> _departed;
    Connection* _joining = nullptr;
    std::vector<std::pair<Connection*, Offer>> _offers;
    uint32_t _lastConnection = 0;

    std::map<int32_t, std::string> _templatePaths;
    std::map<int32_t, Ref<Object>> _templates;
    std::map<uint32_t, Entity*> _entities;     // by number, which is the order in which they were attached
    std::map<uint32_t, int> _stateTypes;       // client: of all entities it has ever heard of
    std::map<uint32_t, Ref<Entity>> _detached; // detached by the server, under their former numbers
    uint32_t _lastEntity = 0;

    std::vector<Hold<NetworkEvent>> _toHear, _received, _toPass; // raised here; raised by others; for others
    std::shared_ptr<size_t> _linesLogged;                        // since the first session as a server
    int _ticks = 0;
    int _heardFrame = 0; // the newest frame received from the server
    int _clockWrong = 0; // ticks for which the server's clock and ours have disagreed
};

/// The session of the current App.
inline Session& TheSession() { return App::Current().Get<Session>(); }

template <class F>
void Session::read(Connection& from, const std::vector<uint8_t>& bytes, F&& take)
{
    BitReader reader(bytes);
    try
    {
        take(reader);
    }
    catch (const WireError& error)
    {
        complain(from, error.what());
    }
}

} // namespace tarnwick
