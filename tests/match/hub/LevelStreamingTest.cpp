#include "engine/base/Files.h"
#include "flow/LevelManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "match/MultiplayerLevelStreamingManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/BattleRoyaleCustomGameManager.h"
#include "net/schema/LevelStreamingEvents.h"
#include "tests/match/hub/MatchPeers.h"
#include "tests/support/Await.h"
#include "tests/support/game/BackendOfTest.h"
#include "tests/support/game/LevelListOfTest.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
MultiplayerLevelStreamingManager& streaming() { return *MultiplayerLevelStreamingManager::Instance(); }

std::string levelDocument(uint64_t id, LevelType type = LevelType::LastBotStanding)
{
    LevelEditorLevelData level;
    level.WorkshopUploadID = id;
    level.LevelType = type;
    for (int i = 0; i < 400; ++i) // large enough for several chunks
        level.Description += std::to_string(i * 7919 % 1009);
    return level.ToJson();
}

/// A private game hosted by Ada.
class LevelStreamingTest : public testing::Test
{
protected:
    MatchPeers peers{GameMode::BattleRoyale};
    Ref<MultiplayerLevelStreamingManager> atServer = MultiplayerLevelStreamingManager::Instance();
    GameApp *ada = nullptr, *bob = nullptr;

    void SetUp() override
    {
        peers.Serve("BattleRoyaleInvite");
        ada = peers.Join("ada", GameRequestType::BattleRoyaleInviteCodeCreate);
        bob = peers.Join("bob", GameRequestType::BattleRoyaleInviteCodeJoin);
    }
    void upload(GameApp& from, const std::string& document)
    {
        MatchPeers::In(from, [&] { streaming().SendLevelToServer(document); });
        peers.Ticks(60);
    }
};

TEST_F(LevelStreamingTest, TheHostsLevelReachesWhoeverAsks)
{
    const std::string document = levelDocument(18446744073709551615u);
    upload(*ada, document);
    ASSERT_TRUE(atServer->HasLevelData(18446744073709551615u));
    EXPECT_FALSE(MatchPeers::In(*ada, [] { return streaming().IsSendingLevelToServer(); }));
    int arrivals = 0;
    const auto ask = [&](const std::string& id)
    {
        MatchPeers::In(*bob, [&] { streaming().RequestDownloadFromServer(id, Callback<>([&] { ++arrivals; })); });
        peers.Ticks(60);
    };
    ask("18446744073709551615");
    EXPECT_EQ(arrivals, 1);
    MatchPeers::In(*bob,
                   [&]
                   {
                       EXPECT_EQ(streaming().GetLevelJSON("18446744073709551615"), document);
                       EXPECT_TRUE(LevelManager::Instance()->HasBattleRoyaleLevelWithID("18446744073709551615"));
                       EXPECT_THROW(streaming().GetLevelJSON("no number"), std::runtime_error);
                       streaming().TimeToGiveUp = 2;
                   });
    ask("77");
    EXPECT_TRUE(MatchPeers::In(*bob, [] { return streaming().IsWaitingForServerToSendLevel(); }));
    peers.Ticks(100);
    EXPECT_FALSE(MatchPeers::In(*bob, [] { return streaming().IsWaitingForServerToSendLevel(); }));
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(peers.Errors(), std::vector<std::string>());
}

TEST_F(LevelStreamingTest, TheHostChoosesWhatIsPlayedAndOneDamagedLevelStopsNobody)
{
    const auto chooseAs = [&](GameApp& player, std::vector<std::string> documents, bool useStandardLevels)
    {
        MatchPeers::In(
            player,
            [&]
            {
                LevelList levels;
                for (const std::string& document : documents)
                {
                    const std::string path = App::Current().Settings.Saves + "/" + std::to_string(levels.size());
                    Files::WriteText(path, document);
                    levels.push_back(std::make_shared<LevelDescription>(LevelDescription{.LevelJSONPath = path}));
                }
                levels.push_back(std::make_shared<LevelDescription>(LevelDescription{.LevelJSONPath = "/nowhere"}));
                BattleRoyaleCustomGameManager::Instance()->StartPrivateGame(levels, useStandardLevels);
            });
        peers.Ticks(150);
    };
    const auto choice = [&](auto question)
    { return peers.AtServer([&] { return (BattleRoyaleCustomGameManager::Instance()->*question)(); }); };
    using Choice = BattleRoyaleCustomGameManager;
    chooseAs(*bob, {levelDocument(5)}, false);
    EXPECT_TRUE(choice(&Choice::IsUsingStandardLevels)) << "Bob is no host";
    EXPECT_FALSE(choice(&Choice::HasServerReceivedAllWorkshopLevelData));
    chooseAs(*ada, {levelDocument(7), "no level", levelDocument(8)}, false);
    EXPECT_FALSE(choice(&Choice::IsUsingStandardLevels));
    EXPECT_TRUE(choice(&Choice::HasWorkshopLevels) && choice(&Choice::HasServerReceivedAllWorkshopLevelData));
    EXPECT_TRUE(std::set<std::string>({"7", "8"}).contains(choice(&Choice::GetRandomWorkshopLevelID)));
    chooseAs(*ada, {}, true);
    EXPECT_FALSE(choice(&Choice::IsUsingStandardLevels)) << "it has begun";
}

