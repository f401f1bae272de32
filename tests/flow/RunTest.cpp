#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizedTextField.h"
#include "core/util/FadedThings.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "engine/world/FramePace.h"
#include "flow/CloneManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/lift/ArenaLift.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "tests/support/game/ZoneCounter.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/ChapterLoadingScreen.h"
#include "ui/hud/DifficultyShiftUI.h"
#include "ui/hud/LoadingScreen.h"
#include "ui/menus/MessageMenu.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/results/EndlessResultScreen.h"
#include "ui/title/GameModeSelectScreen.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/upgrades/UpgradeAvailableText.h"
#include "upgrades/UpgradeCollection.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

struct RunTest : testing::Test
{
    Gameplay Game;

    static GameFlowManager& flow() { return *GameFlowManager::Instance(); }
    static GameDataManager& run() { return *GameDataManager::Instance(); }
    static GameUIRoot& panels() { return *GameUIRoot::Instance(); }
    static ArenaLift& lift() { return *ArenaLiftManager::Instance()->Lift; }
    /// Continues a run that has won one level, in the upgrade room, with this many enemies per level.
    void goOnWithClones(int clones, int enemies = 1)
    {
        const std::string level = "|Bronze|Posts|Swordsman1|" + std::to_string(enemies);
        UseLevelList({"A" + level, "B" + level});
        flow().SetGameMode(GameMode::Endless);
        run().MarkCurrentLevelAsWon();
        run().SetNumClones(clones);
        Game.StartEndless();
        Game.WaitForControl();
    }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
};

TEST_F(RunTest, FromTheTitleScreenToDefeatAndAgain)
{
    std::vector<Event<>> heard;
    using namespace GlobalEvents;
    for (Event<> event : {LevelSpawned, GameRestarted, ArenaLiftStartedUp, ArenaLiftArrivedAtArena, LevelDefeated,
                          ArenaLiftStartedDown, PlayerKilledWithNoClones})
        GlobalEventManager::Instance()->AddEventListener(event,
                                                         Callback<>([&heard, event] { heard.push_back(event); }));
    EXPECT_TRUE(LevelManager::Instance()->HasAnyLevelLoaded());
    EXPECT_TRUE(flow().IsFirstTimeSeeingTitleScreen());

    Game.StartEndless();
    const Vector3 built = Game.Player().Position();
    Game.RunFor(5.9);
    EXPECT_FALSE(flow().IsOnTitleScreen() || Game.Player().IsPlayerInputEnabled());
    EXPECT_LT(Distance(Game.Player().Position(), built), 0.2f);
    Game.WaitForControl();
    EXPECT_GT(Game.Player().Position().Z, built.Z + 5) << "the finished robot is thrown towards the lift";

    // The robot walks by itself, with a single key.
    Game.Hold(Key::W);
    Game.WaitFor("the lift", [] { return lift().IsMoving(); });
    Game.WaitFor("the fight", [] { return flow().IsInCombat(); });
    Game.Release(Key::W);
    EXPECT_FALSE(Game.Player().GetCharacterModel()->ConstructionProps);
    EXPECT_NEAR(Game.Player().Position().Y, 0, 0.3f);
    EXPECT_TRUE(panels().DifficultyShiftUI->IsOpen());
    EXPECT_EQ(panels().DifficultyShiftUI->DifficultyLabel->Text, "Bronze");

    const std::string first = LevelManager::Instance()->GetLastSpawnedLevelID();
    Game.Win();
    EXPECT_LT(Game.Time.Scale, 1);
    EXPECT_EQ(run().GetAvailableSkillPoints(), 1);
    Game.RideDown();
    EXPECT_NEAR(Game.Player().Position().Y, -30, 0.3f);
    EXPECT_NE(LevelManager::Instance()->GetLastSpawnedLevelID(), first);
    Game.RunFor(1.5);
    EXPECT_FALSE(lift().IsMoving()) << "the lift waits until the player has stepped out";
    Game.RideUp();
    EXPECT_FALSE(panels().DifficultyShiftUI->IsOpen());

    Game.KillPlayer();
    EXPECT_TRUE(flow().HasLostRound());
    EXPECT_EQ(run().GetHighScores()->at(0)->LevelReached, 2);
    EXPECT_EQ(run().GetNumberOfLevelsWon() + run().GetAvailableSkillPoints(), 0);
    Game.WaitFor("the result", [] { return panels().EndlessResultScreen->IsOpen(); });
    panels().EndlessResultScreen->OnNextHumanClicked();
    Game.WaitFor("the next robot",
                 []
                 {
                     EXPECT_TRUE(Camera::Main()) << "the screen is black";
                     return CharacterTracker::Instance()->IsAnyPlayerAlive();
                 });
    Game.Frames(2);
    EXPECT_LT(Distance(Game.Player().Position(), built), 0.2f);
    EXPECT_EQ(lift().GetTargetPosition(), ArenaLiftPosition::StartArea);
    EXPECT_EQ(heard,
              (std::vector{LevelSpawned, GameRestarted, ArenaLiftStartedUp, ArenaLiftArrivedAtArena, LevelDefeated,
                           ArenaLiftStartedDown, LevelSpawned, ArenaLiftStartedUp, ArenaLiftArrivedAtArena,
                           PlayerKilledWithNoClones, LevelSpawned, GameRestarted, GameRestarted}));
}

