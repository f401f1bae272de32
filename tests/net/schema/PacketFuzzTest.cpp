#include "tests/net/schema/PacketFuzz.h"
#include "engine/base/Random.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace tarnwick
{

/// Runs the stored inputs that were once found interesting, unchanged and with random damage. scripts/fuzz searches for
/// new ones.
TEST(PacketFuzz, KeptInputsDoNoHarm)
{
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator("tests/net/schema/packets"))
        files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    ASSERT_FALSE(files.empty());
    Random chance(1);
    for (const auto& file : files)
    {
        std::ifstream stream(file, std::ios::binary);
        std::vector<uint8_t> input{std::istreambuf_iterator<char>(stream), {}};
        FuzzPackets(input);
        for (int i = 0; i < 3; ++i)
        {
            for (int flips = chance.Int(1, 6); flips > 0 && !input.empty(); --flips)
                chance.Pick(input) = static_cast<uint8_t>(chance.Bits());
            FuzzPackets(input);
        }
    }
}

} // namespace tarnwick
