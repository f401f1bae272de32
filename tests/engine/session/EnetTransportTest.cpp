#include "engine/session/EnetTransport.h"
#include "tests/support/Await.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(EnetTransport, WhoeverOnlyStandsInTheDoorMakesRoomForLaterOnes)
{
    const std::unique_ptr<EnetTransport> server = EnetTransport::Server("127.0.0.1:0", 2);
    server->Open();
    std::vector<std::unique_ptr<EnetTransport>> clients;
    std::vector<int> there, lost;
    Transport::Notice notice;
    const auto comeIn = [&]
    {
        clients.push_back(EnetTransport::Client({"127.0.0.1:" + std::to_string(server->Port())}));
        clients.back()->Open();
        const size_t before = there.size();
        Await([&] { return there.size() > before; },
              [&]
              {
                  for (const auto& client : clients)
                      client->Next(notice);
                  while (server->Next(notice))
                      if (notice.What != Transport::Notice::Kind::Packet)
                          (notice.What == Transport::Notice::Kind::Reached ? there : lost).push_back(notice.Peer);
              });
    };
    comeIn();
    server->Send(there[0], std::vector<uint8_t>{1}, false); // the first client is now playing
    comeIn();
    comeIn();
    EXPECT_TRUE(lost.empty());
    comeIn();
    while (server->Next(notice))
        if (notice.What == Transport::Notice::Kind::Lost)
            lost.push_back(notice.Peer);
    ASSERT_EQ(there.size(), 4u);
    EXPECT_EQ(lost, std::vector<int>{there[1]});
}

} // namespace tarnwick