TEST_F(RunTest, ADefeatThatCostsTheWholeChapterSaysSo)
{
    flow().StartStoryModeGame(true);
    Game.WaitFor("the first body", [] { return CharacterTracker::Instance()->GetPlayerRobot(); });
    run().MarkCurrentLevelAsWon();
    ASSERT_EQ(LevelManager::Instance()->GetNumberOfLevelsWon(), 1);
    Game.KillPlayer();
    WinLoseDialog& panel = *panels().WinLoseDialog;
    Game.WaitFor("the end", [&] { return panel.IsOpen(); });
    EXPECT_EQ(panel.Description->Find<Label>()->Text, "That was your last body. The chapter begins again.");
    panel.OnRestartButtonClicked();
    Game.WaitFor("another body", [] { return CharacterTracker::Instance()->GetPlayerRobot(); });
    EXPECT_EQ(LevelManager::Instance()->GetNumberOfLevelsWon(), 0);
}

TEST_F(RunTest, UnspentPointsAreShownBetweenFights)
{
    const auto shown = [&]
    {
        const Label& label = *Game.World.First<UpgradeAvailableText>()->Label;
        return label.IsActiveAndEnabled() ? label.Text : std::string();
    };
    Game.StartEndless();
    Game.PlayLevel();
    Game.Frames(10);
    EXPECT_EQ(shown(), "Upgrades: 1");
    CloneManager::Instance()->CreateClone(false);
    Game.RideUp();
    EXPECT_EQ(shown(), "");
    Game.KillPlayer();
    Game.WaitFor("the clone", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); });
    EXPECT_EQ(shown(), "Upgrades: 1");
    Game.WaitForControl();
    Game.EnterLift();
    run().SetAvailableSkillPoints(2);
    EXPECT_EQ(shown(), "") << "it is too late for them";

    Game.LeaveForTitleScreen();
    ChallengeManager& challenges = *ChallengeManager::Instance();
    challenges.StartChallenge(*challenges.GetChallengeDefinition("Bodysnatcher"), false);
    Game.WaitForControl();
    run().SetAvailableSkillPoints(1);
    EXPECT_EQ(shown(), "") << "nobody sells upgrades there";
}

