#include "engine/session/GlobalListener.h"
#include "engine/session/Replication.h"
#include "engine/session/Session.h"

namespace tarnwick
{

namespace
{
/// Bytes. What one client sends to all others must not hold up the server's own messages.
constexpr size_t mostPassedOn = 128 << 10;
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
    std::vector<Ref<Component>> listeners;
    for (GlobalListener* listener : all->Listeners)
        if (listener->IsAlive() && listener->IsActiveAndEnabled())
            listeners.emplace_back(listener);
    for (const Ref<Component>& listener : listeners)
        if (listener && listener->IsActiveAndEnabled())
            app.World.Guard(*listener, "OnEvent", [&] { event.Type().Dispatch(event, *listener); });
}

void Session::pass(NetworkEvent& event)
{
    std::vector<uint8_t> bytes;
    auto to = [&](Connection& peer)
    {
        if (peer._gone || !peer._replication)
            return;
        if (bytes.empty())
        {
            BitWriter message;
            writeEvent(message, event);
            bytes = message.Take();
        }
        if (bytes.size() > Link::LongestMessage)
            App::Current().Log.Error(std::string(event.Type().Name) + " is too long to send");
        else if (event._how == Reliability::ReliableOrdered)
            peer._link.Queue(bytes);
        else
            peer._replication->Queue(bytes);
    };
    bool isOfEntity = event.Type().Kind == SchemaKind::EntityEvent;
    if (!isOfEntity && event._targets == GlobalTargets::OneConnection)
    {
        if (auto* target = static_cast<Connection*>(event._to.Get()); target && !event._source)
            to(*target);
        return;
    }
    if (!isOfEntity && event._targets == GlobalTargets::OnlyServer && IsServer())
        return;
    const Entity* entity = isOfEntity ? Find(event._entity) : nullptr;
    for (Connection* peer : Connections())
        if (peer != event.Source() && !(isOfEntity && event._entityTargets == EntityTargets::EveryoneExceptController &&
                                        entity && entity->_controller == peer))
            to(*peer);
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
    if (goesOn)
    {
        size_t bytes = message.BitsLeft() / 8 + 4; // including the header
        if (from._passedOn + bytes > mostPassedOn)
            throw WireError("a client sends more to the other clients than the server can forward");
        from._passedOn += bytes;
    }
    type->ReadAll(message, *event, Tokens);
    _toHear.push_back(event);
    if (goesOn)
        _toPass.push_back(std::move(event));
}

} // namespace tarnwick
