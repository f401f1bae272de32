#pragma once
#include "engine/session/Link.h"
#include "engine/session/PropertySet.h"
#include "engine/session/Session.h"

namespace tarnwick
{

/// Tracks what one peer knows about the entities, and sends it the rest: numbered packets with states, commands,
/// results and unreliable events. If a packet is lost, the properties in it are sent again with their newest values.
class Replication
{
public:
    Replication(Session& session, Connection& peer) : _session(session), _peer(peer) {}

    /// The limits for one update of one entity. A single longer value is sent alone.
    static constexpr int PacketMaxBits = 512, PacketMaxProperties = 16;
    static constexpr int PacketMaxPropertiesBits = 5;

    // On the owner of the entities.
    /// Adds an entity. Its updates wait until `after` bytes of the stream have been sent, because the stream creates it
    /// on the other peer.
    void Add(Entity& entity, uint64_t after) { _known[entity.Id().Entity] = {&entity, {}, 0, after}; }
    void Remove(uint32_t entity) { _known.erase(entity); }
    void Note(uint32_t entity, const PropertySet& changed);
    /// True if too many commands of the entity's controller are waiting, and have been for a while. A machine that
    /// draws slowly sends the commands of several ticks at once, and its robot must still move evenly. Call it once a
    /// tick.
    static bool AreCommandsLate(const Entity& entity);

    /// Queues an unreliable event. It is dropped at once if too many are waiting.
    void Queue(std::vector<uint8_t> event);
    /// Writes the packets for this tick.
    void WriteTick(const std::function<void(std::vector<uint8_t>)>& send);
    /// Keeps a received packet for the next tick. If too much is waiting, the oldest packets are dropped.
    void Take(std::vector<uint8_t> packet);
    /// Reads the waiting packets. If one contains invalid data, the rest of that packet is lost.
    void ReadTick();

private:
    struct Known
    {
        Entity* Of = nullptr;
        PropertySet Unsent;
        int Next = 0; // whose turn it is among properties of the same priority
        uint64_t After = 0;
        int TicksBehind = 0; // for how long many of its commands have been waiting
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
    /// Returns false if the update is for an entity that has not been created here yet.
    bool readUpdate(BitReader& from, int frame);

    Session& _session;
    Connection& _peer;
    std::map<uint32_t, Known> _known;
    uint32_t _nextEntity = 0; // whose turn it is, if not all fit
    std::deque<Packet> _sent;
    std::vector<std::vector<uint8_t>> _events;
    std::deque<std::vector<uint8_t>> _arrived;
    size_t _bytesArrived = 0, _eventsArrived = 0; // in this tick
    std::vector<int> _order;                      // kept to reuse its memory
    std::map<int, std::unique_ptr<SchemaObject>> _scratch;
};

} // namespace tarnwick