TEST_F(RunTest, EachPartHasItsMusic)
{
    AudioManager& audio = *AudioManager::Instance();
    const AudioLibrary& library = *AudioLibrary::Instance();
    const auto plays = [&](const std::vector<AudioClipDefinition>& tracks)
    {
        return audio.IsMusicPlaying() && std::ranges::any_of(tracks, [&](const AudioClipDefinition& track)
                                                             { return track.Clip == audio.MusicAudioSource->Clip; });
    };
    Game.StartEndless();
    for (const bool hasLostBefore : {false, true})
    {
        EXPECT_TRUE(plays({flow().TitleScreenMusic})) << hasLostBefore;
        Game.WaitForControl();
        Game.RideUp();
        Game.Frames(2);
        EXPECT_TRUE(plays(library.CombatMusic));
        Game.Win();
        Game.WaitFor("the victory's music", [&] { return plays(library.VictoryMusic); });
        Game.WaitFor("the next level", // the robot has not left the lift
                     [] { return !flow().HasWonRound() && CharacterTracker::Instance()->HasLivingEnemies(); });
        EXPECT_TRUE(plays(library.UpgradeRoomMusic));
        Game.RideUp();
        Game.KillPlayer();
        Game.RunFor(5);
        EXPECT_FALSE(audio.IsMusicPlaying());
        flow().ResetGameAndSpawnHuman(true);
        Game.WaitFor("the next robot", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); });
    }
}

TEST_F(RunTest, TheLiftsShaftStaysLitWhenThePlayerTurnsOnARide)
{
    goOnWithClones(0);
    Game.EnterLift();
    Game.Player().Self().SetPosition(Game.Player().Position() - Vector3(0, 0, 3)); // near the entrance
    Game.RunFor(1);
    const auto& shaft = *Game.World.FindNamed("Stadium/Underground/Shaft")->Find<MeshRenderer>();
    for (int i = 0; i < 60; ++i)
    {
        Game.Get<Input>().MoveMouseBy({70, 0});
        Game.Frames();
        ASSERT_FALSE(FadedThings::IsFaded(*shaft.Material)) << "frame " << i;
    }
    EXPECT_TRUE(lift().IsMoving());
}

TEST_F(RunTest, TheLiftsDeckStaysSolidForARobotThatJumpsDownAfterIt)
{
    goOnWithClones(0);
    Game.RideUp();
    Game.Win();
    Game.WaitFor("the lift to be far below", [] { return lift().Position().Y < -18; });
    const auto& deck = *Game.World.FindNamed("Lift shaft/Lift/Deck")->Find<MeshRenderer>();
    Game.Player().Self().SetPosition(lift().UpPosition->Position());
    Game.WaitFor("the robot to land",
                 [&]
                 {
                     EXPECT_FALSE(FadedThings::IsFaded(*deck.Material)) << Game.Player().Position().Y;
                     return !lift().IsMoving();
                 });
    EXPECT_NEAR(Game.Player().Position().Y, lift().Position().Y, 0.3f);
}

TEST_F(RunTest, WhoFallsWithTheLastEnemyWinsOnlyWithAClone)
{
    goOnWithClones(1);
    for (const bool wins : {true, false})
    {
        Game.RideUp();
        CharacterTracker::Instance()->GetEnemyCharacters().at(0)->Kill(nullptr, DamageSourceType::Sword, 1);
        Game.KillPlayer();
        Game.RunFor(1);
        EXPECT_EQ(flow().HasWonRound(), wins);
        EXPECT_EQ(flow().HasLostRound(), !wins);
        if (wins)
            Game.WaitFor("the next level",
                         [] { return !flow().HasWonRound() && CharacterTracker::Instance()->HasLivingEnemies(); });
    }
}

TEST_F(RunTest, WhoHasWonCanNoLongerLose)
{
    goOnWithClones(0);
    Game.RideUp();
    Game.Win();
    const auto hit = [this] // an arrow may still be in flight
    {
        MechBodyPart& torso = *Game.Player().GetBodyPart(MechBodyPartType::Torso);
        const Vector3 chest = torso.GetVolumeWorldCenterPosition(), x(2, 0, 0), z(0, 0, 2);
        torso.TryCutVolume({chest - x - z, chest + x - z, chest - x + z, chest + x + z},
                           {1, nullptr, DamageSourceType::Arrow}, true, nullptr, true);
        Game.RunFor(0.5);
    };
    hit();
    EXPECT_FALSE(flow().HasLostRound());
    Game.RideDown();
    hit();
    EXPECT_TRUE(flow().HasLostRound()) << "the next level can be lost";
}

