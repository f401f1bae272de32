#include "engine/base/ThreadTime.h"
#include "engine/session/GlobalListener.h"
#include "engine/session/Replication.h"
#include "engine/session/Session.h"

namespace tarnwick
{

namespace
{
/// What a client can send to the others at once, in bytes.
constexpr size_t longestPassedOn = 2 << 10;
/// Each event costs the other players time, however short it is. So it counts as at least this many bytes.
constexpr size_t leastBytesCharged = 100;
} // namespace

void Session::queue(NetworkEvent& event)
{
    if (!IsRunning())
        return;
    _toHear.emplace_back(event);
    _toPass.emplace_back(event);
}

void Session::hear(NetworkEvent& event)
{
    if (event.Type().Kind == SchemaKind::EntityEvent)
    {
        Entity* entity = Find(event._entity);
        if (entity && (event._entityTargets == EntityTargets::Everyone || !entity->_hasControl))
            entity->hear(event);
        return;
    }
    bool isHeard = event._targets == GlobalTargets::Everyone ||
                   (event._targets == GlobalTargets::AllClients && IsClient()) ||
                   (event._targets == GlobalTargets::OnlyServer && IsServer()) ||
                   (event._targets == GlobalTargets::OneConnection && event.Source());
    App& app = App::Current();
    auto& all = app.Kept<std::shared_ptr<GlobalListener::All>>();
    if (!isHeard || !all)
        return;
    const auto hears = [](const GlobalListener& listener)
    { return listener.IsActiveAndEnabled() || (listener.HasStarted() && listener.HearsWhileInactive()); };
    std::vector<Ref<GlobalListener>> listeners;
    for (GlobalListener* listener : all->Listeners)
        if (listener->IsAlive() && hears(*listener))
            listeners.emplace_back(listener);
    for (const Ref<GlobalListener>& listener : listeners)
        if (listener && hears(*listener))
            app.World.Guard(*listener, "OnEvent", [&] { event.Type().Dispatch(event, *listener); });
}

template <class F>
void Session::charge(Connection& client, F&& work)
{
    const size_t linesBefore = *_linesLogged, firstNew = _toPass.size();
    const double begin = SecondsOfThread();
    work();
    Share::Cost cost{.ProcessorTime = SecondsOfThread() - begin, .LinesLogged = *_linesLogged - linesBefore};
    const std::vector<Connection*> peers = Connections();
    for (size_t i = firstNew; i < _toPass.size(); ++i)
    {
        const NetworkEvent& event = *_toPass[i];
        // Counted on each line. So it does not matter how many accounts somebody has: together, the clients of a match
        // never cause more on a line than one of them could.
        const auto lines = std::ranges::count_if(peers, [&](const Connection* peer)
                                                 { return peer != &client && goesTo(event, *peer); });
        if (lines == 0 || !event.Type().IsCharged)
            continue;
        try
        {
            BitWriter message;
            writeEvent(message, event);
            cost.BytesForOthers += std::max(message.ByteCount(), leastBytesCharged) * static_cast<size_t>(lines);
        }
        catch (...) // it will be reported when it cannot be sent
        {
        }
    }
    client._share.Use(cost);
}

void Session::serve(Connection& client)
{
    client._share.PassTick(App::Current().Time.Step);
    if (!client._gone && !client._share.IsUsedUp())
        charge(client, [&] { client._replication->ReadTick(); });
    for (const Hold<NetworkEvent>& event : std::exchange(_received, {}))
        if (!client._share.IsUsedUp()) // they are unreliable, so they may get lost
            charge(client, [&] { hear(*event); });
    for (bool isMore = true; isMore && !client._share.IsUsedUp();)
        charge(client,
               [&]
               {
                   isMore = readMessage(client);
                   for (const Hold<NetworkEvent>& event : std::exchange(_received, {}))
                       hear(*event);
               });
}

bool Session::goesTo(const NetworkEvent& event, const Connection& peer) const
{
    if (peer._gone || &peer == event.Source())
        return false;
    if (event.Type().Kind == SchemaKind::EntityEvent)
    {
        const Entity* entity = Find(event._entity);
        return event._entityTargets == EntityTargets::Everyone || !entity || entity->_controller != &peer;
    }
    if (event._targets == GlobalTargets::OneConnection)
        return !event._source && event._to.Get() == &peer;
    return event._targets != GlobalTargets::OnlyServer || IsClient();
}

void Session::pass(NetworkEvent& event)
{
    std::vector<uint8_t> bytes;
    for (Connection* peer : Connections())
    {
        if (!goesTo(event, *peer))
            continue;
        if (bytes.empty())
        {
            BitWriter message;
            writeEvent(message, event);
            bytes = message.Take();
        }
        if (bytes.size() > Link::LongestMessage)
            App::Current().Log.Error(std::string(event.Type().Name) + " is too long to send");
        else if (event._how == Reliability::ReliableOrdered)
            peer->_link.Queue(bytes);
        else
            peer->_replication->Queue(bytes);
    }
}

void Session::writeEvent(BitWriter& to, const NetworkEvent& event)
{
    to.Bits(static_cast<uint32_t>(Message::Event), 8);
    to.Bits(static_cast<uint32_t>(event.Type().Id), 8);
    if (event.Type().Kind == SchemaKind::EntityEvent)
    {
        to.Id(event._entity);
        to.Bits(static_cast<uint32_t>(event._entityTargets), 1);
    }
    else
        to.Bits(static_cast<uint32_t>(event._targets), 2);
    event.Type().WriteAll(to, event, Tokens);
}

void Session::takeEvent(Connection& from, BitReader& message, bool reliable)
{
    SchemaType* type = Schema.Find(static_cast<int>(message.Bits(8)));
    if (!type || !type->Dispatch)
        throw WireError("an event has an unknown type");
    if (IsServer() && (type->MayRaise == RaisedBy::Server || type->MayRaise == RaisedBy::Owner))
        throw WireError("a client raised " + std::string(type->Name) + ", which only the server may raise");
    Hold<NetworkEvent> event(static_cast<NetworkEvent&>(type->Take()));
    event->_source = static_cast<Living&>(from);
    event->_how = reliable ? Reliability::ReliableOrdered : Reliability::Unreliable;
    if (type->Kind == SchemaKind::EntityEvent)
    {
        event->_entity = message.Id();
        event->_entityTargets = static_cast<EntityTargets>(message.Bits(1));
    }
    else
        event->_targets = static_cast<GlobalTargets>(message.Bits(2));
    bool goesOn = IsServer() && type->GoesOnToOthers &&
                  (event->_targets == GlobalTargets::Everyone || event->_targets == GlobalTargets::AllClients);
    if (goesOn && message.BitsLeft() / 8 > longestPassedOn)
        throw WireError("a client sent more to the other clients than the server can forward");
    type->ReadAll(message, *event, Tokens);
    _received.push_back(event);
    if (goesOn)
        _toPass.push_back(std::move(event));
}

} // namespace tarnwick
