/*
 * Creates events, fills in their properties and hands them to the session. Both forms of create
 * check whether this peer may raise the event before they take an object from its type, so a
 * refusal leaves nothing behind. The assign methods find a property by its index and compare its
 * kind with the schema before they write. Since event objects are reused, forget resets the
 * routing.
 */
#include "engine/session/Event.h"
#include "engine/session/Session.h"

namespace tarnwick
{

NetworkEvent& NetworkEvent::create(int type, const Route& route)
{
    Session& session = TheSession();
    SchemaType& known = session.Schema.At(type);
    // A type with RaisedBy::Anyone passes both tests.
    if (known.MayRaise == RaisedBy::Server && !session.IsServer())
        throw MayNotRaise("You are not the server, you can not raise this event");
    if (known.MayRaise == RaisedBy::Client && !session.IsClient())
        throw MayNotRaise("You are not a client, you can not raise this event");
    auto& event = static_cast<NetworkEvent&>(known.Take());
    event._targets = route.Targets;
    event._to = static_cast<Living*>(route.To);
    event._how = route.How;
    return event;
}

NetworkEvent& NetworkEvent::create(int type, tarnwick::Entity* entity, EntityTargets targets)
{
    // The order matters: the later tests and their messages use the entity.
    if (!entity)
        throw MayNotRaise("The argument 'entity' is null");
    if (!entity->IsAttached())
        throw MayNotRaise("You can not raise events on entities which are not attached");
    if (!entity->IsOwner())
        throw MayNotRaise("You are not the owner of " + entity->Printed() + ", you can not raise this event");
    auto& event = static_cast<NetworkEvent&>(TheSession().Schema.At(type).Take());
    // The event keeps the id and not a pointer, so it does not depend on the entity's lifetime.
    event._entity = entity->Id();
    event._entityTargets = targets;
    // Replaces the reliable default that forget sets.
    event._how = Reliability::Unreliable;
    return event;
}

void NetworkEvent::Send() { TheSession().queue(*this); }

Connection* NetworkEvent::Source() const { return static_cast<Connection*>(_source.Get()); }

void NetworkEvent::forget()
{
    // These values must match the initializers in the class, or a reused event would behave
    // differently from a new one.
    _source = _to = {};
    _entity = {};
    _targets = GlobalTargets::Everyone;
    _entityTargets = EntityTargets::Everyone;
    _how = Reliability::ReliableOrdered;
}

template <class P, class V>
void NetworkEvent::put(int property, PropertyKind kind, V&& value)
{
    // The value is written as a P at a byte offset from the SchemaObject base, so a wrong kind
    // would corrupt the event. With two properties, a third value has index 2 and is refused. The
    // logic_error is not caught by post, unlike MayNotRaise.
    const auto& all = Type().Properties;
    if (property >= static_cast<int>(all.size()) || all[static_cast<size_t>(property)].Kind != kind)
        throw std::logic_error(std::string(Type().Name) + " has no such property");
    *reinterpret_cast<P*>(reinterpret_cast<char*>(static_cast<SchemaObject*>(this)) +
                          all[static_cast<size_t>(property)].Whole) = std::forward<V>(value);
}

void NetworkEvent::assign(int property, bool value) { put<BoolProperty>(property, PropertyKind::Bool, value); }
void NetworkEvent::assign(int property, int32_t value) { put<IntProperty>(property, PropertyKind::Int, value); }
void NetworkEvent::assign(int property, float value) { put<FloatProperty>(property, PropertyKind::Float, value); }
void NetworkEvent::assign(int property, std::string value)
{
    put<TextProperty>(property, PropertyKind::Text, std::move(value));
}
void NetworkEvent::assign(int property, const Vector3& value)
{
    put<VectorProperty>(property, PropertyKind::Vector, value);
}
void NetworkEvent::assign(int property, NetworkId value) { put<IdProperty>(property, PropertyKind::Id, value); }
void NetworkEvent::assign(int property, std::shared_ptr<const Token> value)
{
    // A token must have exactly the registered class, as typeid does not accept a derived one.
    // Null is allowed and leaves the property without a token.
    const auto& all = Type().Properties;
    if (property >= static_cast<int>(all.size()) || all[static_cast<size_t>(property)].Kind != PropertyKind::Token ||
        (value && typeid(*value) != *all[static_cast<size_t>(property)].TokenClass))
        throw std::logic_error(std::string(Type().Name) + " has no such token");
    all[static_cast<size_t>(property)].In<std::shared_ptr<const Token>>(*this) = std::move(value);
}

} // namespace tarnwick