TEST_F(LevelStreamingTest, OnlyTheHostMaySend)
{
    upload(*bob, levelDocument(5));
    EXPECT_FALSE(atServer->HasLevelData(uint64_t(5)));
    // Bob must not speak for the server, either.
    MatchPeers::In(*ada, [] { streaming().RequestDownloadFromServer("6", {}); });
    MatchPeers::In(*bob,
                   []
                   {
                       const auto bytes = std::make_shared<ByteArrayProtocolToken>(std::vector<uint8_t>(9));
                       for (GlobalTargets targets : {GlobalTargets::Everyone, GlobalTargets::AllClients})
                           SendLevelDataEvent::Post(targets, 600, 0, 9, true, bytes);
                   });
    std::vector<std::string> warnings;
    ada->Log.Subscribe(
        [&](const LogEntry& entry)
        {
            if (entry.Kind == LogKind::Warning)
                warnings.push_back(entry.Text);
        });
    peers.Ticks(60);
    EXPECT_EQ(warnings, std::vector<std::string>());
    EXPECT_EQ(peers.Errors(), std::vector<std::string>());
}

TEST_F(LevelStreamingTest, WhatMakesNoSenseIsDroppedAndTheNextLevelComes)
{
    struct Piece
    {
        int ChunkSize, Index, Total;
        bool IsLast;
        size_t Length;
    };
    for (const Piece& piece :
         {Piece{600, 0, 2000000000, false, 600}, Piece{1, 0, 600, true, 600}, Piece{600, 3, 1200, false, 600},
          Piece{600, -1, 1200, false, 600}, Piece{600, 1, 1200, true, 600}, Piece{600, 0, 1200, false, 40},
          Piece{600, 0, 40, true, 40}, Piece{600, 0, -5, true, 0}})
        MatchPeers::In(*ada,
                       [&]
                       {
                           SendLevelDataEvent::Post(
                               GlobalTargets::OnlyServer, piece.ChunkSize, piece.Index, piece.Total, piece.IsLast,
                               std::make_shared<ByteArrayProtocolToken>(std::vector<uint8_t>(piece.Length)));
                       });
    peers.Ticks(20);
    upload(*ada, levelDocument(8));
    EXPECT_TRUE(atServer->HasLevelData(uint64_t(8)));
    EXPECT_EQ(peers.Errors(), std::vector<std::string>());

    upload(*ada, levelDocument(9, LevelType::ArenaLevel));
    EXPECT_FALSE(MatchPeers::In(*ada, [] { return streaming().IsSendingLevelToServer(); }));
    EXPECT_FALSE(atServer->HasLevelData(uint64_t(9)));
    EXPECT_EQ(peers.Errors().size(), 1u);
}

TEST(ByteChunkifier, CutsAndJoins)
{
    for (const auto& [size, pieces] : {std::pair(600, 1), {601, 2}, {1200, 2}, {1, 1}})
    {
        std::vector<uint8_t> bytes(static_cast<size_t>(size));
        for (size_t i = 0; i < bytes.size(); ++i)
            bytes[i] = static_cast<uint8_t>(i * 31);
        ByteChunkifier cut(bytes, 600), joined(size, 600);
        std::vector<std::vector<uint8_t>> chunks;
        for (std::vector<uint8_t> chunk; cut.ReadChunk(chunk);)
            chunks.push_back(chunk);
        EXPECT_EQ(std::ssize(chunks), pieces);
        EXPECT_FALSE(joined.HasAllChunks());
        for (int i = pieces; i-- > 0;) // chunks can arrive in any order
            EXPECT_TRUE(joined.WriteChunk(chunks[static_cast<size_t>(i)], i));
        EXPECT_TRUE(joined.HasAllChunks());
        EXPECT_EQ(joined.FullArray(), bytes);
    }
}
} // namespace

TEST(HostedLevelsTest, PlayersFetchTheMatchsLevelIfTheyDoNotHaveItAsItIsNow)
{
    for (const bool hasOldFile : {false, true})
    {
        MatchPeers peers{GameMode::BattleRoyale};
        peers.AtServer([] { UseLevelList({"Old||Empty"}); });
        peers.Serve("BattleRoyale");
        GameApp& late = peers.Ask("late", GameRequestType::RandomBattleRoyale);
        App::Entered here(late);
        LevelManager& levels = *LevelManager::Instance();
        BackendOfTest host;
        host.Files = {{"/Levels/Old", LevelEditorLevelData().ToJson()}};
        const std::string file = late.Settings.Saves + "/HostedLevels/Old.json";
        Files::WriteText(file, "{}");
        if (hasOldFile)
            levels.AddLevelToBattleRoyaleLevels(std::make_shared<LevelDescription>(
                LevelDescription{.LevelID = "Old", .LevelJSONPath = "HostedLevels/Old", .IsPlayfabHostedLevel = true}));
        EXPECT_TRUE(Await([&] { return levels.GetLastSpawnedLevelID() == "Old"; },
                          [&] { host.Server.Serve(), peers.Ticks(1); }));
        EXPECT_EQ(Files::ReadText(file), host.Files["/Levels/Old"]);
    }
}

} // namespace tarnwick
