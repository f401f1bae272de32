#pragma once
#include <cstdint>
#include <span>

namespace tarnwick
{

/// Acts as a peer that sends arbitrary data to a session, and aborts if that causes an error there. The first byte
/// selects the kind of session: even for a server, odd for a client. From 0xF0 on, the two have not joined yet. Packets
/// follow: a byte of flags, two bytes of length, and the data. The lowest flag means reliable, the highest that the
/// next packet arrives in the same frame.
void FuzzPackets(std::span<const uint8_t> input);

} // namespace tarnwick
