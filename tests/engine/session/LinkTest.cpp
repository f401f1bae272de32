#include "engine/session/Link.h"
#include "engine/base/Random.h"
#include <gtest/gtest.h>
#include <map>

namespace tarnwick
{

/// Sends so many packets that their numbers wrap around. The fate of each must be reported once, in order, and
/// correctly.
TEST(Link, TellsWhichPacketsArrived)
{
    Link here, there;
    Random chance(1);
    std::deque<std::pair<uint16_t, bool>> truth;
    int told = 0;
    for (int i = 0; i < 100000; ++i)
    {
        bool arrives = chance.Value() > 0.2f;
        BitWriter packet;
        truth.emplace_back(here.Open(packet), arrives);
        std::vector<uint8_t> bytes = packet.Take();
        if (arrives)
        {
            BitReader reader(bytes);
            auto opened = there.ReadOpening(reader);
            ASSERT_TRUE(opened.IsNew);
            there.Confirm(opened.Number);
            BitReader again(bytes);
            ASSERT_FALSE(there.ReadOpening(again).IsNew);
        }
        there.Open(packet);
        bytes = packet.Take();
        if (chance.Value() < 0.2f)
            continue;
        BitReader answer(bytes);
        here.ReadOpening(answer);
        for (const Link::Fate& fate : std::exchange(here.Fates, {}))
        {
            ASSERT_EQ(std::pair(fate.Number, fate.Arrived), truth.front()) << i;
            truth.pop_front();
            ++told;
        }
    }
    EXPECT_GT(told, 99900);
}

TEST(Link, MessagesOfAnyLengthComeWhole)
{
    Link here, there;
    std::vector<std::vector<uint8_t>> sent;
    for (size_t length : {0, 1, 127, 128, 1200, 50000, 3, 1 << 20})
        here.Queue(sent.emplace_back(length, static_cast<uint8_t>(length)));
    std::vector<std::vector<uint8_t>> arrived;
    while (here.BytesQueued() > 0)
    {
        there.TakePiece(here.NextPiece());
        while (auto message = there.NextMessage())
            arrived.push_back(*message);
    }
    EXPECT_TRUE(arrived == sent);
    EXPECT_EQ(there.BytesUnread(), 0u);
    here.Queue(std::vector<uint8_t>(5000));
    there.TakePiece(here.NextPiece());
    EXPECT_THROW(there.NextMessage(4096), WireError);
}

} // namespace tarnwick
