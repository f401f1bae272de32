/*
 * Passes each input from libFuzzer to FuzzPackets as one span.
 */
#include "tests/net/schema/PacketFuzz.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    tarnwick::FuzzPackets({data, size});
    return 0;
}
