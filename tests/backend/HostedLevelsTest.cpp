#include "engine/base/Files.h"
#include "online/MultiplayerLoginManager.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "tests/backend/BackendRig.h"
#include "tests/support/Await.h"
#include "tests/support/game/GameApp.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(HostedLevels, AreOnlySentToThoseWhoDoNotHaveThem)
{
    const BackendRig backend(BackendSettings::Read(R"({"TitleData":{"LBSStandardRotationLevels":"Pit"}})", "test"));
    GameApp player;
    player.SetMode(GameMode::BattleRoyale);
    player.Preferences.Set("online.backend", backend.Server->Url());
    PlayfabLevelDownloadManager& levels = *PlayfabLevelDownloadManager::Instance();
    const auto areThere = [&] { return levels.HasDownloadedTitleData() && levels.HasDownloadedRequiredLevels(); };
    const std::string hosted = backend.Folder + "/Levels/Pit", own = player.Settings.Saves + "/HostedLevels/Pit.json";
    Files::WriteText(hosted, R"({"first":1})");
    MultiplayerLoginManager::Instance()->AuthorizeWithPlayfab(false);
    ASSERT_TRUE(Await(areThere, [&] { player.Frames(); }));

    const auto isSentAgain = [&]
    {
        std::filesystem::last_write_time(own, {});
        const auto before = std::filesystem::last_write_time(own);
        levels.FetchLevelsAgain();
        EXPECT_TRUE(Await(areThere, [&] { player.Frames(); }));
        EXPECT_EQ(Files::ReadText(own), Files::ReadText(hosted));
        return std::filesystem::last_write_time(own) != before;
    };
    EXPECT_FALSE(isSentAgain());
    Files::WriteText(hosted, R"({"corrected":1})");
    EXPECT_TRUE(isSentAgain());
    Files::WriteText(own, R"({"corr)");
    EXPECT_TRUE(isSentAgain()) << "the player's file is damaged";
}

} // namespace tarnwick
