/*
 * Exchanges packets with one peer each tick and copes with those that get lost. Changes gather as
 * property indices in each entity's `Unsent`; WriteTick moves them into packets and remembers in
 * `_sent` what each packet carried, and learnFates puts the indices from lost packets back.
 * Received packets wait in `_arrived` until ReadTick, and readPacket must read their sections in
 * the order in which WriteTick writes them: frame, commands or results, events, states. A client
 * repeats its latest commands, and the server returns results with which the client corrects its
 * prediction.
 */
#include "engine/session/Replication.h"

namespace tarnwick
{

namespace
{
constexpr size_t mostPacketsATick = 4;
constexpr size_t mostAtOnce = 12; // entities; if there are more, they take turns and are smoothed in between
constexpr int mostCommands = 5;   // sent again in case a packet is lost
constexpr size_t mostCommandsWaiting = 30;
constexpr size_t mostEvents = 256; // waiting to be sent, and read in one tick
constexpr size_t mostPacketsWaiting = 256, mostBytesWaiting = 128 << 10;
} // namespace

void Replication::Note(uint32_t entity, const PropertySet& changed)
{
    // Changes to an entity that was never added, or was removed, are ignored.
    if (auto known = _known.find(entity); known != _known.end())
        known->second.Unsent.Add(changed);
}

bool Replication::AreCommandsLate(const Entity& entity)
{
    constexpr size_t usual = 3;
    constexpr int patience = 15; // ticks
    Replication* peers = entity._controller ? entity._controller->_replication.get() : nullptr;
    if (!peers || !peers->_known.contains(entity.Id().Entity))
        return false;
    int& ticks = peers->_known[entity.Id().Entity].TicksBehind;
    // Counts calls in a row with more than 3 commands waiting. The 16th such call is the first to
    // return true, and a single call with 3 or fewer starts again from 0.
    ticks = entity._commands.size() > usual ? ticks + 1 : 0;
    return ticks > patience;
}

void Replication::learnFates()
{
    // The fates are taken out of the link, so each is handled once. A fate settles its own packet
    // and all older ones still in `_sent`. The signed 16-bit difference keeps the order when
    // numbers wrap: 65535 - 2 becomes -3, so packet 65535 is older than packet 2.
    for (const Link::Fate& fate : std::exchange(_peer._link.Fates, {}))
        for (; !_sent.empty() && static_cast<int16_t>(_sent.front().Number - fate.Number) <= 0; _sent.pop_front())
        {
            // Only the packet that the fate names can have arrived. Older ones that are still here
            // count as lost, and so their properties become unsent again. No values were kept, so
            // the next update writes the current ones.
            if (fate.Arrived && _sent.front().Number == fate.Number)
                continue;
            for (const Update& update : _sent.front().Updates)
                if (auto known = _known.find(update.Entity); known != _known.end())
                    for (int i = 0; i < update.Count; ++i)
                        known->second.Unsent.Add(update.Properties[i]);
        }
}

// --- Writing ---

void Replication::Queue(std::vector<uint8_t> event)
{
    if (_events.size() < mostEvents)
        _events.push_back(std::move(event));
}

void Replication::WriteTick(const std::function<void(std::vector<uint8_t>)>& send)
{
    // This comes first, so that properties from lost packets already count in `isDue` below.
    learnFates();
    const auto isDue = [&](const auto& known)
    { return !known.second.Unsent.IsEmpty() && known.second.After <= _peer._link.TotalSent(); };
    // With more than 12 entities due, even entity numbers are sent in even frames and odd numbers
    // in odd frames.
    const bool takeTurns = static_cast<size_t>(std::ranges::count_if(_known, isDue)) > mostAtOnce;
    const uint32_t turn = static_cast<uint32_t>(App::Current().Time.ServerFrame) % 2;
    size_t nextEvent = 0;
    auto entity = _known.lower_bound(_nextEntity);
    // Allows one pass over the entities per tick, however many packets it takes. What does not fit
    // into an entity's update stays unsent until a later tick.
    size_t entitiesLeft = _known.size();
    for (size_t packets = 0; packets < mostPacketsATick; ++packets)
    {
        BitWriter packet;
        uint16_t number = _peer._link.Open(packet);
        packet.Int(App::Current().Time.ServerFrame);
        if (packets == 0)
            _session.IsServer() ? writeResults(packet) : writeCommands(packet);
        // Each list in a packet has a true bit before every item and a false bit at its end. This
        // one ends the commands or results, and must be written even if there were none.
        packet.Bool(false);
        bool isLast = packets + 1 == mostPacketsATick; // reserved for the states
        // Below 200 bytes the next event is taken whatever its size, so a large one does not hold
        // up the queue. Above that it must fit into the packet. Events that are left stay in
        // `_events` for the next tick.
        while (!isLast && nextEvent < _events.size() &&
               (packet.ByteCount() < 200 || packet.ByteCount() + _events[nextEvent].size() < Link::PacketSize))
        {
            const std::vector<uint8_t>& event = _events[nextEvent++];
            packet.Bool(true);
            packet.Variable(static_cast<uint32_t>(event.size()));
            packet.Bytes(event);
        }
        packet.Bool(false);
        Packet sent{number, {}};
        // An update is begun only while 512 / 8 + 16 = 80 bytes are still free: 64 for the values
        // and 16 for the entity number, count and indices.
        for (; entitiesLeft > 0 && packet.ByteCount() + PacketMaxBits / 8 + 16 < Link::PacketSize; --entitiesLeft)
        {
            if (entity == _known.end())
                entity = _known.begin();
            if (isDue(*entity) && !(takeTurns && entity->first % 2 != turn))
                sent.Updates.push_back(writeUpdate(packet, entity->first, entity->second));
            ++entity;
        }
        packet.Bool(false);
        // Recorded even without updates, so that learnFates finds an entry for each packet number.
        _sent.push_back(std::move(sent));
        send(packet.Take());
        // Checked after sending, so at least one packet goes out each tick, even if nothing has
        // changed.
        if (entitiesLeft == 0 && nextEvent == _events.size())
            break;
    }
    // The number is kept, not the iterator, because the entity may be removed before the next
    // tick. lower_bound then finds the one after it.
    _nextEntity = entity == _known.end() ? 0 : entity->first;
    _events.erase(_events.begin(), _events.begin() + static_cast<ptrdiff_t>(nextEvent));
}

Replication::Update Replication::writeUpdate(BitWriter& to, uint32_t entity, Known& known)
{
    // `Unsent` must not be empty here, which `isDue` has checked.
    Update update{entity, 0, {}};
    const State& state = *known.Of->State();
    const SchemaType& type = state.Type();
    _order.clear();
    known.Unsent.Each([&](int property) { _order.push_back(property); });
    // Highest priority first. Equal priorities take turns, so that properties that change often do not starve the
    // others.
    auto rank = [&](int property) {
        // The lowest tuple comes first, and false sorts before true. With equal urgency, `Next` =
        // 3 and properties 1, 3 and 5 unsent, the order is 3, 5, 1.
        return std::tuple(-type.Properties[static_cast<size_t>(property)].How.Urgency, property < known.Next, property);
    };
    std::sort(_order.begin(), _order.end(), [&](int a, int b) { return rank(a) < rank(b); });
    int bits = 0;
    for (int property : _order)
    {
        int more = type.BitsOf(state, property, _session.Tokens);
        // The first property is accepted at any length, or a long value could never be sent. After
        // that the list ends at the first one that does not fit: 500 bits plus 32 is over 512.
        // Smaller ones behind it do not overtake.
        if (update.Count == PacketMaxProperties || (update.Count > 0 && bits + more > PacketMaxBits))
            break;
        bits += more;
        update.Properties[update.Count++] = static_cast<uint16_t>(property);
    }
    to.Bool(true);
    to.Variable(update.Entity);
    to.Bits(static_cast<uint32_t>(update.Count), PacketMaxPropertiesBits);
    for (int i = 0; i < update.Count; ++i)
    {
        int property = update.Properties[i];
        to.Bits(static_cast<uint32_t>(property), type.IndexBits());
        type.Write(to, state, property, _session.Tokens);
        // Counts as sent from now on. If the packet is lost, learnFates adds it again from the
        // returned update.
        known.Unsent.Remove(property);
        known.Next = property + 1;
    }
    return update;
}

void Replication::writeCommands(BitWriter& to)
{
    for (Entity* entity : _session.Entities())
    {
        const auto& commands = entity->_commands;
        if (!entity->_hasControl || commands.empty())
            continue;
        // Commands wait here until readResult removes them, so the newest ones are repeated each
        // tick. With 8 waiting, indices 3 to 7 are written, oldest first, as readCommand needs
        // rising frames. The count, at most 5, fits into 3 bits.
        int count = static_cast<int>(std::min<size_t>(commands.size(), mostCommands));
        to.Bool(true);
        to.Variable(entity->_id.Entity);
        to.Bits(static_cast<uint32_t>(count), 3);
        for (size_t i = commands.size() - static_cast<size_t>(count); i < commands.size(); ++i)
        {
            const Command& command = *commands[i];
            to.Bits(static_cast<uint32_t>(command.Type().Id), 8);
            to.Int(command._frame);
            // Part 0 travels to the server, and part 1, the result, comes back in writeResults.
            command.Parts()[0]->Type().WriteAll(to, *command.Parts()[0], _session.Tokens);
        }
    }
}

void Replication::writeResults(BitWriter& to)
{
    for (auto& [number, known] : _known)
    {
        // Results go only to the peer that controls the entity. Sending does not clear
        // `_executed`, so a lost result can be made up for by a later packet.
        if (known.Of->_controller != &_peer || !known.Of->_executed)
            continue;
        const Command& command = *known.Of->_executed;
        to.Bool(true);
        to.Variable(number);
        to.Bits(static_cast<uint32_t>(command.Type().Id), 8);
        to.Int(command._frame);
        command.Parts()[1]->Type().WriteAll(to, *command.Parts()[1], _session.Tokens);
    }
}

// --- Reading ---

void Replication::Take(std::vector<uint8_t> packet)
{
    _bytesArrived += packet.size();
    _arrived.push_back(std::move(packet));
    // `_bytesArrived` is the sum of the waiting sizes, so it is 0 when the queue is empty and the
    // loop ends before it could ask for a missing front.
    for (; _arrived.size() > mostPacketsWaiting || _bytesArrived > mostBytesWaiting; _arrived.pop_front())
        _bytesArrived -= _arrived.front().size();
}

void Replication::ReadTick()
{
    for (const std::vector<uint8_t>& packet : _arrived)
        _session.read(_peer, packet, [&](BitReader& reader) { readPacket(reader); });
    _arrived.clear();
    _bytesArrived = _eventsArrived = 0;
}

void Replication::readPacket(BitReader& packet)
{
    Link::Opened opened = _peer._link.ReadOpening(packet);
    if (!opened.IsNew)
        return;
    int frame = Session::readFrame(packet);
    if (_session.IsClient())
        _session.hearClock(frame);
    while (packet.Bool())
        _session.IsServer() ? readCommand(packet) : readResult(packet);
    while (packet.Bool())
    {
        std::vector<uint8_t> event = packet.Bytes(packet.Variable());
        // The event has already been read from the packet, so skipping it leaves the reader at the
        // next item. The count runs over all packets of the tick.
        if (++_eventsArrived > mostEvents)
            continue;
        _session.read(_peer, event,
                      [&](BitReader& reader)
                      {
                          reader.Bits(8);
                          _session.takeEvent(_peer, reader, false);
                      });
    }
    // Packets that are not confirmed are sent again.
    while (packet.Bool())
        if (_session.IsServer() || !readUpdate(packet, frame))
            return;
    // Reached only if the whole packet was read. An update for an entity that is still unknown
    // here ends the reading earlier, as does invalid data; the sender then treats the packet as
    // lost.
    _peer._link.Confirm(opened.Number);
}

SchemaType& Replication::commandType(BitReader& from)
{
    SchemaType* type = _session.Schema.Find(static_cast<int>(from.Bits(8)));
    // The callers cast the object to Command, so any other kind must be refused here.
    if (!type || type->Kind != SchemaKind::Command)
        throw WireError("a command has an unknown type");
    return *type;
}

void Replication::readCommand(BitReader& from)
{
    Entity* entity = _session.Find(NetworkId(0, from.Variable()));
    bool isMeant = entity && entity->_controller == &_peer;
    int now = App::Current().Time.ServerFrame;
    for (uint32_t left = from.Bits(3); left > 0; --left)
    {
        // Each command is read in full even if it is then ignored, because there is no length by
        // which to skip it.
        Hold<Command> command(static_cast<Command&>(commandType(from).Take()));
        command->_frame = Session::readFrame(from);
        command->Parts()[0]->Type().ReadAll(from, *command->Parts()[0], _session.Tokens);
        // Drops repeats and frames too far from the server's own. If the last frame taken was 40
        // and the packet holds 38 to 42, only 41 and 42 are added.
        if (!isMeant || command->_frame <= entity->_lastFrame || command->_frame > now + Entity::MostAhead ||
            command->_frame < now - Entity::MostBehind)
            continue;
        entity->_lastFrame = command->_frame;
        entity->_commands.push_back(std::move(command));
        if (entity->_commands.size() > mostCommandsWaiting)
            entity->_commands.pop_front();
    }
}

void Replication::readResult(BitReader& from)
{
    Entity* entity = _session.Find(NetworkId(0, from.Variable()));
    Hold<Command> owners(static_cast<Command&>(commandType(from).Take()));
    int frame = Session::readFrame(from);
    CommandData& result = *owners->Parts()[1];
    result.Type().ReadAll(from, result, _session.Tokens);
    if (!entity || !entity->_hasControl)
        return;
    auto& commands = entity->_commands;
    // With frames 10, 11 and 12 waiting and a result for 11, frame 10 is dropped, 11 is compared
    // and 12 stays. A repeated result for 11 then finds 12 in front and is ignored.
    while (!commands.empty() && commands.front()->_frame < frame)
        commands.pop_front();
    if (commands.empty() || commands.front()->_frame != frame || &commands.front()->Type() != &owners->Type())
        return;
    Hold<Command> predicted = commands.front();
    commands.pop_front();
    CommandData& guess = *predicted->Parts()[1];
    // Round the prediction as the wire has rounded the owner's result, so that rounding does not count as a difference.
    BitWriter sent;
    guess.Type().WriteAll(sent, guess, _session.Tokens);
    const std::vector<uint8_t> bytes = sent.Take();
    BitReader arrived(bytes);
    guess.Type().ReadAll(arrived, guess, _session.Tokens);
    // If a correction is already due, it must start from here too. Otherwise this command would be missing when the
    // later ones are executed again.
    if (!entity->_confirmed && guess.Type().AreSame(guess, result))
        return;
    // `predicted` now holds the owner's result in place of the guess, and becomes the point from
    // which to correct.
    for (size_t i = 0; i < guess.Type().Properties.size(); ++i)
        guess.Type().Copy(result, guess, static_cast<int>(i));
    entity->_confirmed = predicted;
}

bool Replication::readUpdate(BitReader& from, int frame)
{
    uint32_t number = from.Variable();
    auto known = _session._stateTypes.find(number);
    // Without the type, the length of the values is unknown, so the rest of the packet cannot be
    // read either.
    if (known == _session._stateTypes.end())
        return false;
    SchemaType& type = *_session.Schema.Find(known->second);
    // The values are read into a spare object of the type first, as they must leave the reader
    // even if the entity is gone. It keeps old values from earlier updates, so only the listed
    // properties may be used.
    std::unique_ptr<SchemaObject>& values = _scratch[type.Id];
    if (!values)
        values = type.Make();
    // 32 places; a count of 5 bits is at most 31.
    int properties[1 << PacketMaxPropertiesBits];
    int count = static_cast<int>(from.Bits(PacketMaxPropertiesBits));
    for (int i = 0; i < count; ++i)
    {
        properties[i] = static_cast<int>(from.Bits(type.IndexBits()));
        // The index bits can express numbers beyond the last property.
        if (properties[i] >= static_cast<int>(type.Properties.size()))
            throw WireError("a state has no such property");
        type.Read(from, *values, properties[i], _session.Tokens);
    }
    Entity* entity = _session.Find(NetworkId(0, number));
    if (!entity || !entity->_state || &entity->_state->Type() != &type)
        return true; // no longer exists here
    State& state = *entity->_state;
    for (int i = 0; i < count; ++i)
        if (type.Properties[static_cast<size_t>(properties[i])].How.IsSmooth)
            entity->follow(properties[i], *values, frame);
        else if (!type.AreSame(state, *values, properties[i]))
        {
            type.Copy(*values, state, properties[i]);
            state._changed.Add(properties[i]);
        }
    return true;
}

} // namespace tarnwick
