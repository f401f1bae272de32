#pragma once
#include <cstdint>
#include <span>

namespace tarnwick
{

/// Plays a peer that sends whatever it likes to a session, and aborts when that causes an error there. The first byte
/// says whether that session is the server (even) or a client (odd), and from 0xF0 on that the two have not joined yet;
/// then come packets: a byte whose lowest bit means reliable and whose highest that the next comes in the same frame,
/// two of length, and the packet.
void FuzzPackets(std::span<const uint8_t> input);

} // namespace tarnwick
