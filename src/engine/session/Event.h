#pragma once
#include "engine/session/Pooled.h"
#include "engine/world/Ref.h"
#include <stdexcept>

namespace tarnwick
{

class Component;
class Connection;
class Entity;

/// Where a global event goes. The server passes an event from a client on to all of these targets except that client.
enum class GlobalTargets : uint8_t
{
    Everyone,   ///< including this peer
    AllClients, ///< a server does not receive it itself
    OnlyServer,
    OneConnection ///< the connection that it was created for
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

/// Thrown by Create if this peer may not raise the event. Nothing has been created then.
class MayNotRaise : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// Where an event goes, and how. The default is everyone, reliable and ordered.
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

/// A message. Create it, fill it in, send it, and do not change it afterwards. It arrives in the next tick, never
/// inside Send.
class NetworkEvent : public Pooled
{
public:
    /// Sends the event. Later changes to it may or may not arrive.
    void Send();
    /// The peer that sent it. Null if it was raised on this peer.
    Connection* Source() const;

protected:
    void forget() override;
    static NetworkEvent& create(int type, const Route& route);
    static NetworkEvent& create(int type, tarnwick::Entity* entity, EntityTargets targets);
    /// Creates, fills in and sends an event. Returns false if this peer may not raise it.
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

    Ref<Living> _source, _to; // connections, which may be destroyed while somebody still keeps the event
    NetworkId _entity;        // zero for global events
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

    /// Create(), Create(targets), Create(reliability) or Create(connection). The targets and the connection can be
    /// followed by a reliability. Throws MayNotRaise.
    template <class... R>
    static Hold<E> Create(R&&... route)
    {
        return static_cast<E&>(create(Number, Route(std::forward<R>(route)...)));
    }
    /// Creates, fills in and sends an event, with one value for each property, in their order. Returns false if this
    /// peer may not raise it.
    template <class... V>
    static bool Post(const Route& route, const V&... values)
    {
        return post([&] { return Create(route); }, values...);
    }
};

/// A type of event that concerns one entity. Only the entity's owner can raise it, and the entity's components receive
/// it on every peer. Always unreliable.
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

/// Implemented by components that receive a type of event.
template <class E>
class Listener
{
public:
    virtual ~Listener() = default;
    virtual void OnEvent(E&) {}
};

} // namespace tarnwick
