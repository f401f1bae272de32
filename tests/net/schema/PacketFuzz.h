#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace tarnwick
{

/// Plays a peer that sends whatever it likes to a session that has let it in. The first byte says whether that session
/// is the server (even) or a client (odd); then come packets: a byte whose lowest bit means reliable, two of length,
/// and the packet.
void FuzzPackets(std::span<const uint8_t> input);
/// Adds a packet to an input.
void AddPacket(std::vector<uint8_t>& input, std::span<const uint8_t> packet, bool reliable);

} // namespace tarnwick