TEST_F(RunTest, ADeathInTheLiftStrandsNoClone)
{
    goOnWithClones(2);
    for (const bool onTheWayUp : {true, false})
    {
        if (!onTheWayUp)
            Game.Win();
        Game.EnterLift();
        Game.WaitFor("the last second of the ride",
                     [] {
                         return std::fmod(lift().GetTimeSinceMovingStarted(), lift().GetTimeToTravel()) >
                                lift().GetTimeToTravel() - 1;
                     });
        Game.KillPlayer();
        Game.RideUp();
        EXPECT_NEAR(Game.Player().Position().Y, 0, 0.3f);
        EXPECT_TRUE(CharacterTracker::Instance()->HasLivingEnemies());
    }
    EXPECT_EQ(run().GetNumberOfLevelsWon(), 2);
}

TEST_F(RunTest, ARunThatBeginsAnewBeforeTheCloneWakesIsNotLost)
{
    goOnWithClones(1);
    Game.RideUp();
    Game.KillPlayer();
    Game.RunFor(0.5);
    flow().ResetGameAndSpawnHuman(false);
    Game.WaitForControl();
    EXPECT_FALSE(flow().HasPlayerDied());
    EXPECT_FALSE(panels().EndlessResultScreen->IsOpen());
}

TEST_F(RunTest, NoFightBeginsWhileACloneIsAwaited)
{
    goOnWithClones(1);
    Game.RideUp();
    Game.KillPlayer();
    flow().StartCombat(); // as when an ally has been built
    Game.RideUp();
    EXPECT_TRUE(flow().IsInCombat());
}

TEST_F(RunTest, NoEnemyFallsDownTheShaftWhenTheLiftGoesForAClone)
{
    goOnWithClones(1, 2);
    Game.RideUp();
    Game.KillPlayer();
    Game.Frames(2);
    const std::vector<Character*> enemies = CharacterTracker::Instance()->GetEnemyCharacters();
    const std::vector<Vector3> onDeck{{-5.1f, 0.1f, 5.1f}, {0, 0.1f, -5.1f}};
    ASSERT_EQ(enemies.size(), onDeck.size());
    for (size_t i = 0; i < enemies.size(); ++i)
        enemies[i]->Self().SetPosition(lift().Position() + onDeck[i]);
    Game.WaitForControl();
    Game.RunFor(1.5);
    for (const Character* enemy : enemies)
        EXPECT_NEAR(enemy->Position().Y, 0, 0.3f);
}

TEST_F(RunTest, ADeathWhileTheFirstLevelIsBuiltDoesNotWinIt)
{
    Game.EachFrame = [hasKilled = false]() mutable
    {
        const std::vector<Character*> enemies = CharacterTracker::Instance()->GetEnemyCharacters();
        if (!enemies.empty() && !std::exchange(hasKilled, true))
            enemies.front()->Kill(nullptr, DamageSourceType::Lava, 1);
    };
    goOnWithClones(1, 2);
    EXPECT_EQ(CharacterTracker::Instance()->GetNumEnemyCharactersAlive(), 1);
    EXPECT_FALSE(flow().HasWonRound());
    EXPECT_EQ(run().GetNumberOfLevelsWon(), 1);
}

TEST_F(RunTest, WhoeverRidesUpToDeadEnemiesWinsOnArrival)
{
    goOnWithClones(0);
    Game.EnterLift();
    Game.RunFor(1);
    CharacterTracker::Instance()->GetEnemyCharacters().at(0)->Kill(nullptr, DamageSourceType::Lava, 1);
    Game.WaitFor("the arena",
                 []
                 {
                     EXPECT_FALSE(lift().IsMoving() && flow().HasWonRound());
                     return flow().HasRoundStarted();
                 });
    EXPECT_TRUE(flow().HasWonRound());
    Game.RideDown();
}

