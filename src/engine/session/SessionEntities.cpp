#include "engine/session/GlobalListener.h"
#include "engine/session/Replication.h"
#include "engine/session/Session.h"

namespace tarnwick
{

Object* Session::templateOf(int32_t id)
{
    if (auto known = _templates.find(id); known != _templates.end())
        return known->second;
    auto path = _templatePaths.find(id);
    return path == _templatePaths.end() ? nullptr : App::Current().Resources.Template(path->second);
}

Entity& Session::Instantiate(int32_t templateId, const Placement& placement)
{
    if (Object* found = templateOf(templateId))
        return Instantiate(*found, placement);
    throw SessionError("There is no template for the entity id " + std::to_string(templateId));
}

Entity& Session::Instantiate(const Object& templateRoot, const Placement& placement)
{
    if (!IsServer())
        throw SessionError("Only the server can create entities");
    Object& object = App::Current().World.Instantiate(templateRoot, placement);
    return attach(*object.Find<Entity>());
}

Found<Entity> Session::Find(NetworkId id) const
{
    auto known = id.Connection == 0 ? _entities.find(id.Entity) : _entities.end();
    return known == _entities.end() ? nullptr : known->second;
}

std::vector<Entity*> Session::Entities() const
{
    std::vector<Entity*> all;
    all.reserve(_entities.size());
    for (const auto& [number, entity] : _entities)
        all.push_back(entity);
    return all;
}

Entity& Session::attach(Entity& entity)
{
    if (!IsServer())
        throw SessionError("Only the server can attach entities");
    if (entity._session)
        return entity;
    SchemaType* type = Schema.Find(entity.StateType);
    if (!type || type->Kind != SchemaKind::State)
        throw SessionError("'" + entity.StateType + "' of " + entity.Printed() + " is not a state class");
    std::unique_ptr<State> state(static_cast<State*>(type->Make().release()));
    // The other peers get a new copy, so the one that they have kept must be destroyed.
    for (const auto& [former, detached] : _detached)
        if (detached.Get() == &entity)
            tellEnd(former, Message::Destroy);
    std::erase_if(_detached, [&](const auto& each) { return !each.second || each.second.Get() == &entity; });
    uint32_t number = ++_lastEntity;
    _entities[number] = &entity;
    entity._isNew = true;
    entity.begin(*this, {0, number}, std::move(state));
    tell("OnEntityAttached", [&](GlobalListener& listener) { listener.OnEntityAttached(entity); });
    return entity;
}

void Session::detach(Entity& entity, bool destroyed)
{
    NetworkId id = entity._id;
    if (!_entities.erase(id.Entity))
        return; // a callback has called this again while the entity is being detached
    if (IsServer() && !entity._isNew)
    {
        tellEnd(id.Entity, destroyed ? Message::Destroy : Message::Detach);
        if (!destroyed)
            _detached[id.Entity] = entity;
    }
    entity.end();
    tell("OnEntityDetached", [&](GlobalListener& listener) { listener.OnEntityDetached(entity); });
}

void Session::tellEnd(uint32_t entity, Message how)
{
    for (Connection* peer : Connections())
    {
        peer->_replication->Remove(entity);
        BitWriter message;
        message.Bits(static_cast<uint32_t>(how), 8);
        message.Variable(entity);
        send(*peer, message);
    }
}

void Session::introduce(Entity& entity, Connection& to)
{
    State& state = *entity._state;
    const SchemaType& type = state.Type();
    BitWriter message;
    message.Bits(static_cast<uint32_t>(Message::Create), 8);
    message.Variable(entity._id.Entity);
    message.Variable(static_cast<uint32_t>(entity.TemplateId));
    message.Bits(static_cast<uint32_t>(type.Id), 8);
    message.Vector(entity.Position());
    message.Rotation(entity.Rotation());
    message.Bool(entity._controller == &to);
    for (size_t i = 0; i < type.Properties.size(); ++i)
    {
        bool differs = !type.IsReset(state, static_cast<int>(i));
        message.Bool(differs);
        if (differs)
            type.Write(message, state, static_cast<int>(i), Tokens);
    }
    send(to, message);
    to._replication->Add(entity, to._link.TotalQueued());
}

void Session::takeCreation(BitReader& from)
{
    uint32_t number = from.Variable();
    auto templateId = static_cast<int32_t>(from.Variable());
    SchemaType* type = Schema.Find(static_cast<int>(from.Bits(8)));
    if (number == 0 || _entities.contains(number) || !type || type->Kind != SchemaKind::State)
        throw WireError("the description of an entity is invalid");
    _stateTypes[number] = type->Id;
    Vector3 position = from.Vector();
    Quaternion rotation = from.Rotation();
    bool controls = from.Bool();
    std::unique_ptr<State> state(static_cast<State*>(type->Make().release()));
    for (size_t i = 0; i < type->Properties.size(); ++i)
        if (from.Bool())
        {
            type->Read(from, *state, static_cast<int>(i), Tokens);
            state->_changed.Add(static_cast<int>(i));
        }
    Object* known = templateOf(templateId);
    if (!known || !known->Find<Entity>() || known->Find<Entity>()->StateType != type->Name)
        throw WireError("no template with a " + std::string(type->Name) + " has the id " + std::to_string(templateId));
    Entity* made = App::Current().World.Instantiate(*known, Placement(position, rotation)).Find<Entity>();
    if (!made)
        return; // it destroyed itself at once
    Entity& entity = *made;
    _entities[number] = &entity;
    entity._isFresh = true;
    entity.begin(*this, {0, number}, std::move(state));
    tell("OnEntityAttached", [&](GlobalListener& listener) { listener.OnEntityAttached(entity); });
    if (controls && entity.IsAttached())
        entity.setControl(true);
}

void Session::tellControl(Entity& entity, Connection& peer, bool gained)
{
    if (peer._gone)
        return;
    BitWriter message;
    message.Bits(static_cast<uint32_t>(Message::Control), 8);
    message.Variable(entity._id.Entity);
    message.Bool(gained);
    send(peer, message);
}

void Session::controlChanged(Entity& entity, bool here)
{
    if (here)
        tell("OnControlGained", [&](GlobalListener& listener) { listener.OnControlGained(entity); });
    else
        tell("OnControlLost", [&](GlobalListener& listener) { listener.OnControlLost(entity); });
}

void Session::takeMessage(Connection& from, BitReader& message)
{
    auto kind = static_cast<Message>(message.Bits(8));
    if (kind == Message::Event)
        return takeEvent(from, message, true);
    if (IsServer())
        throw WireError("a client sent a message that only the server may send");
    if (kind == Message::Create)
        return takeCreation(message);
    uint32_t number = message.Variable();
    Entity* entity = Find(NetworkId(0, number));
    if (kind == Message::Destroy)
        if (auto kept = _detached.extract(number))
            entity = kept.mapped().Get();
    if (!entity)
        return; // no longer exists here
    switch (kind)
    {
    case Message::Destroy:
        entity->Self().DestroyNow();
        break;
    case Message::Detach:
        _detached[number] = entity;
        detach(*entity, false);
        break;
    case Message::Control:
        entity->setControl(message.Bool());
        break;
    default:
        throw WireError("a message has an unknown kind");
    }
}

} // namespace tarnwick
