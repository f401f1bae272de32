#include "core/persistence/DataContainer.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(DataContainer, HasAPlaceForEveryRecordByTheNameOfItsFile)
{
    const std::pair<const char*, std::vector<const char*>> places[] = {
        {"StoryModeData", {"GameDatas", "StoryModeData"}},
        {"ChallengeData", {"ChallengeData"}},
        {"ChallengeDataSumo", {"GameDatas", "ChallengeDataSumo"}},
        {"ChallengeHighScoresSumo", {"HighScoreDatas", "ChallengeHighScoresSumo"}},
        {"Multiplayer1v1CustomGameSettings", {"MultiPlayerCustomGameSettings"}},
        {"LevelEditorData/LevelEditorData", {"EditorConfigData"}},
    };
    SaveDataContainer container;
    for (const auto& [name, path] : places)
    {
        EXPECT_FALSE(container.Find(name)) << name;
        container.Set(name, Node::Of(int64_t(1)));
        container.Set(name, Node::Of(std::string(name)));
        Node text = ParseJson(container.ToJson());
        const Node* found = &text;
        for (const char* step : path)
            ASSERT_TRUE(found = found->Find(step)) << name << ": " << step;
        EXPECT_EQ(found->Text(), name);
    }
    EXPECT_FALSE(container.HasPlaceFor("HostedLevels/Arena"));
    EXPECT_THROW(container.Set("HostedLevels/Arena", {}), std::invalid_argument);

    SaveDataContainer again;
    again.ReadJson(container.ToJson());
    EXPECT_FALSE(again.IsChanged);
    for (const auto& [name, path] : places)
        EXPECT_EQ(again.Find(name)->Text(), name);
    for (const char* damaged : {"", "7", "{", R"({"GameDatas":[]})"})
        EXPECT_THROW(again.ReadJson(damaged), DataError) << damaged;
    EXPECT_TRUE(again.Find("StoryModeData"));

    LevelDataContainer levels;
    levels.Set("HostedLevels/Arena", Node::Of(true));
    EXPECT_TRUE(levels.Find("HostedLevels/Arena") && !levels.Find("HostedLevels/Other"));
}

} // namespace tarnwick