TEST_F(RunTest, WhoeverSkipsALevelBeforeTheFightReachesTheNext)
{
    const std::string level = "|Bronze|Posts|Swordsman1|1";
    UseLevelList({"A" + level, "B" + level, "C" + level});
    Game.StartEndless();
    Game.WaitForControl();
    for (const bool isInLift : {false, true})
    {
        if (isInLift)
        {
            Game.EnterLift();
            Game.RunFor(1);
        }
        CharacterTracker::Instance()->GetEnemyCharacters().at(0)->Kill(nullptr, DamageSourceType::Lava, 1);
        Game.RunFor(0.5);
        WorkshopLevelManager::Instance()->SkipCurrentWorkshopLevel();
        Game.RunFor(1);
        EXPECT_NEAR(Game.Player().Position().Y, lift().Position().Y, 1);
        EXPECT_FALSE(flow().HasWonRound());
    }
    Game.PlayLevel();
}

TEST_F(RunTest, EnemiesThatHaveFallenBelowTheArenaCannotKeepTheLevelFromBeingWon)
{
    const std::vector<Vector3> places{{5, -5, -57}, {0, -7, -80}}; // in the shaft, and above the roof of a room
    goOnWithClones(0, 2);
    Game.RideUp();
    const std::vector<Character*> enemies = CharacterTracker::Instance()->GetEnemyCharacters();
    ASSERT_EQ(enemies.size(), places.size());
    for (size_t i = 0; i < enemies.size(); ++i)
        enemies[i]->Self().SetPosition(places[i]);
    Game.WaitFor(
        "the victory", [] { return flow().HasWonRound(); }, 5);
}

TEST_F(RunTest, NobodyIsLeftBehindOrFallsForEver)
{
    goOnWithClones(0);
    Game.EnterLift();
    Game.Player().Self().SetPosition({0, -30, -75});
    Game.WaitFor("the fight", [] { return flow().IsInCombat(); });
    EXPECT_TRUE(lift().AreAllPlayersInTheLift());
    for (const float depth : {-7.f, -75.f})
    {
        Game.Player().Self().SetPosition({100, depth, 100});
        Game.RunFor(0.5);
        EXPECT_LT(Distance(Game.Player().Position(), lift().Position()), 0.5f) << depth;
    }

    // The lift leaves without the player. The next level waits until they have jumped after it.
    Game.Win();
    Game.EnterLift();
    Game.Player().Self().SetPosition({0, 0, -40});
    Game.WaitFor("its arrival", [] { return !lift().IsMoving(); });
    Game.RunFor(1);
    EXPECT_TRUE(flow().HasWonRound());
    Game.Player().Self().SetPosition({0, 0, -52});
    Game.WaitFor(
        "the next level", [] { return !flow().HasWonRound() && CharacterTracker::Instance()->HasLivingEnemies(); }, 5);
    Game.RunFor(2);
    EXPECT_EQ(lift().GetTargetPosition(), ArenaLiftPosition::UpgradeRoom) << "they have not bought any upgrades yet";
}

TEST_F(RunTest, TheLiftTakesAnyoneWhoStandsOnItsPlatform)
{
    goOnWithClones(0);
    Game.RideUp();
    Game.Win();
    Game.RunFor(1);
    Game.Player().Self().SetPosition(lift().Position() + Vector3(-5.9f, 0.1f, 5.9f));
    Game.WaitFor(
        "the lift to leave", [] { return lift().GetTargetPosition() == ArenaLiftPosition::UpgradeRoom; }, 2);
    Game.WaitFor("its arrival", [] { return !lift().IsMoving(); });
    EXPECT_NEAR(Game.Player().Position().Y, lift().Position().Y, 0.5f);
}

