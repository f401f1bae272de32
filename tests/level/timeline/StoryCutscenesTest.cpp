#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/base/Files.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/staging/LevelEditorPlaySound.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "tests/support/game/MenusApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
LevelEditorDataManager& levels() { return *LevelEditorDataManager::Instance(); }

/// Returns where two texts start to differ, and in which object. Empty if they are the same.
std::string firstDifference(const std::string& before, const std::string& now)
{
    const auto [was, is] = std::ranges::mismatch(before, now);
    if (was == before.end() && is == now.end())
        return "";
    const auto at = static_cast<size_t>(is - now.begin());
    const auto around = [at](const std::string& text) { return text.substr(at - std::min<size_t>(at, 80), 120); };
    return now.substr(now.rfind("\"Name\"", at), 60) + ": " + around(now) + "\n  instead of\n" + around(before);
}
} // namespace

/// Opens a copy of each story level that has cutscenes in the editor, one after the other.
TEST(StoryCutscenesTest, OpenPlayAndAreSavedUnchanged)
{
    MenusApp game;
    GameFlowManager::Instance()->StartLevelEditorMode();
    game.Frames(5);
    LevelEditorAnimationManager& editing = *LevelEditorAnimationManager::Instance();
    const auto stored = [] { return levels().LoadLevelData("Copy")->ToJson(); };
    size_t count = 0;
    for (const std::string& file : Files::ListTree((DataFolders().front() / "levels/story").string(), "*.level"))
    {
        const std::string name = std::filesystem::path(file).stem().string();
        SCOPED_TRACE(name);
        const auto level = LevelEditorLevelData::LoadBuiltIn("story/" + name);
        if (level->ToJson().find("LevelEditorAnimation\"") == std::string::npos)
            continue;
        levels().SaveLevelData("Copy", *level);
        levels().LoadOrCreateAndLoadLevel("Copy");
        game.Frames(3);
        levels().SaveLevel();
        const std::string before = stored();
        std::set<const ObjectPlacedInLevel*> actors;
        for (LevelEditorAnimation* animation : editing.GetAnimationsInLevel())
        {
            SCOPED_TRACE(animation->AnimationName);
            ++count;
            EXPECT_FALSE(animation->GetTracks().empty());
            for (const auto& track : animation->GetTracks())
            {
                EXPECT_TRUE(track->IsFolder() || track->GetTargetObject()) << track->TargetObjectID;
                actors.insert(track->GetTargetObject());
            }
            editing.SelectAnimation(animation);
            for (const int half : {0, 1, 2})
            {
                editing.SetCurrentFrameForSelectedAnimation(animation->GetMaxFrame() * half / 2);
                game.Frames();
            }
            animation->Play();
            game.Frames(2);
        }
        for (const LevelEditorPlaySound* sound : game.World.All<LevelEditorPlaySound>(Look::Everywhere))
            EXPECT_TRUE(actors.contains(sound->Find<ObjectPlacedInLevel>()))
                << "no cutscene plays " << sound->Self().Name;
        levels().SaveLevel();
        ASSERT_EQ(firstDifference(before, stored()), "") << "a preview was saved";
        editing.SelectAnimation(nullptr);
        EXPECT_FALSE(levels().CurrentLevelNeedsSaving()) << "who has only looked is asked whether to save";
        game.Frames(3);
        levels().SaveLevel();
        ASSERT_EQ(firstDifference(before, stored()), "") << "a preview stayed";
        ASSERT_EQ(game.Errors, std::vector<std::string>());
    }
    EXPECT_GT(count, 40u);
}

} // namespace tarnwick
