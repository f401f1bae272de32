#include "engine/session/Session.h"
#include "engine/session/GlobalListener.h"
#include "engine/session/Replication.h"
#include "engine/world/FramePace.h"
#include <random>

namespace tarnwick
{

namespace
{
constexpr size_t piecesATick = 4; // of the stream, so that a level that is being sent leaves room for the rest
constexpr size_t longestJoinToken = Link::PacketSize - 256;

// Limits for the memory and time that one peer may cost, however it behaves.
constexpr size_t longestBeforeJoining = 4096;
constexpr size_t mostBeforeJoining = 64 << 10; // bytes, over all its attempts
constexpr size_t mostRefusals = 4;             // each uses up an equal share of those bytes
constexpr size_t mostUnread = 4 << 20, mostUnsent = 16 << 20;
constexpr int mostMessagesATick = 256, mostNoticesAtOnce = 4096, mostComplaints = 20;
} // namespace

Connection::Connection() = default;
Connection::~Connection() = default;

Session::Session() = default;
Session::~Session() = default;

void Session::tell(const char* callback, const std::function<void(GlobalListener&)>& call)
{
    App& app = App::Current();
    auto& all = app.Kept<std::shared_ptr<GlobalListener::All>>();
    if (!all)
        return;
    std::vector<Ref<Component>> listeners;
    for (GlobalListener* listener : all->Listeners)
        if (listener->IsAlive() && listener->HasBeenCreated())
            listeners.emplace_back(listener);
    for (const Ref<Component>& listener : listeners)
        if (listener)
            app.World.Guard(*listener, callback, [&] { call(static_cast<GlobalListener&>(*listener)); });
}

// --- Life ---

void Session::request(Role role, std::unique_ptr<Transport> transport)
{
    if (_role != Role::None || _starts)
        throw SessionError(AlreadyRunning);
    _wanted = role;
    _nextTransport = std::move(transport);
    _starts = true;
}

void Session::StartSinglePlayer() { request(Role::SinglePlayer, nullptr); }

void Session::StartServer(std::unique_ptr<Transport> transport, std::string hostName)
{
    request(Role::Server, std::move(transport));
    _hostName = std::move(hostName);
}

void Session::StartClient(std::unique_ptr<Transport> transport) { request(Role::Client, std::move(transport)); }

void Session::Leave(std::string reason)
{
    if (_leaves || (_role == Role::None && !_starts))
        return;
    _leaves = true;
    _reason = std::move(reason);
}

void Session::start()
{
    if (_leaves)
        return failToStart(std::exchange(_reason, {}));
    Tokens.Clear();
    tell("OnSessionBegins", [](GlobalListener& listener) { listener.OnSessionBegins(); });
    _transport = std::move(_nextTransport);
    try
    {
        if (_transport)
            _transport->Open();
    }
    catch (const std::exception& error)
    {
        return failToStart(error.what());
    }
    _starts = false;
    _role = _wanted;
    _id = static_cast<uint64_t>(std::random_device()()) << 32 | std::random_device()();
    if (IsServer())
    {
        Clocks& time = App::Current().Time;
        time.InSession = true;
        time.ServerFrame = FirstServerFrame;
        if (!_linesLogged)
        {
            _linesLogged = std::make_shared<size_t>(0);
            App::Current().Log.Subscribe([lines = _linesLogged](const LogEntry&) { ++*lines; });
        }
    }
    tell("OnSessionStarted", [](GlobalListener& listener) { listener.OnSessionStarted(); });
}

void Session::failToStart(const std::string& reason)
{
    _transport.reset();
    _nextTransport.reset();
    _starts = _leaves = false;
    tell("OnSessionStartFailed", [&](GlobalListener& listener) { listener.OnSessionStartFailed(reason); });
}

void Session::shutDown()
{
    Shutdown shutdown;
    shutdown.Reason = std::exchange(_reason, {});
    tell("OnShutdownBegins", [&](GlobalListener& listener) { listener.OnShutdownBegins(shutdown); });
    while (!_entities.empty())
        detach(*_entities.rbegin()->second, false);
    _toHear.clear();
    _received.clear();
    _toPass.clear();
    _transport.reset();
    _connections.clear();
    _departed.clear();
    _offers.clear();
    _stateTypes.clear();
    _detached.clear();
    _joining = nullptr;
    _lastEntity = _lastConnection = 0;
    _ticks = 0;
    _role = Role::None;
    _isConnected = false;
    App::Current().Time.InSession = false;
    App::Current().Kept<FramePace>().KeepsUp = false;
    _leaves = false;
    for (const auto& call : shutdown.Calls)
    {
        try
        {
            call();
        }
        catch (...)
        {
            App::Current().LogFailure();
        }
    }
}

void Session::OnAnswers()
{
    if (_starts)
        start();
    pump();
    for (const auto& peer : _connections)
        if (!peer->_joined)
            readMessages(*peer);
    for (auto& peer : _connections)
        if (peer->_gone && peer->_joined) // the game may still refer to it
            _departed.push_back(std::move(peer));
    std::erase_if(_connections, [](const auto& peer) { return !peer || peer->_gone; });
    if (_leaves)
        shutDown();
}

// --- Peers ---

std::vector<Session::Offer> Session::Offers() const
{
    std::vector<Offer> offers;
    for (const auto& offer : _offers)
        offers.push_back(offer.second);
    return offers;
}

std::vector<Connection*> Session::Connections() const
{
    std::vector<Connection*> there;
    for (const auto& connection : _connections)
        if (connection->_joined && !connection->_gone)
            there.push_back(connection.get());
    return there;
}

Connection* Session::ServerConnection() const
{
    std::vector<Connection*> there = Connections();
    return IsClient() && !there.empty() ? there.front() : nullptr;
}

void Session::Join(uint64_t offer, std::shared_ptr<const Token> token)
{
    auto known =
        std::find_if(_offers.begin(), _offers.end(), [&](const auto& each) { return each.second.Id == offer; });
    if (!IsClient() || _isConnected || _joining || known == _offers.end())
        throw SessionError("There is no such session");
    BitWriter body;
    if (token)
        Tokens.Write(body, *token);
    std::vector<uint8_t> bytes = body.Take();
    if (bytes.size() > longestJoinToken)
        throw SessionError("The join token is too long");
    _joining = known->first;
    BitWriter message;
    message.Bits(static_cast<uint32_t>(Message::Join), 8);
    message.Bool(token != nullptr);
    message.Bits(static_cast<uint32_t>(bytes.size()), 16);
    message.Bytes(bytes);
    send(*_joining, message);
    flushStream(*_joining);
}

void Session::send(Connection& to, BitWriter& message)
{
    std::vector<uint8_t> bytes = message.Take();
    if (bytes.size() > Link::LongestMessage)
        App::Current().Log.Error("A message of " + std::to_string(bytes.size()) + " bytes is too long to send");
    else
        to._link.Queue(bytes);
}

void Session::pump()
{
    if (!_transport)
        return;
    Transport::Notice notice;
    for (int left = mostNoticesAtOnce; left > 0 && _transport->Next(notice); --left)
    {
        auto known = std::find_if(_connections.begin(), _connections.end(),
                                  [&](const auto& each) { return each->_peer == notice.Peer && !each->_gone; });
        if (notice.What == Transport::Notice::Kind::Reached)
        {
            Connection& peer = *_connections.emplace_back(std::make_unique<Connection>());
            peer._peer = notice.Peer;
            if (IsServer())
            {
                BitWriter hello;
                hello.Bits(static_cast<uint32_t>(Message::Hello), 8);
                hello.Unsigned64(_id);
                hello.Text(_hostName);
                send(peer, hello);
                flushStream(peer);
            }
            continue;
        }
        if (known == _connections.end())
            continue;
        Connection& peer = **known;
        if (notice.What == Transport::Notice::Kind::Lost)
            lost(peer);
        else if (notice.What == Transport::Notice::Kind::Packet)
        {
            if (peer._replication)
                peer._replication->Take(std::move(notice.Bytes));
        }
        else
        {
            peer._link.TakePiece(notice.Bytes);
            if (IsServer() && !peer._joined)
                peer._saidBefore += notice.Bytes.size();
            if (peer._link.BytesUnread() > mostUnread || peer._saidBefore > mostBeforeJoining)
                drop(peer, "it sends more than can be processed");
        }
    }
    for (const auto& connection : _connections)
        if (!connection->_gone)
            connection->_ping = _transport->Ping(connection->_peer);
}

void Session::lost(Connection& peer)
{
    peer._gone = true;
    peer._replication.reset();
    peer._link = {};
    if (IsServer())
    {
        for (auto& [number, entity] : _entities)
            if (entity->_controller == &peer)
                entity->_controller = nullptr, entity->_commands.clear();
        if (peer._joined)
            tell("OnDisconnected", [&](GlobalListener& listener) { listener.OnDisconnected(peer); });
        return;
    }
    if (std::erase_if(_offers, [&](const auto& each) { return each.first == &peer; }))
        tell("OnSessionListUpdated", [](GlobalListener& listener) { listener.OnSessionListUpdated(); });
    if (_joining == &peer)
    {
        _joining = nullptr;
        tell("OnConnectFailed", [](GlobalListener& listener) { listener.OnConnectFailed(); });
    }
    else if (peer._joined)
    {
        tell("OnDisconnected", [&](GlobalListener& listener) { listener.OnDisconnected(peer); });
        Leave("the connection to the server was lost");
    }
}

// Nothing is logged about peers that have not joined a server. Otherwise they could fill its disk.

void Session::drop(Connection& peer, const char* reason)
{
    if (peer._joined || !IsServer())
        App::Current().Log.Warning(std::string("A peer was dropped: ") + reason);
    _transport->Drop(peer._peer);
    lost(peer);
}

void Session::complain(Connection& of, const char* what)
{
    if (of._complaints == mostComplaints || (IsServer() && !of._joined))
        return;
    bool isLast = ++of._complaints == mostComplaints;
    App::Current().Log.Warning(std::string("A message was dropped: ") + what +
                               (isLast ? "; further ones from this peer are not logged" : ""));
}

void Session::readMessages(Connection& from)
{
    const bool hasJoined = from._joined;
    for (int left = mostMessagesATick; left > 0 && from._joined == hasJoined && readMessage(from);)
        --left;
}

bool Session::readMessage(Connection& from)
{
    const size_t longest = IsServer() && !from._joined ? longestBeforeJoining : Link::LongestMessage;
    try
    {
        const std::optional<std::vector<uint8_t>> message = from._link.NextMessage(longest);
        if (message)
            read(from, *message,
                 [&](BitReader& reader) { from._joined ? takeMessage(from, reader) : takeLife(from, reader); });
        return message && !from._gone;
    }
    catch (const WireError& error)
    {
        drop(from, error.what());
        return false;
    }
}

void Session::takeLife(Connection& from, BitReader& message)
{
    auto kind = static_cast<Message>(message.Bits(8));
    if (IsServer())
    {
        if (kind != Message::Join || from._asks)
            throw WireError("a client sent a message before joining");
        JoinRequest request;
        try
        {
            bool hasToken = message.Bool();
            std::vector<uint8_t> bytes = message.Bytes(message.Bits(16));
            if (bytes.size() > longestJoinToken)
                throw WireError("a join token is too long");
            BitReader body(bytes);
            request.Token = hasToken ? Tokens.Read(body) : nullptr;
            from._asks = true;
            request.Answer = [this, peer = Ref(from), token = request.Token](bool isWelcome)
            {
                if (peer && peer->_asks)
                    answerJoin(*peer, token, isWelcome);
                else if (peer && peer->_joined && !peer->_gone && !isWelcome)
                    drop(*peer, "its permission to play was withdrawn");
            };
            tell("OnJoinRequested", [&](GlobalListener& listener) { listener.OnJoinRequested(request); });
        }
        catch (const WireError&)
        {
            request.IsRefused = true;
        }
        if (request.IsRefused || !request.IsPostponed)
            answerJoin(from, request.Token, !request.IsRefused);
        return;
    }
    if (kind == Message::Hello)
    {
        Offer offer{message.Unsigned64(), message.Text()};
        std::erase_if(_offers, [&](const auto& each) { return each.first == &from; });
        _offers.emplace_back(&from, std::move(offer));
        tell("OnSessionListUpdated", [](GlobalListener& listener) { listener.OnSessionListUpdated(); });
        return;
    }
    if (&from != _joining)
        throw WireError("a server answered a request that was never sent");
    if (kind == Message::Refused)
    {
        _joining = nullptr;
        tell("OnConnectRefused", [](GlobalListener& listener) { listener.OnConnectRefused(); });
        return;
    }
    if (kind != Message::Accepted)
        throw WireError("a server sent a message that only clients may send");
    int frame = readFrame(message);
    _joining = nullptr;
    _isConnected = true;
    from._joined = true;
    from._replication = std::make_unique<Replication>(*this, from);
    Clocks& time = App::Current().Time;
    time.InSession = true;
    App::Current().Kept<FramePace>().KeepsUp = true;
    time.ServerFrame = _heardFrame = frame;
    _clockWrong = 0;
    for (const auto& other : _connections)
        if (other.get() != &from && !other->_gone)
            other->_gone = true, _transport->Drop(other->_peer);
    _offers.clear();
    tell("OnConnected", [&](GlobalListener& listener) { listener.OnConnected(from); });
}

void Session::answerJoin(Connection& peer, std::shared_ptr<const Token> token, bool isWelcome)
{
    peer._asks = false;
    if (peer._gone)
        return;
    if (isWelcome)
        return accept(peer, std::move(token));
    peer._saidBefore += mostBeforeJoining / mostRefusals;
    BitWriter refusal;
    refusal.Bits(static_cast<uint32_t>(Message::Refused), 8);
    send(peer, refusal);
    flushStream(peer);
}

void Session::accept(Connection& peer, std::shared_ptr<const Token> token)
{
    peer._number = ++_lastConnection;
    peer._joined = true;
    peer._token = std::move(token);
    peer._replication = std::make_unique<Replication>(*this, peer);
    BitWriter message;
    message.Bits(static_cast<uint32_t>(Message::Accepted), 8);
    message.Int(App::Current().Time.ServerFrame);
    send(peer, message);
    for (auto& [number, entity] : _entities)
        if (!entity->_isNew)
            introduce(*entity, peer);
    flushStream(peer); // now, because there are no ticks in pause
    tell("OnConnected", [&](GlobalListener& listener) { listener.OnConnected(peer); });
}

// --- Ticks ---

void Session::OnReceive()
{
    if (!IsRunning())
        return;
    ++_ticks;
    pump();
    const int heardBefore = _heardFrame;
    if (Connection* server = ServerConnection())
    {
        readMessages(*server); // first, because states refer to entities that these messages create
        if (!server->_gone)
            server->_replication->ReadTick();
    }
    if (_heardFrame != heardBefore)
        followClock();
    App& app = App::Current();
    std::vector<Entity*> entities = Entities();
    if (IsClient())
        for (Entity* entity : entities)
            if (entity->_state)
            {
                entity->smooth(app.Time.ServerFrame - 2);
                if (!entity->_hasControl)
                    entity->_state->applyPlaces();
            }
    for (Entity* entity : entities)
        if (entity->_state && !std::exchange(entity->_isFresh, false))
            entity->_state->callBack();
    for (std::vector<Hold<NetworkEvent>>* events : {&_toHear, &_received})
        for (const Hold<NetworkEvent>& event : std::exchange(*events, {}))
            hear(*event);
    if (IsServer())
        for (Connection* client : Connections())
            serve(*client);
}

void Session::OnSimulate()
{
    for (Entity* entity : Entities())
        if (entity->_session)
            entity->simulate();
}

void Session::OnTickEnd()
{
    if (!IsRunning())
        return;
    std::vector<Connection*> peers = Connections();
    if (IsServer())
        for (auto& [number, entity] : _entities)
        {
            if (!entity->_state)
                continue;
            State& state = *entity->_state;
            state.readPlaces();
            for (Connection* peer : peers)
                if (entity->_isNew)
                    introduce(*entity, *peer);
                else if (!state._unsent.IsEmpty())
                    peer->_replication->Note(number, state._unsent);
            entity->_isNew = false;
            state._unsent.Clear();
        }
    for (const Hold<NetworkEvent>& event : std::exchange(_toPass, {}))
    {
        try
        {
            pass(*event);
        }
        catch (...)
        {
            App::Current().LogFailure();
        }
    }
    for (Connection* peer : peers)
    {
        flushStream(*peer);
        peer->_replication->WriteTick([&](std::vector<uint8_t> packet) { write(*peer, packet, false); });
        if (peer->_link.BytesQueued() > mostUnsent)
            drop(*peer, "it receives too slowly, so too much data is waiting for it");
    }
}

void Session::write(Connection& to, const std::vector<uint8_t>& packet, bool reliable)
{
    ++Written.Packets;
    Written.Bytes += packet.size();
    _transport->Send(to._peer, packet, reliable);
}

void Session::flushStream(Connection& to)
{
    for (size_t left = piecesATick; left > 0 && to._link.BytesQueued() > 0; --left)
        write(to, to._link.NextPiece(), true);
}

int Session::readFrame(BitReader& from)
{
    int frame = from.Int();
    if (frame < 0 || frame > 1 << 30) // half a year of ticks
        throw WireError("the time on a server's clock is invalid");
    return frame;
}

void Session::hearClock(int frame)
{
    if (frame < _heardFrame)
        throw WireError("the server's clock runs backwards");
    _heardFrame = frame;
}

float Session::Silence() const
{
    const Clocks& time = App::Current().Time;
    return IsClient() && _isConnected ? static_cast<float>(std::max(0, time.ServerFrame - _heardFrame)) * time.Step : 0;
}

void Session::followClock()
{
    constexpr int patience = 60; // ticks; a difference that lasts this long is not jitter
    constexpr int jitter = 2, ticksAStep = 4;
    constexpr float freeze = 0.2f; // seconds; after such a frame, nobody notices that the clock jumps
    Clocks& time = App::Current().Time;
    // The clock must be right after the last tick of a long frame. Otherwise it would be ahead after each freeze.
    const int ticksToCome = std::max(0, App::Current().Kept<FramePace>().TicksLeft - 1);
    int wrong = _heardFrame - ticksToCome - time.ServerFrame;
    if (std::abs(wrong) > (time.UnscaledDelta > freeze ? jitter : Entity::MostAhead))
        time.ServerFrame += wrong, _clockWrong = 0;
    else if (std::abs(wrong) <= (_clockWrong < patience ? jitter : 0))
        _clockWrong = 0;
    else if (++_clockWrong == patience + ticksAStep)
        time.ServerFrame += wrong > 0 ? 1 : -1, _clockWrong = patience;
}

} // namespace tarnwick