TEST_F(RunTest, WhoeverRunsOutOfTheLiftTooEarlyEntersTheZonesThereWhenTheFightBegins)
{
    goOnWithClones(0);
    Game.Player().Find<UpgradeCollection>()->AddUpgradeIfMissing(UpgradeType::Dash, 2);
    Game.Player().RefreshUpgrades();
    ZoneCounter passed(Game.World, {0, 0, -43}); // reaches up to the lift
    passed.Zone->WorkOutsideOfCombat = false;
    Game.EnterLift();
    Game.Player().InstantlyOrientTowards({});
    Game.Hold(Key::W);
    Game.WaitFor("the last second", [] { return !lift().WallColliders->IsActive(); });
    Game.Hold(Key::LeftShift);
    Game.WaitFor("the fight",
                 [&]
                 {
                     const bool hasBegun = flow().IsInCombat();
                     EXPECT_EQ(passed.Calls(), hasBegun);
                     return hasBegun;
                 });
    EXPECT_GT(Game.Player().Position().Z, -38) << "the zone is behind the player";
    Game.RunFor(0.5);
    EXPECT_EQ(passed.Calls(), 1);
}

TEST_F(RunTest, TheLiftTakesAlongWhoeverJumpsOrDashesAcrossIt)
{
    goOnWithClones(0);
    Game.Player().Find<UpgradeCollection>()->AddUpgradeIfMissing(UpgradeType::Dash, 2); // also leaps
    Game.Player().RefreshUpgrades();
    for (const Key key : {Key::Space, Key::LeftShift})
    {
        Game.RideUp();
        Game.Win();
        Game.EnterLift();
        Game.Player().InstantlyOrientTowards({});
        Game.Hold(Key::W), Game.Hold(key);
        Game.WaitFor("its arrival", [] { return !lift().IsMoving(); });
        Game.Release(Key::W), Game.Release(key);
        EXPECT_LT(Game.Player().Position().Y, -20) << static_cast<int>(key);
        Game.WaitFor("the next level", [] { return !flow().HasWonRound(); });
    }
}

TEST_F(RunTest, LeaningOnTheWallOfTheLiftIsNotLeavingIt)
{
    goOnWithClones(0);
    Game.RideUp();
    Game.Win();
    Game.RideDown();
    Game.WaitFor("its arrival", [] { return !lift().IsMoving(); });
    const ArenaLiftManager& manager = *ArenaLiftManager::Instance();
    for (const auto& [place, hasLeft] : {std::pair(Vector3(5.1f, 0.1f, 0), false), {Vector3(0, 0.1f, -9), true}})
    {
        Game.Player().Self().SetPosition(lift().Position() + place);
        Game.RunFor(0.5);
        EXPECT_EQ(manager.HasPlayerExitedLiftAfterItMoved(), hasLeft) << place.X;
    }
}

