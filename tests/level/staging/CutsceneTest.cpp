#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/hazards/MovingPlatform.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "level/staging/LevelEditorCinematicCamera.h"
#include "level/staging/PlayerAnimator.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/triggers/ConditionZones.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "tests/support/game/SparringFloor.h"
#include "tools/levels/Bake.h"
#include <gtest/gtest.h>

namespace tarnwick
{

class CutsceneTest : public testing::Test
{
protected:
    SparringFloor Game;
    Ref<Object> Level;

    ~CutsceneTest() override { EXPECT_TRUE(Game.Errors.empty()) << Game.Errors[0]; }

    void Stand(std::string_view recipe, GameMode mode = GameMode::Story)
    {
        GameFlowManager::Instance()->SetGameMode(mode);
        Level = Game.World.Create("LevelRoot", LevelSpecificWorldRoot::Root());
        LevelEditorDataManager::DeserializeInto(
            Level, LevelEditorLevelData::FromJson(BakeLevel(recipe, "Test", RecipeLibrary()).ToJson()))
            .Advance();
        DispatchEvent(GlobalEvents::LevelSpawned);
        Game.Frames(3);
    }
    template <class T>
    T& The(const char* name)
    {
        return *Level->ChildNamed(name)->Find<T>();
    }
    void Seconds(double seconds) { Game.Frames(static_cast<int>(std::lround(seconds * 60))); }
    static float Heard() { return TimeManager::Instance()->GetBaseTimeScale(); }
};

TEST_F(CutsceneTest, TakesTheCameraHoldsThePlayerSlowsTimeAndGivesAllBack)
{
    Camera& view = *Game.Player->GetPlayerCamera();
    const Object* home = view.Self().Parent();
    const float fieldOfView = view.FieldOfView;
    Stand(
        "CinematicCamera as eye at 0 9 -20\nPlayerAnimator as hero at 3 0 0 SecondsToTweenPos=0.25\nTimeScale as time\n"
        "animate\n"
        " 0    eye TurnOn face 3 2 0 FieldOfView=40\n"
        "      hero TakeControlOfPlayer\n"
        " 0.5  hero at 3 0 12 in 1 ease Linear\n"
        "      time OverrideTimeScale=0.5\n"
        " then hero ReleasePlayer\n"
        "      time OverrideTimeScale=1\n"
        "      eye TurnOff");
    Seconds(0.4);
    EXPECT_EQ(view.Self().Parent(), The<LevelEditorCinematicCamera>("eye").InnerCameraHolder.Get());
    EXPECT_LT(Distance(view.Position(), {0, 9, -20}), 0.1f);
    EXPECT_GT(Dot(view.Forward(), (Vector3(3, 2, 0) - view.Position()).Unit()), 0.999f);
    EXPECT_EQ(view.FieldOfView, 40);
    EXPECT_FALSE(Game.Player->IsPlayerInputEnabled());
    EXPECT_TRUE(Game.Player->IsImmuneToDamage());
    EXPECT_LT(Distance(Game.Player->Position(), {3, 0, 0}), 0.1f);
    Game.Player->SetUpKeyDown(true);
    Seconds(1.1); // the first half of that time runs at half speed
    EXPECT_EQ(Heard(), 0.5f);
    EXPECT_NEAR(Game.Player->Position().Z, 6, 1.5f);
    Seconds(1.5);
    EXPECT_EQ(Heard(), 1);
    EXPECT_TRUE(Game.Player->IsPlayerInputEnabled());
    EXPECT_FALSE(Game.Player->IsImmuneToDamage());
    EXPECT_EQ(view.Self().Parent(), home);
    EXPECT_EQ(view.FieldOfView, fieldOfView);
    EXPECT_NE(Game.Player->Self().Parent(), &The<PlayerAnimator>("hero").Self());
    EXPECT_GT(Game.Player->Position().Z, 11.9f) << "he walks again";
}

TEST_F(CutsceneTest, ALevelThatEndsInTheMiddleKeepsNothing)
{
    const Camera* view = Game.Player->GetPlayerCamera();
    Stand("CinematicCamera as eye at 0 9 -20\nPlayerAnimator as hero at 3 0 0\nTimeScale as time\n"
          "animate\n 0 eye TurnOn\n  hero TakeControlOfPlayer\n  time OverrideTimeScale=0.2\n 9 end");
    Seconds(1);
    ASSERT_EQ(Heard(), 0.2f);
    DispatchEvent(GlobalEvents::LevelCleanupStarted);
    Level->Destroy();
    Seconds(1);
    EXPECT_TRUE(Game.Player && Game.Player->IsPlayerInputEnabled());
    EXPECT_EQ(Game.Player->GetPlayerCamera().operator->(), view);
    EXPECT_EQ(Heard(), 1);
}

TEST_F(CutsceneTest, OneCameraTakesOverFromAnother)
{
    Stand("CinematicCamera as one at 0 9 -20 FieldOfView=30\nCinematicCamera as two at 5 9 -20 DisablePlayerInput=no "
          "ReleaseTime=0.2");
    const float usual = Game.Player->GetPlayerCamera()->FieldOfView;
    auto &one = The<LevelEditorCinematicCamera>("one"), &two = The<LevelEditorCinematicCamera>("two");
    one.TurnOn(), two.TurnOn(), one.TurnOff();
    Game.Frames(2);
    EXPECT_TRUE(!one.HasTakenOverPlayerCamera() && two.HasTakenOverPlayerCamera());
    EXPECT_FALSE(Game.Player->IsPlayerInputEnabled());
    two.LookAtPlayer = true;
    Game.Frames(2);
    const Object& view = Game.Player->GetPlayerCamera()->Self();
    EXPECT_GT(Dot(view.Forward(), (Game.Player->Position() - view.Position()).Unit()), 0.97f);
    // A cut: one camera returns the view in the same frame in which the next one takes it.
    two.TurnOff(), one.TurnOn();
    Game.Frames(20);
    EXPECT_EQ(view.Parent(), one.InnerCameraHolder.Get());
    EXPECT_EQ(Game.Player->GetPlayerCamera()->FieldOfView, 30);
    two.FieldOfView = 30;
    one.TurnOff(), two.TurnOn();
    Game.Frames(20);
    EXPECT_EQ(Game.Player->GetPlayerCamera()->FieldOfView, 30) << "both shots have the same";
    two.TurnOff(), two.TurnOn(); // as in an animation that begins again
    Game.Frames(20);
    EXPECT_EQ(view.Parent(), two.InnerCameraHolder.Get());
    EXPECT_EQ(Game.Player->GetPlayerCamera()->FieldOfView, 30);
    two.TurnOff(), one.TurnOn();
    Game.Frames(2);
    one.ReleaseTime = 0.5f;
    one.TurnOff();
    Game.Frames(10);
    two.TurnOn(), two.TurnOff();
    Game.Frames(20);
    EXPECT_TRUE(Game.Player->IsPlayerInputEnabled());
    EXPECT_EQ(Game.Player->GetPlayerCamera()->FieldOfView, usual);
}

TEST_F(CutsceneTest, AFilmKeepsItsPlayerWhenTheViewTurnsBackAndTheSecondAfterATransferIsOver)
{
    Stand("CinematicCamera as eye at 0 9 -20\nPlayerAnimator as part at 0 0 9\nLookAtTarget as sign at 20 2 0");
    auto& eye = The<LevelEditorCinematicCamera>("eye");
    auto& part = The<PlayerAnimator>("part");
    const auto isHeld = [&] { return !Game.Player->IsPlayerInputEnabled() && Game.Player->IsImmuneToDamage(); };
    Game.Player->SetImmuneToDamageForASecond();
    The<PlayerLookAtTarget>("sign").TriggerFromAnimation();
    eye.TurnOn();
    Seconds(2);
    EXPECT_TRUE(isHeld());
    part.TakeControlOfPlayer();
    part.ReleasePlayer();
    EXPECT_TRUE(isHeld());
    part.TakeControlOfPlayer();
    eye.TurnOff();
    EXPECT_FALSE(Game.Player->IsPlayerInputEnabled() || Game.Player->IsImmuneToDamage());
    part.ReleasePlayer();
    EXPECT_TRUE(Game.Player->IsPlayerInputEnabled());
}

TEST_F(CutsceneTest, ARobotThatLiesOnTheFloorStandsUpForItsPart)
{
    Stand("PlayerAnimator as hero at 0 0 9 SecondsToTweenPos=0\nanimate\n 0.5 hero TakeControlOfPlayer\n 1 hero at 0 0 "
          "9 in 9");
    Game.Player->SendFalling({0, 0, 1}, 1, 9, 0.5f, nullptr);
    Seconds(0.4);
    ASSERT_TRUE(Game.Player->HasFallenDown());
    Seconds(0.4);
    EXPECT_FALSE(Game.Player->HasFallenDown());
    const CharacterModel& body = *Game.Player->GetCharacterModel();
    for (Animator* shown : {body.LegsAnimator.Get(), body.UpperAnimator.Get()})
        EXPECT_EQ(shown->State().find("Fall"), std::string::npos) << shown->State();
}

TEST_F(CutsceneTest, AnotherAllyTakesThePartOfOneWhoFell)
{
    Stand("PlayerAnimator as part at 0 0 9 TargetNearestAlly=yes SecondsToTweenPos=0");
    FirstPersonMover &first = Game.Spawn(EnemyType::Swordsman1, {0, 0, 14}),
                     &second = Game.Spawn(EnemyType::Swordsman1, {0, 0, 30});
    first.IsPlayerTeam = second.IsPlayerTeam = true;
    auto& part = The<PlayerAnimator>("part");
    part.TakeControlOfPlayer();
    EXPECT_EQ(first.Self().Parent(), &part.Self());
    first.Kill(nullptr, DamageSourceType::ScriptedKill, -1);
    part.TakeControlOfPlayer();
    EXPECT_EQ(second.Self().Parent(), &part.Self());
    EXPECT_FALSE(second.IsAIEnabled());
    part.ReleasePlayer();
    EXPECT_TRUE(second.IsAIEnabled() && second.Self().Parent() != &part.Self());
}

TEST_F(CutsceneTest, RidersTravelWithAPlatformThatAnAnimationSendsOff)
{
    Stand("AnimatedTrigger as go\nMovingPlatform as lift at 0 0 0 size 6 0.4 6 on go StopAtEnd=yes TravelY=128 "
          "TravelZ=0 TimeToTravel=1 StartInactive=yes\n"
          "CinematicCamera as eye at 0 9 -20\nanimate\n 0 eye TurnOn\n 0.5 go ActivateTheTrigger\n 2.5 eye TurnOff");
    Game.Player->Self().SetPosition({0, 0.5f, 0});
    Seconds(3);
    EXPECT_GT(The<MovingPlatform>("lift").Position().Y, 2);
    EXPECT_NEAR(Game.Player->Position().Y, The<MovingPlatform>("lift").Position().Y + 0.4f, 0.1f);
}

TEST_F(CutsceneTest, RobotsAreLedByAnimationsUntilTheyGetTheirOwnWill)
{
    Stand("Swordsman1 as guard at 0 15\nanimate as scene\n 0 guard at 10 0 15 in 1 ease Linear UnequipWeapons=yes "
          "SetIsMoving\n"
          " then guard UnequipWeapons=no UnsetIsMoving\n 3 end");
    FirstPersonMover& guard = *The<ICharacterReference>("guard").GetFirstPersonMover();
    guard.DisableAI();
    Seconds(0.5);
    EXPECT_NEAR(guard.Position().X, 5, 1);
    EXPECT_EQ(guard.GetEquippedWeaponType(), WeaponType::None);
    Seconds(1);
    EXPECT_EQ(guard.GetEquippedWeaponType(), WeaponType::Sword);
    guard.EnableAI();
    Seconds(1.5);
    EXPECT_LT(Distance(guard.Position(), Game.Player->Position()), 13) << "it goes for the player";
}

TEST_F(CutsceneTest, ThePlayerLooksWhereAZoneWantsHimTo)
{
    Stand(
        "LookAtTarget as sign at 20 2 0 TimeBeforePanBack=1\nLookAtTarget as back at 0 0 -20 InstantlySnapFacing=yes");
    const auto looksAt = [&](const Vector3& place)
    {
        const Object& view = Game.Player->GetPlayerCamera()->Self();
        return Dot(view.Forward(), (place - view.Position()).Unit()) > 0.95f;
    };
    The<PlayerLookAtTarget>("sign").TriggerFromAnimation();
    Seconds(0.9);
    EXPECT_TRUE(looksAt({20, 2, 0}) && !Game.Player->IsPlayerInputEnabled());
    Seconds(2);
    EXPECT_TRUE(!looksAt({20, 2, 0}) && Game.Player->IsPlayerInputEnabled());
    The<PlayerLookAtTarget>("back").TriggerFromAnimation();
    Game.Frames(3);
    EXPECT_LT(Game.Player->Forward().Z, -0.99f);
}

TEST_F(CutsceneTest, TheEndOfAGlanceDoesNotEndTheNextOne)
{
    CutSceneManager& scenes = *CutSceneManager::Instance();
    Object &left = Game.World.Create("Left"), &right = Game.World.Create("Right");
    left.SetPosition({-20, 0, 0}), right.SetPosition({20, 0, 0});
    scenes.PanToObjectAndBack(left, 1, true);
    Seconds(0.5);
    scenes.PanToObjectAndBack(right, 2, true);
    Seconds(1.9); // the first one would have ended long ago
    EXPECT_GT(Game.Player->GetPlayerCamera()->Forward().X, 0.5f);
    EXPECT_FALSE(Game.Player->IsPlayerInputEnabled());
    Seconds(1);
    EXPECT_TRUE(Game.Player->IsPlayerInputEnabled());
}

TEST_F(CutsceneTest, BrokenBlocksAreCounted)
{
    Stand("BlocksBroken as room at 20 0 size 12 6 12\nPlayMusic on room MusicTrack=C5_CreditsMusic");
    std::vector<LevelEditorDestructibleBlock*> blocks;
    for (const float x : {40.0f, 18.0f, 22.0f})
    {
        Object &block = Game.World.Create("Block"), &piece = Game.World.Create("Piece", &block);
        block.SetPosition({x, 1, 0});
        piece.Add<BoxCollider>();
        blocks.push_back(&block.Add<LevelEditorDestructibleBlock>());
    }
    Game.Frames(3);
    const auto plays = []
    { return AudioManager::Instance()->MusicAudioSource->Clip == AudioLibrary::Instance()->C5_CreditsMusic.Clip; };
    for (LevelEditorDestructibleBlock* block : blocks)
    {
        EXPECT_FALSE(plays());
        block->Burst();
        Game.Frames(3);
    }
    EXPECT_TRUE(plays());
}

TEST_F(CutsceneTest, AConditionIsOnesOwnToMeet)
{
    Stand("NobodyInside as room at 20 0 size 4 4 4\nUseButton as lever at 0 1 4 ActivationDistance=3 "
          "WaitBetweenActivations=1");
    int left = 0, used = 0;
    const auto count = [](LevelEditorBaseTrigger& zone, int& times)
    {
        struct Counter : ITriggerActivationReceiver, Component
        {
            int* Times = nullptr;
            void ActivateFromTrigger(const std::string&) override { ++*Times; }
        };
        App::Current().Types.Add<Counter>();
        auto& counter = zone.Self().Add<Counter>();
        counter.Times = &times;
        zone.AddTriggerReceiverToActivate(counter);
    };
    count(The<NobodyInsideTrigger>("room"), left), count(The<LevelEditorBaseTrigger>("lever"), used);
    FirstPersonMover& enemy = Game.Spawn(EnemyType::Swordsman1, {21, 0, 0});
    enemy.DisableAI();
    Game.Player->Self().SetPosition({20, 0, 1});
    Game.Frames(5);
    const auto use = [&]
    {
        Game.Player->SetUseKeyDown(true);
        Game.Frames(3);
    };
    use();
    EXPECT_EQ(std::pair(left, used), std::pair(0, 0));
    Game.Player->Self().SetPosition({0, 0, 2});
    Game.Frames(5);
    EXPECT_EQ(left, 0);
    enemy.Kill(nullptr, DamageSourceType::ScriptedKill, -1);
    Game.Frames(5);
    EXPECT_EQ(left, 1);
    use(), use();
    EXPECT_EQ(used, 1);
    Seconds(1);
    use();
    EXPECT_EQ(used, 2);
    CharacterTracker::Instance()->SetPlayer(nullptr); // a server has no player of its own
    Seconds(1);
    use();
    EXPECT_EQ(used, 3);
}

} // namespace tarnwick
