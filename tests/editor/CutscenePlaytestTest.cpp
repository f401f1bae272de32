#include "ai/CharacterTracker.h"
#include "ai/LevelEnemySpawner.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/WorkshopLevelManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/staging/LevelEditorCinematicCamera.h"
#include "level/staging/PlayAnimationOnCharacter.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "presentation/speech/RealtimeSpeechManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "tests/support/game/Gameplay.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct CutscenePlaytestTest : testing::Test
{
    Gameplay Game;

    ~CutscenePlaytestTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
    ObjectPlacedInLevel& Place(const char* thing, const Vector3& place)
    {
        ObjectPlacedInLevel& placed =
            *Found(LevelEditorObjectPlacementManager::Instance()->CreateObjectFromTemplatePath(thing));
        placed.Self().SetPosition(place);
        Game.Frames(3);
        return placed;
    }
    static Vector3 ArmOf(const ObjectPlacedInLevel& enemy)
    {
        const FirstPersonMover& robot = *Found(enemy.Find<LevelEnemySpawner>()->GetFirstPersonMover());
        CharacterModel& model = *robot.GetCharacterModel();
        return model.HasChildBodyPart("UpperArmR") ? model.GetChildRotationForBodypart("UpperArmR").Euler() : Vector3();
    }
    template <class T>
    static T& The(int index)
    {
        for (T* one : App::Current().World.All<T>(Look::Everywhere))
            if (const ObjectPlacedInLevel* placed = one->template Find<ObjectPlacedInLevel>();
                placed && placed->UniqueIndex == index)
                return *one;
        throw std::runtime_error("It is not in the level.");
    }
};
} // namespace

TEST_F(CutscenePlaytestTest, WhatAnAuthorRecordsHappensWhenItIsPlayed)
{
    GameFlowManager::Instance()->StartLevelEditorMode();
    Game.Frames(5);
    LevelEditorAnimationManager& editing = *LevelEditorAnimationManager::Instance();
    ObjectPlacedInLevel &block = Place("LevelObjects/Blocks/Block", {20, 0, 0}),
                        &enemy = Place("LevelObjects/EnemySpawns/Swords/Swordsman1", {0, 0, 10}),
                        &eye = Place("LevelObjects/Cutscenes/CinematicCamera", {0, 6, -10}),
                        &zone = Place("LevelObjects/Triggers/AITriggerArea", {30, 0, 30});
    const int blockID = block.UniqueIndex, enemyID = enemy.UniqueIndex, eyeID = eye.UniqueIndex;
    const Vector3 armBefore = ArmOf(enemy);

    editing.SelectAnimation(editing.CreateNewAnimation());
    Game.Frames(2);
    editing.GetSelectedAnimation()->GetObjectPlacedInLevel()->SetCustomInspectorStringValue(
        "LevelEditorAnimation", "PlayTriggers", zone.Find<LevelEditorBaseTrigger>()->ZoneID);
    editing.AddOrUpdateStringKeyframe(eye, "TurnOn", AnimatedPropertyType::CallMethod);
    auto& manual = *Found(enemy.GetBoolValue("PlayAnimationOnCharacter", "ManualUpperAnimationOn"));
    manual.TryAddAnimationKeyFrame(true);
    manual.SetValue(true);
    Game.Frames(2);
    enemy.Find<PlayAnimationOnCharacter>()->AddUpperBodyKeyframes();

    editing.SetCurrentFrameForSelectedAnimation(30);
    block.OnPositionAboutToChange();
    block.Self().SetPosition({20, 8, 0});
    block.OnPositionChanged();
    enemy.SetCustomInspectorStringValue("PlayRealtimeSpeech", "SpeechText", "Halt");
    // Selecting the arm's track selects the arm.
    editing.DeselectAllTracksOfSelectedAnimation();
    editing.GetSelectedAnimation()
        ->GetChildRotationTrackForObject(enemyID, AnimatedPropertyType::ChildRotation, "UpperArmR")
        ->SetSelectedInLevelEditor(true);
    editing.SynchSceneObjectSelectionToSelectedTracks();
    ASSERT_EQ(enemy.GetSelectedChildName(), "UpperArmR");
    enemy.OnRotationAboutToChange();
    enemy.GetSelectedChildOrRootTransform().SetLocalEuler({0, 0, 77});
    enemy.OnRotationChanged();
    Game.Frames(5);
    EXPECT_NEAR(ArmOf(enemy).Z, 77, 1) << "it is seen while it is recorded";

    // Once the timeline is closed, everything is back where it was placed.
    LevelEditorObjectPlacementManager::Instance()->DeselectEverything();
    editing.SelectAnimation(nullptr);
    Game.Frames(30);
    EXPECT_LT(Distance(block.Position(), {20, 0, 0}), 0.01f);
    EXPECT_FALSE(enemy.Find<PlayAnimationOnCharacter>()->ManualUpperAnimationOn);
    EXPECT_EQ(enemy.GetCustomInspectorValues().empty(), false);
    EXPECT_GT(std::abs(DeltaAngle(ArmOf(enemy).Z, 77)), 20);
    EXPECT_LT(std::abs(DeltaAngle(ArmOf(enemy).Z, armBefore.Z)), 20);

    const Ref<GameFlowManager> before = GameFlowManager::Instance();
    LevelEditorUI::Instance()->OnPlayButtonClicked();
    Game.WaitFor("the playtest",
                 [&]
                 {
                     return !before && GameFlowManager::Instance() &&
                            WorkshopLevelManager::Instance()->IsPlaytestActive() &&
                            CharacterTracker::Instance()->GetPlayerRobot();
                 });
    Game.RideUp();
    EXPECT_LT(Distance(The<ObjectPlacedInLevel>(blockID).Position(), {20, 0, 0}), 0.01f);
    Game.Player().Self().SetPosition({30, 1, 30});
    Game.WaitFor("the end of the animation", [&] { return The<ObjectPlacedInLevel>(blockID).Position().Y > 7.9f; });
    Game.Frames(3);
    EXPECT_TRUE(The<LevelEditorCinematicCamera>(eyeID).HasTakenOverPlayerCamera());
    EXPECT_NEAR(ArmOf(The<ObjectPlacedInLevel>(enemyID)).Z, 77, 1);
    EXPECT_TRUE(App::Current().World.First<RealtimeSubtitleLabel>()) << "it says its line";
}

} // namespace tarnwick