TEST_F(RunTest, NoEnemyWaitsBesideTheLiftForThePlayersNextBody)
{
    goOnWithClones(1, 4);
    Game.RideUp();
    Game.KillPlayer();
    const std::vector<Character*> enemies = CharacterTracker::Instance()->GetEnemyCharacters();
    const Vector3 places[] = {{8, 0.1f, 0}, {-8, 0.1f, 3}, {0, 0.1f, 8}, {2, 0.1f, -8.5f}};
    for (size_t i = 0; i < enemies.size(); ++i)
        enemies[i]->Self().SetPosition(lift().UpPosition->Position() + places[i % 4]);
    Game.RideUp();
    for (const Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
    {
        EXPECT_GT(Distance(enemy->Position(), Game.Player().Position()), 13);
        EXPECT_GT(enemy->Position().Y, -1) << "it fell into the shaft";
    }
}

TEST_F(RunTest, WithItsBackAtTheWallOfTheLiftThePlayerSeesTheUpgradeRoomNotTheOutsideOfTheShaft)
{
    goOnWithClones(0);
    Game.RideUp();
    Game.Win();
    Game.RideDown();
    Game.Player().Self().SetPosition(lift().PlayerSpawnPoint->Position() + Vector3(0, 0, 5));
    Game.Player().InstantlyOrientTowards(lift().Position() - Vector3(0, 0, 30));
    Game.WaitFor("its arrival", [] { return !lift().IsMoving(); });
    Game.RunFor(1);
    EXPECT_TRUE(lift().IsPositionInsideElevatorXZ(Camera::Main()->Position(), 0));
}

TEST_F(RunTest, SteppingOutOfTheLiftCountsWhileTheNextLevelIsBuilt)
{
    goOnWithClones(0);
    Game.PlayLevel();
    LevelManager::Instance()->CleanUpLevelThisFrame();
    for (const float ahead : {-12.0f, 0.0f})
    {
        Game.Player().Self().SetPosition(lift().Position() + Vector3(0, 0.1f, ahead));
        Game.RunFor(0.5);
    }
    EXPECT_FALSE(lift().IsMoving()) << "there is no level yet";
    LevelManager::Instance()->SpawnCurrentLevelNow();
    Game.WaitFor(
        "the lift to leave", [] { return lift().IsMoving(); }, 1);
}

TEST_F(RunTest, AGameThatCannotStartLeadsBackWithAMessage)
{
    for (const bool lacksLevel : {true, false})
    {
        const Ref<GameFlowManager> before = flow();
        if (lacksLevel)
            UseLevelList({"Lost|Bronze|Lost"});
        else
        {
            UseLevelList({"A|Bronze|Posts|Swordsman1|1"});
            TheSession().StartSinglePlayer(); // a second session cannot start
            Game.Frames(2);
        }
        flow().StartEndlessModeGame();
        Game.WaitFor(
            "the title screen", [&] { return !before && flow().IsOnTitleScreen(); }, 2);
        MessageMenu& message = *panels().MessageMenu;
        ASSERT_TRUE(message.Self().IsActive());
        EXPECT_NE(message.DescriptionField().Text.find(lacksLevel ? "level" : "start"), std::string::npos);
        message.OnEscapePressed();
    }
    Game.StartEndless();
}

TEST_F(RunTest, AStartInTheMiddleOfASwapOfTheBackdropLeavesOneLevel)
{
    flow().SwapOutTitleScreenLevel();
    Game.Frames(2);
    ASSERT_TRUE(LevelManager::Instance()->IsSpawningCurrentLevel());
    Game.StartEndless();
    Game.RunFor(1);
    EXPECT_FALSE(LevelManager::Instance()->IsSpawningCurrentLevel());
    const Object& level = *LevelManager::Instance()->GetCurrentLevelTransform();
    EXPECT_EQ(std::ranges::count(level.Parent()->Children(), level.Name, &Object::Name), 1);
}

TEST_F(RunTest, APressOnPlayWhileTheBackdropAppearsCountsOnceItIsThere)
{
    TitleScreenUI& title = *panels().TitleScreenUI;
    flow().SwapOutTitleScreenLevel();
    Game.Frames(2);
    title.OnPlaySingleplayerButtonClicked();
    title.OnMultiplayerButtonClicked(); // the first press counts
    EXPECT_TRUE(LevelManager::Instance()->IsSpawningCurrentLevel());
    EXPECT_FALSE(title.SingleplayerModeSelectScreen->Self().IsActive());
    Game.WaitFor("the cards", [&] { return title.SingleplayerModeSelectScreen->Self().IsActive(); });
    EXPECT_FALSE(LevelManager::Instance()->IsSpawningCurrentLevel());
    Game.Frames(5);
    EXPECT_FALSE(title.MultiplayerModeSelectScreen->Self().IsActive());
}

TEST_F(RunTest, ARobotWithoutPropsIsThePlayersAtOnce)
{
    CutSceneManager::Instance()->ArenaConstructionPropsTemplate = nullptr;
    Game.StartEndless();
    Game.Frames(3);
    EXPECT_TRUE(Game.Player().IsPlayerInputEnabled());
    CutSceneManager::Instance()->StartConstructionSequence(Game.Player(), true);
    EXPECT_TRUE(Game.Player().IsPlayerInputEnabled());
}

TEST_F(RunTest, LaterChaptersLoadBehindTheirScreens)
{
    UseLevelList({"Ship||endless/Crucible||||LevelEditor"});
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P7_CompletedTowerAssault);
    flow().StartStoryModeGame(true);
    ChapterLoadingScreen& screen = *panels().ChapterLoadingScreen;
    EXPECT_TRUE(screen.IsOpen() && panels().LoadingScreen->IsOpen() && flow().IsAsyncLoadingInProgress());
    flow().Self().Add<DelayLoadingScreenHiding>().DelaySeconds = 1;
    Game.WaitFor("the level", [] { return !flow().IsAsyncLoadingInProgress(); });
    EXPECT_EQ(screen.LoadingBar->Progress(), 1);
    EXPECT_FALSE(panels().LoadingScreen->IsOpen());

    screen.StartLoadingObjects(0), screen.StartStartingObjects(0);
    Game.RunFor(0.9);
    EXPECT_EQ(screen.LoadingBar->Progress(), 1);
    EXPECT_TRUE(screen.IsOpen());
    Game.RunFor(0.2);
    EXPECT_FALSE(screen.IsOpen());
}

