#pragma once
#include "engine/session/Link.h"
#include "engine/session/PropertySet.h"
#include "engine/session/Session.h"

namespace tarnwick
{

/// What one peer knows of the others' entities, and how the rest gets there: numbered packets with states, commands,
/// results and unreliable events. What a lost packet carried goes again, with its newest values.
class Replication
{
public:
    Replication(Session& session, Connection& peer) : _session(session), _peer(peer) {}

    /// The most that one update of one entity carries. A single longer value goes alone.
    static constexpr int PacketMaxBits = 512, PacketMaxProperties = 16;
    static constexpr int PacketMaxPropertiesBits = 5;

    // Owner.
    /// Its updates wait until that much of the stream, in which it is created, has left.
    void Add(Entity& entity, uint64_t after) { _known[entity.Id().Entity] = {&entity, {}, 0, after}; }
    void Remove(uint32_t entity) { _known.erase(entity); }
    void Note(uint32_t entity, const PropertySet& changed);

    /// An unreliable event; lost at once when too many are waiting.
    void Queue(std::vector<uint8_t> event);
    /// Packets for this tick.
    void WriteTick(const std::function<void(std::vector<uint8_t>)>& send);
    /// Keeps a packet for the next tick. When too much is waiting, the oldest are lost.
    void Take(std::vector<uint8_t> packet);
    /// Reads what is waiting. What makes no sense costs the rest of its packet.
    void ReadTick();

private:
    struct Known
    {
        Entity* Of = nullptr;
        PropertySet Unsent;
        int Next = 0; // among properties of the same priority
        uint64_t After = 0;
    };
    struct Update
    {
        uint32_t Entity;
        int Count;
        uint16_t Properties[PacketMaxProperties];
    };
    struct Packet
    {
        uint16_t Number;
        std::vector<Update> Updates;
    };
    void learnFates();
    void writeCommands(BitWriter& to);
    void writeResults(BitWriter& to);
    Update writeUpdate(BitWriter& to, uint32_t entity, Known& known);
    void readPacket(BitReader& packet);
    SchemaType& commandType(BitReader& from);
    void readCommand(BitReader& from);
    void readResult(BitReader& from);
    /// False when it tells of an entity that has not been created here yet.
    bool readUpdate(BitReader& from, int frame);

    Session& _session;
    Connection& _peer;
    std::map<uint32_t, Known> _known;
    uint32_t _nextEntity = 0; // whose turn it is, when not all fit
    std::deque<Packet> _sent;
    std::vector<std::vector<uint8_t>> _events;
    std::deque<std::vector<uint8_t>> _arrived;
    size_t _bytesArrived = 0, _eventsArrived = 0; // for this tick
    std::vector<int> _order;                      // kept for its memory
    std::map<int, std::unique_ptr<SchemaObject>> _scratch;
};

} // namespace tarnwick
