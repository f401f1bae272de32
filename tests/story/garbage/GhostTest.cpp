#include "ai/CharacterTracker.h"
#include "core/util/FadedThings.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "flow/CloneManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/light/DirectionalLightManager.h"
#include "presentation/photo/PhotoManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"
#include "story/garbage/GarbageForceField.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageShute.h"
#include "story/garbage/GhostFace.h"
#include "story/garbage/GhostLowerForcefieldCutscene.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "ui/GameUIRoot.h"
#include "ui/story/GhostWinUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// The last level of the first chapter, and the first of the second.
class EscapeGame : public Gameplay
{
public:
    EscapeGame()
    {
        UseLevelList(
            {"Champion||Posts|Swordsman1|1||GarbageEscape", "Next||Posts|Swordsman1|1|||P2_FirstHumanEscaped"});
        startStory(true);
        RideUp();
        Player().Self().SetPosition({0, 0.1f, 0});
    }

    void startStory(bool anew)
    {
        GameFlowManager::Instance()->StartStoryModeGame(anew);
        WaitFor("the robot", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); });
    }
    void Listen()
    {
        WaitFor(
            "the end of the speech", [this] { return Time.Scale > 0.5f; }, 60);
    }
    void EnterHall()
    {
        Player().Self().SetPosition({-80, 0.5f, 0});
        WaitFor("the ride",
                [] {
                    return MetagameProgressManager::Instance()->GetProgress() >= MetagameProgress::P2_FirstHumanEscaped;
                });
    }
};

bool isGateOpen() { return GarbageManager::Instance()->Shute->IsOpen(); }
} // namespace

TEST(Ghost, OpensTheGateAndSeesThePlayerOffIntoTheNextChapter)
{
    EscapeGame game;
    const Light& sun = *DirectionalLightManager::Instance()->DirectionalLight;
    const float inArena = sun.Intensity;
    game.Win();
    game.RunFor(1);
    EXPECT_FLOAT_EQ(Time().Scale, 0.01f);
    EXPECT_FALSE(game.Player().IsPlayerInputEnabled());
    EXPECT_FALSE(isGateOpen());
    game.Press(Key::Backquote);
    game.RunFor(0.1);
    // on closing, it would restore the controls as it found them
    EXPECT_FALSE(PhotoManager::Instance()->IsInPhotoMode());
    game.Listen();
    game.RunFor(0.1);
    EXPECT_TRUE(game.Player().IsPlayerInputEnabled());
    EXPECT_TRUE(isGateOpen());

    game.EnterHall();
    EXPECT_TRUE(CutSceneManager::Instance()->CityEscapeArea->IsActive());
    EXPECT_LT(sun.Intensity, inArena) << "it is night in the city";
    const GhostWinUI& panel = *GameUIRoot::Instance()->GhostWinUI;
    game.WaitFor(
        "the ways on", [&] { return panel.ContinuePanel->IsActive(); }, 90);
    EXPECT_FALSE(Camera::Main());
    game.RunFor(1.5);
    GameUIRoot::Instance()->GhostWinUI->OnContinueButtonClicked();
    game.WaitFor("the next human", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); });
    game.WaitForControl();
    EXPECT_TRUE(Camera::Main());
    EXPECT_EQ(LevelManager::Instance()->GetLastSpawnedLevelID(), "Next");
    EXPECT_FALSE(CutSceneManager::Instance()->CityEscapeArea->IsActive());
    EXPECT_EQ(sun.Intensity, inArena);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(Ghost, IsSeenThroughAWreckThatHidesOnlyItsMouth)
{
    EscapeGame game;
    game.Win();
    game.RunFor(2);
    const auto* scene = game.World.All<GhostLowerForcefieldCutscene>().at(0);
    const Vector3 mouth = scene->GhostFaceAnimator->Self().Drawn().Point({0, -1.5f, 2.5f});
    Object& piece = game.World.Create("Piece");
    piece.SetPosition(Lerp(mouth, Camera::Main()->Position(), 0.25f));
    auto& look = piece.Add<MeshRenderer>();
    look.Mesh = Mesh::MakeBox(Vector3::One());
    look.Material = std::make_shared<Material>();
    game.RunFor(0.5);
    EXPECT_TRUE(FadedThings::IsFaded(*look.Material));
    game.Listen();
    game.RunFor(0.1);
    EXPECT_FALSE(FadedThings::IsFaded(*look.Material));
}

TEST(Ghost, NeverLeavesTimeStandingStill)
{
    EscapeGame game;
    game.Win();
    game.RunFor(2);
    SpeechAudioManager::Instance()->StopCurrentSequence(); // so that the sentence never finishes
    game.RunFor(0.1);
    EXPECT_EQ(Time().Scale, 1);
    EXPECT_TRUE(game.Player().IsPlayerInputEnabled());
    EXPECT_TRUE(isGateOpen());

    // again, but this time the player starts a new game in the meantime
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(false);
    game.RunFor(0.5);
    game.RideUp();
    game.Win();
    game.RunFor(2);
    EXPECT_FLOAT_EQ(Time().Scale, 0.01f);
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(false);
    game.RunFor(1);
    EXPECT_EQ(Time().Scale, 1);
    EXPECT_FALSE(isGateOpen());
    game.RideUp();
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(Ghost, OpensTheGateForACloneToo)
{
    EscapeGame game;
    GameDataManager::Instance()->SetNumClones(1);
    game.Win();
    game.RunFor(2);
    game.KillPlayer();
    game.WaitFor("the gate", isGateOpen, 60);
    game.WaitForControl();
    game.RideUp();
    EXPECT_EQ(Time().Scale, 1);
    EXPECT_TRUE(isGateOpen());
    game.EnterHall();
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(Ghost, WaitsForTheCloneOfWhoeverFallsBeforeTheLastEnemy)
{
    EscapeGame game;
    GameDataManager::Instance()->SetNumClones(1);
    game.KillPlayer();
    CharacterTracker::Instance()->GetEnemyCharacters().at(0)->Kill(nullptr, DamageSourceType::FireTrap, 1);
    game.RunFor(1);
    EXPECT_FALSE(GameFlowManager::Instance()->HasWonRound());
    game.WaitForControl();
    game.RideUp();
    game.RunFor(1);
    EXPECT_TRUE(GameFlowManager::Instance()->HasWonRound());
    EXPECT_FLOAT_EQ(Time().Scale, 0.01f);
    game.Listen();
    game.RunFor(0.1);
    EXPECT_TRUE(isGateOpen());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(Ghost, HasLetGoWhoeverLeavesTheGameDuringTheRide)
{
    EscapeGame game;
    game.Win();
    game.Listen();
    game.EnterHall();
    game.RunFor(3);
    game.LeaveForTitleScreen();
    UseLevelList({"Champion||Posts|Swordsman1|1||GarbageEscape", "Next||Posts|Swordsman1|1|||P2_FirstHumanEscaped"});
    game.startStory(false);
    game.WaitForControl();
    EXPECT_EQ(LevelManager::Instance()->GetLastSpawnedLevelID(), "Next");
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