TEST_F(RunTest, BehindItsScreenAChapterLoadsAsFastInLongFrames)
{
    UseLevelList({"Ship||endless/Crucible||||LevelEditor"});
    const auto secondsAt = [&](float rate)
    {
        Game.Time.FixedFrame = 1 / rate;
        MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P7_CompletedTowerAssault);
        const double start = Game.Time.UnscaledNow;
        flow().StartStoryModeGame(true);
        Game.WaitFor("the level", [] { return !flow().IsAsyncLoadingInProgress(); });
        const double seconds = Game.Time.UnscaledNow - start;
        EXPECT_EQ(FramePace::LoadingRoom(), static_cast<int>(std::lround(60 / rate)));
        Game.WaitFor("the end of the loading screen", [] { return !panels().ChapterLoadingScreen->IsOpen(); });
        Game.Frames(2);
        EXPECT_EQ(FramePace::LoadingRoom(), 1) << "whoever plays gets no longer frames";
        Game.Time.FixedFrame = 1 / 60.0f;
        Game.LeaveForTitleScreen();
        return seconds;
    };
    const double slow = secondsAt(20), fast = secondsAt(60);
    EXPECT_GT(fast, 0.5);
    EXPECT_LT(slow, fast * 1.5);
}

/// The program can be killed in every state that the save folder passes through.
TEST_F(RunTest, KilledAtAnyMomentItLosesNoMoreThanTheLevelInProgress)
{
    struct Moment
    {
        std::string Folder;
        int Won, Points;
    };
    std::vector<Moment> moments;
    std::string lastSave;
    const std::string file = Game.Settings.Saves + "/EndlessModeData.json";
    goOnWithClones(1);
    Game.EachFrame = [&]
    {
        if (std::string save = Files::ReadText(file); std::exchange(lastSave, save) != save)
        {
            moments.push_back({Game.Settings.Saves + "/at" + std::to_string(moments.size()),
                               run().GetNumberOfLevelsWon(), run().GetAvailableSkillPoints()});
            Files::CreateFolder(moments.back().Folder);
            Files::WriteText(moments.back().Folder + "/EndlessModeData.json", save);
        }
    };
    Game.PlayLevel();
    for (int deaths = 0; deaths < 2; ++deaths)
    {
        Game.RideUp();
        Game.KillPlayer();
        Game.WaitFor("what comes of it",
                     [&] { return Game.Player().IsAlive() || panels().EndlessResultScreen->IsOpen(); });
    }
    Game.Frames(2), Game.EachFrame();
    ASSERT_GE(moments.size(), 4u);
    EXPECT_EQ(moments.back().Won, 0) << "a lost run stays lost";

    for (const Moment& moment : moments)
    {
        SCOPED_TRACE(moment.Folder);
        Gameplay again(moment.Folder);
        again.StartEndless();
        again.RunFor(1);
        EXPECT_EQ(run().GetNumberOfLevelsWon(), moment.Won);
        EXPECT_EQ(run().GetAvailableSkillPoints(), moment.Points);
        EXPECT_TRUE(again.Player().IsAlive() && again.Player().GetHeadTransform() && !again.Player().HasLimbDamage());
        EXPECT_TRUE(CharacterTracker::Instance()->HasLivingEnemies());
        EXPECT_EQ(again.Errors, std::vector<std::string>());
    }
}

} // namespace tarnwick
