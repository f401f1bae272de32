#pragma once
#include "engine/session/Pooled.h"
#include "engine/world/Ref.h"
#include <stdexcept>

namespace tarnwick
{

class Component;
class Connection;
class Entity;

/// Where an event that concerns everybody goes. An event that came from a peer is passed on to all of these but that
/// peer.
enum class GlobalTargets : uint8_t
{
    Everyone,   ///< this peer too
    AllClients, ///< a server does not hear it itself
    OnlyServer,
    OneConnection ///< the one it was created for
};
enum class EntityTargets : uint8_t
{
    Everyone,
    EveryoneExceptController
};
enum class Reliability : uint8_t
{
    ReliableOrdered,
    Unreliable
};
/// Who may raise a type of event.
enum class RaisedBy : uint8_t
{
    Anyone,
    Server,
    Client,
    Owner
};

/// Thrown by Create when this peer may not raise the event. Nothing has been created then.
class MayNotRaise : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// Where an event goes and how. What is left out is everyone, reliable and ordered.
struct Route
{
    Route() = default;
    Route(GlobalTargets targets, Reliability how = Reliability::ReliableOrdered) : Targets(targets), How(how) {}
    Route(Reliability how) : How(how) {}
    Route(Connection& to, Reliability how = Reliability::ReliableOrdered)
        : Targets(GlobalTargets::OneConnection), To(&to), How(how)
    {
    }
    Route(GlobalTargets targets, Connection* to, Reliability how) : Targets(targets), To(to), How(how) {}

    GlobalTargets Targets = GlobalTargets::Everyone;
    Connection* To = nullptr;
    Reliability How = Reliability::ReliableOrdered;
};

/// A message: create it, fill it, send it, and leave it alone from then on. It arrives in the next tick, never inside
/// Send.
class NetworkEvent : public Pooled
{
public:
    /// Hands it over. What is written to it afterwards may or may not arrive.
    void Send();
    /// Whom it came from; null when it was raised on this peer.
    Connection* Source() const;
    /// The entity that an entity event was raised on.
    Entity* Target() const;

protected:
    void forget() override;
    static NetworkEvent& create(int type, const Route& route);
    static NetworkEvent& create(int type, tarnwick::Entity* entity, EntityTargets targets);
    /// Creates, fills and sends. False when this peer may not raise it.
    template <class Create, class... V>
    static bool post(Create create, const V&... values)
    {
        try
        {
            auto event = create();
            [[maybe_unused]] int next = 0;
            (event->assign(next++, values), ...);
            event->Send();
            return true;
        }
        catch (const MayNotRaise&)
        {
            return false;
        }
    }

private:
    friend class Session;
    void assign(int property, bool value);
    void assign(int property, int32_t value);
    void assign(int property, float value);
    void assign(int property, std::string value);
    void assign(int property, const char* value) { assign(property, std::string(value)); }
    void assign(int property, const Vector3& value);
    void assign(int property, NetworkId value);
    void assign(int property, std::shared_ptr<const Token> value);
    template <class E>
    requires std::is_enum_v<E>
    void assign(int property, E value) { assign(property, static_cast<int32_t>(value)); }
    template <class P, class V>
    void put(int property, PropertyKind kind, V&& value);

    Ref<Living> _source, _to; // connections; whoever keeps the event may outlive them
    NetworkId _entity;        // none in events that concern everybody
    GlobalTargets _targets = GlobalTargets::Everyone;
    EntityTargets _entityTargets = EntityTargets::Everyone;
    Reliability _how = Reliability::ReliableOrdered;
};

/// A type of event that concerns everybody: class JumpPadEvent : public GlobalEvent<JumpPadEvent, 19,
/// RaisedBy::Server>.
template <class E, int Number, RaisedBy Rule>
class GlobalEvent : public NetworkEvent
{
public:
    static_assert(Number > 0 && Number < 256, "the number travels in a byte");
    static constexpr int TypeId = Number;
    static constexpr RaisedBy MayRaise = Rule;

    /// Create(), Create(targets), Create(reliability), Create(connection), each with a reliability at will. Throws
    /// MayNotRaise.
    template <class... R>
    static Hold<E> Create(R&&... route)
    {
        return static_cast<E&>(create(Number, Route(std::forward<R>(route)...)));
    }
    /// Creates, fills and sends in one go: one value a property, in their order. False when this peer may not raise it.
    template <class... V>
    static bool Post(const Route& route, const V&... values)
    {
        return post([&] { return Create(route); }, values...);
    }
};

/// A type of event that concerns one entity: only its owner raises it, and its components hear it on every peer. Always
/// unreliable.
template <class E, int Number>
class EntityEvent : public NetworkEvent
{
public:
    static_assert(Number > 0 && Number < 256, "the number travels in a byte");
    static constexpr int TypeId = Number;
    static constexpr RaisedBy MayRaise = RaisedBy::Owner;

    static Hold<E> Create(Entity* entity, EntityTargets targets = EntityTargets::Everyone)
    {
        return static_cast<E&>(create(Number, entity, targets));
    }
    static Hold<E> Create(Entity& entity, EntityTargets targets = EntityTargets::Everyone)
    {
        return Create(&entity, targets);
    }
    template <class... V>
    static bool Post(Entity* entity, EntityTargets targets, const V&... values)
    {
        return post([&] { return Create(entity, targets); }, values...);
    }
    template <class... V>
    static bool Post(Entity* entity, const V&... values)
    {
        return Post(entity, EntityTargets::Everyone, values...);
    }
};

/// Implemented by whoever hears a type of event.
template <class E>
class Listener
{
public:
    virtual ~Listener() = default;
    virtual void OnEvent(E&) {}
};

} // namespace tarnwick
