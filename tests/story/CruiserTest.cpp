#include "ai/CharacterTracker.h"
#include "combat/weapons/WeaponModel.h"
#include "core/localization/LocalizedTextField.h"
#include "engine/ui/Label.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/triggers/StoryAnimationCalls.h"
#include "tests/support/game/Gameplay.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/story/EndChapterPanel.h"
#include "ui/widgets/MenuHelpers.h"
#include "voxel/Volume.h"
#include "voxel/VoxelMaterialManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
bool hasVoxelsLike(const Volume& volume, const Colour& colour)
{
    const Colour32 like = colour.Bytes();
    return std::ranges::any_of(
        volume.GetCurrentFrame().Voxels, [&](const Voxel& voxel)
        { return voxel.Active() && voxel.Color.R == like.R && voxel.Color.G == like.G && voxel.Color.B == like.B; });
}
} // namespace

TEST(CruiserTest, ADefeatAndARestartOfTheProgramLeadBackToTheLastCheckpoint)
{
    std::optional<Gameplay> program(std::in_place);
    const auto waitForBody = [&](const char* what)
    {
        program->WaitFor(what, [&] { return CharacterTracker::Instance()->GetPlayerRobot(); });
        program->RunFor(1.5);
    };
    const auto expectToStandInTheBarracks = [&]
    {
        const FirstPersonMover& robot = program->Player();
        EXPECT_LT(Distance(robot.Position(), {0, 18, 449.4f}), 2);
        EXPECT_EQ(robot.CharacterType, EnemyType::Spear1);
        EXPECT_EQ(GameDataManager::Instance()->GetNumConsciousnessTransfersLeft(), 3);
        const Volume& spear = *robot.GetCharacterModel()->GetWeaponModel(WeaponType::Spear)->GetPrimaryVolume();
        const VoxelMaterialManager& looks = *VoxelMaterialManager::Instance();
        EXPECT_TRUE(hasVoxelsLike(spear, looks.PlayerEyeColor)) << "he cannot tell himself from the others";
        EXPECT_FALSE(hasVoxelsLike(spear, looks.EnemyEyeColor));
    };
    Gameplay& game = *program;
    MetagameProgressManager::Instance()->ResetToChapter4();
    GameFlowManager::Instance()->StartStoryModeGame(true);
    waitForBody("the first body");
    EXPECT_EQ(game.Player().CharacterType, EnemyType::Swordsman1);
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P8_SpawnedInBattleCruiser);

    GameDataManager::Instance()->SetNumConsciousnessTransfersLeft(1);
    for (const Vector3& door : {Vector3(0, 0.2f, 162), Vector3(0, 18.2f, 449.4f)})
    {
        game.Player().Self().SetPosition(door);
        game.RunFor(2.5);
    }
    EXPECT_EQ(GameDataManager::Instance()->GetNumConsciousnessTransfersLeft(), 3) << "no computer was taken over";

    GameDataManager::Instance()->SetNumConsciousnessTransfersLeft(0);
    game.KillPlayer();
    game.RunFor(3);
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(true);
    game.RunFor(0.5);
    waitForBody("the next body");
    expectToStandInTheBarracks();

    game.LeaveForTitleScreen();
    const std::string saves = game.Settings.Saves + "-left";
    std::filesystem::copy(game.Settings.Saves, saves);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
    program.reset();
    program.emplace(saves);
    std::filesystem::remove_all(saves);
    GameFlowManager::Instance()->StartStoryModeGame(false);
    waitForBody("the body of a new game");
    expectToStandInTheBarracks();
    EXPECT_EQ(program->Errors, std::vector<std::string>());
}

TEST(CruiserTest, WhoeverResetsTheStoryHereBeginsItInTheirOwnBody)
{
    Gameplay game;
    MetagameProgressManager::Instance()->ResetToChapter4();
    GameFlowManager::Instance()->StartStoryModeGame(true);
    game.WaitFor("a taken body", [] { return CharacterTracker::Instance()->GetPlayerRobot(); });
    game.RunFor(1.5);
    GameFlowManager::Instance()->ResetMetagameProgress();
    game.RunFor(0.2);
    game.WaitFor("their own body", [] { return CharacterTracker::Instance()->GetPlayerRobot(); });
    EXPECT_EQ(game.Player().CharacterType, EnemyType::None);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(CruiserTest, WhoeverFallsWithMindsLeftReadsThatThereWasNoOtherBody)
{
    for (const int minds : {0, 2})
    {
        Gameplay game;
        MetagameProgressManager::Instance()->ResetToChapter4();
        GameFlowManager::Instance()->StartStoryModeGame(true);
        game.WaitFor("the first body", [] { return CharacterTracker::Instance()->GetPlayerRobot(); });
        game.RunFor(1.5);
        MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P8_SpawnedInBattleCruiser);
        GameDataManager::Instance()->SetNumConsciousnessTransfersLeft(minds);
        for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
            enemy->Kill(nullptr, DamageSourceType::Lava, 1);
        game.RunFor(0.5);
        game.KillPlayer();
        const WinLoseDialog& panel = *GameUIRoot::Instance()->WinLoseDialog;
        game.WaitFor("the end", [&] { return panel.IsOpen(); });
        game.RunFor(0.5); // what appears with the panel could still replace its text
        EXPECT_EQ(panel.Description->Find<Label>()->Text,
                  Translated(minds > 0 ? "runLostWithoutBody" : "runLostDescription"));
        EXPECT_EQ(game.Errors, std::vector<std::string>());
    }
}

TEST(CruiserTest, APlayerWhoDiesJustBeforeTheLastFilmHasNotWon)
{
    Gameplay game;
    MetagameProgressManager& story = *MetagameProgressManager::Instance();
    story.ResetToChapter4();
    GameFlowManager::Instance()->StartStoryModeGame(true);
    game.WaitFor("the first body", [] { return CharacterTracker::Instance()->GetPlayerRobot(); });
    game.RunFor(1.5);
    story.SetProgress(MetagameProgress::P9_ArrivedInSolarSystem);
    game.Player().Self().SetPosition({0, 18.2f, 1015.4f}); // shows the bridge
    game.RunFor(2.5);
    Ref<LevelEditorAnimation> film;
    for (LevelEditorAnimation* animation : game.World.All<LevelEditorAnimation>())
        for (const ObjectPlacedInLevel* object : animation->GetAllObjectsReferencedByTracks())
            if (object->Find<SetChapter4Completed>())
                film = animation;
    ASSERT_TRUE(film);

    film->Play();
    game.RunFor(1);
    GameDataManager::Instance()->SetNumConsciousnessTransfersLeft(0);
    game.KillPlayer();
    game.RunFor(0.5);
    film->Play(); // as if the last enemy had burned to death after the player
    game.RunFor(20);
    const GameUIRoot& panels = *GameUIRoot::Instance();
    EXPECT_TRUE(panels.WinLoseDialog->IsOpen());
    EXPECT_FALSE(panels.EndChapter4Panel->Self().IsActiveSelf());
    EXPECT_TRUE(story.CurrentProgressEquals(MetagameProgress::P9_ArrivedInSolarSystem));
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
