#include "engine/session/Session.h"
#include "engine/session/GlobalListener.h"
#include "engine/session/Replication.h"
#include <random>

namespace tarnwick
{

namespace
{
constexpr size_t longestBeforeJoining = 4096;
constexpr size_t mostBeforeJoining = 64 << 10; // bytes, in all its attempts
constexpr size_t mostUnread = 16 << 20;        // bytes of a peer that sends faster than ticks pass
constexpr size_t piecesATick = 4;              // of the stream, so that a level on its way leaves room for the rest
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
    _starts = false;
    if (std::exchange(_leaves, false))
        return failToStart(_reason);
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
    _role = _wanted;
    _id = static_cast<uint64_t>(std::random_device()()) << 32 | std::random_device()();
    if (IsServer())
    {
        Clocks& time = App::Current().Time;
        time.InSession = true;
        time.ServerFrame = FirstServerFrame;
    }
    tell("OnSessionStarted", [](GlobalListener& listener) { listener.OnSessionStarted(); });
}

void Session::failToStart(const std::string& reason)
{
    _transport.reset();
    _nextTransport.reset();
    _leaves = false;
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
    _toPass.clear();
    _transport.reset();
    _connections.clear();
    _offers.clear();
    _stateTypes.clear();
    _joining = nullptr;
    _lastEntity = _lastConnection = 0;
    _role = Role::None;
    _isConnected = false;
    App::Current().Time.InSession = false;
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
    for (size_t i = 0; i < _connections.size(); ++i)
    {
        Connection& peer = *_connections[i];
        while (!peer._gone && !peer._link.Messages.empty() && isOfLife(peer._link.Messages.front()))
        {
            std::vector<uint8_t> message = std::move(peer._link.Messages.front());
            peer._link.Messages.pop_front();
            BitReader reader(message);
            try
            {
                takeLife(peer, reader);
            }
            catch (const WireError& error)
            {
                App::Current().Log.Warning(std::string("A message was dropped: ") + error.what());
            }
        }
    }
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
    if (IsClient() && _isConnected)
        for (const auto& connection : _connections)
            if (connection->_joined)
                return connection.get();
    return nullptr;
}

void Session::Join(uint64_t offer, std::shared_ptr<const Token> token)
{
    auto known =
        std::find_if(_offers.begin(), _offers.end(), [&](const auto& each) { return each.second.Id == offer; });
    if (!IsClient() || _isConnected || _joining || known == _offers.end())
        throw SessionError("There is no such session to join");
    BitWriter body;
    if (token)
        Tokens.Write(body, *token);
    std::vector<uint8_t> bytes = body.Take();
    if (bytes.size() > Link::PacketSize - 256)
        throw SessionError("The token is too long to join with");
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
        App::Current().Log.Error("A message of " + std::to_string(bytes.size()) + " bytes is too long to be sent");
    else
        to._link.Queue(bytes);
}

void Session::pump()
{
    if (!_transport)
        return;
    Transport::Notice notice;
    while (_transport->Next(notice))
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
            if (peer._joined && peer._packets.size() < 1000)
                peer._packets.push_back(std::move(notice.Bytes));
        }
        else
        {
            try
            {
                bool isStranger = IsServer() && !peer._joined;
                peer._link.TakePiece(notice.Bytes, isStranger ? longestBeforeJoining : Link::LongestMessage);
                peer._unread += notice.Bytes.size();
                if (peer._unread > (isStranger ? mostBeforeJoining : mostUnread))
                    throw WireError("it sends more than can be read");
            }
            catch (const WireError& error)
            {
                App::Current().Log.Warning(std::string("A peer was dropped: ") + error.what());
                _transport->Drop(notice.Peer);
                lost(peer);
            }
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
    peer._packets.clear();
    if (IsServer())
    {
        for (auto& [number, entity] : _entities)
            if (entity->_controller == &peer)
                entity->_controller = nullptr, entity->forgetCommands();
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
        Leave("the server is gone");
    }
}

bool Session::isOfLife(const std::vector<uint8_t>& message) const
{
    return message.empty() || message[0] <= static_cast<uint8_t>(Message::Refused);
}

void Session::takeLife(Connection& from, BitReader& message)
{
    auto kind = static_cast<Message>(message.Bits(8));
    if (IsServer())
    {
        if (kind != Message::Join || from._joined)
            throw WireError("a client said what only a server says");
        JoinRequest request;
        try
        {
            bool hasToken = message.Bool();
            std::vector<uint8_t> bytes = message.Bytes(message.Bits(16));
            BitReader body(bytes);
            request.Token = hasToken ? Tokens.Read(body) : nullptr;
            tell("OnJoinRequested", [&](GlobalListener& listener) { listener.OnJoinRequested(request); });
        }
        catch (const WireError&)
        {
            request.IsRefused = true;
        }
        if (!request.IsRefused)
            return accept(from, request.Token);
        BitWriter refusal;
        refusal.Bits(static_cast<uint32_t>(Message::Refused), 8);
        send(from, refusal);
        return flushStream(from);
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
        throw WireError("a server answered what it was not asked");
    if (kind == Message::Refused)
    {
        _joining = nullptr;
        tell("OnConnectRefused", [](GlobalListener& listener) { listener.OnConnectRefused(); });
        return;
    }
    if (kind != Message::Accepted)
        throw WireError("a server said what only a client says");
    int frame = readFrame(message);
    _joining = nullptr;
    _isConnected = true;
    from._joined = true;
    from._replication = std::make_unique<Replication>(*this, from);
    Clocks& time = App::Current().Time;
    time.InSession = true;
    time.ServerFrame = frame;
    _clockWrong = 0;
    for (const auto& other : _connections)
        if (other.get() != &from && !other->_gone)
            other->_gone = true, _transport->Drop(other->_peer);
    _offers.clear();
    tell("OnConnected", [&](GlobalListener& listener) { listener.OnConnected(from); });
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
    tell("OnConnected", [&](GlobalListener& listener) { listener.OnConnected(peer); });
}

// --- Ticks ---

void Session::OnReceive()
{
    if (!IsRunning())
        return;
    pump();
    for (size_t i = 0; i < _connections.size(); ++i)
    {
        Connection& peer = *_connections[i];
        if (!peer._joined || peer._gone)
            continue;
        // Creations and events first: states tell of entities that those create.
        while (!peer._link.Messages.empty() && !isOfLife(peer._link.Messages.front()))
        {
            std::vector<uint8_t> message = std::move(peer._link.Messages.front());
            peer._link.Messages.pop_front();
            read(message, [&](BitReader& reader) { takeMessage(peer, reader); });
        }
        peer._unread = 0;
        for (const std::vector<uint8_t>& packet : std::exchange(peer._packets, {}))
            read(packet, [&](BitReader&) { peer._replication->Read(packet); });
    }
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
    for (const Hold<Event>& event : std::exchange(_toHear, {}))
        hear(*event);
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
    for (const Hold<Event>& event : std::exchange(_toPass, {}))
        pass(*event);
    for (Connection* peer : peers)
    {
        flushStream(*peer);
        peer->_replication->WriteTick([&](std::vector<uint8_t> packet) { write(*peer, packet, false); });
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
    if (frame < 0 || frame > 1 << 30) // half a year
        throw WireError("a clock makes no sense");
    return frame;
}

void Session::noteClock(int frame)
{
    Clocks& time = App::Current().Time;
    int wrong = frame - time.ServerFrame;
    if (std::abs(wrong) > 30)
        time.ServerFrame = frame, _clockWrong = 0;
    else if (std::abs(wrong) <= 2)
        _clockWrong = 0;
    else if (++_clockWrong >= 60) // for a second: no jitter any more
        time.ServerFrame += wrong > 0 ? 1 : -1, _clockWrong = 45;
}

} // namespace tarnwick
