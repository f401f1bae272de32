#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CentauriStationCinematicManager.h"
#include "story/CentauriStationScene.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
class StationGame : public Gameplay
{
public:
    explicit StationGame(MetagameProgress progress)
    {
        UseLevelList({"Beside||Posts|Swordsman1|1|P3_ReachedAlphaCentauri|ShowBigArenaTVOnStart"});
        MetagameProgressManager::Instance()->SetProgress(progress);
        GameFlowManager::Instance()->StartStoryModeGame(true);
        WaitFor("the robot", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); });
    }
    CentauriStationCinematicManager& Station() const { return *CentauriStationCinematicManager::Instance(); }
    static MetagameProgress Progress() { return MetagameProgressManager::Instance()->GetProgress(); }
    static bool IsEnemyAwake()
    {
        return CharacterTracker::Instance()->GetEnemyCharacters().at(0)->Find<AIController>()->IsEnabled();
    }
};
} // namespace

TEST(CentauriStation, IsSeenWhileTheEmperorSpeaksAndHarvestsOnceTheFightIsOver)
{
    StationGame game(MetagameProgress::P2_FirstHumanEscaped);
    EXPECT_FALSE(game.Station().GetScene());
    game.RideUp();
    game.RunFor(0.5);
    EXPECT_EQ(game.Progress(), MetagameProgress::P3_ReachedAlphaCentauri);
    EXPECT_TRUE(game.Station().GetScene());
    EXPECT_TRUE(game.Station().ThroneTV->IsActive());
    EXPECT_TRUE(SpeechAudioManager::Instance()->IsSpeaking(SpeakerNames::Emperor));
    EXPECT_FALSE(game.IsEnemyAwake());
    game.WaitFor(
        "somebody to fight with", [&] { return game.IsEnemyAwake(); }, 60);
    EXPECT_TRUE(game.Player().IsPlayerInputEnabled());

    game.KillPlayer();
    game.RunFor(1);
    EXPECT_EQ(game.Progress(), MetagameProgress::P4_HarvestStarted);
    EXPECT_TRUE(game.Station().IsHarvestingActive());

    game.Station().ExplodeStation();
    game.RunFor(6);
    EXPECT_EQ(game.Progress(), MetagameProgress::P5_DestroyedAlphaCentauri);
    game.Station().RefreshAlphaCentauriVisibility();
    game.RunFor(0.1);
    EXPECT_FALSE(game.Station().GetScene());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(CentauriStation, NeedsNobodyToHearTheEmperorOut)
{
    StationGame game(MetagameProgress::P2_FirstHumanEscaped);
    GameDataManager::Instance()->SetNumClones(1);
    game.RideUp();
    game.RunFor(3);
    game.KillPlayer(); // in the middle of a sentence
    SpeechAudioManager::Instance()->StopCurrentSequence();
    game.RunFor(4);
    game.RideUp();
    game.WaitFor(
        "somebody to fight with", [&] { return game.IsEnemyAwake(); }, 2);
    EXPECT_TRUE(game.Player().IsPlayerInputEnabled());
    EXPECT_EQ(game.Progress(), MetagameProgress::P3_ReachedAlphaCentauri);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(CentauriStation, CountsWhatItHarvests)
{
    StationGame game(MetagameProgress::P4_HarvestStarted);
    const GameDataManager& run = *GameDataManager::Instance();
    const auto countFor = [&](double seconds, std::vector<HumanHarvestRate> rates)
    {
        GameDataManager::Instance()->ResetHumansInStorage();
        game.Station().HarvestRates = std::move(rates);
        game.Station().RefreshAlphaCentauriVisibility();
        game.RunFor(seconds);
        return run.GetNumHumansInStorage();
    };
    EXPECT_EQ(countFor(1.9, {{2, 0}}), 3);
    EXPECT_EQ(countFor(2.2, {{2, 0}}), 4);
    // Ten a second until there are more than 20, which takes two seconds, and then a hundred a second.
    EXPECT_NEAR(countFor(3.1, {{10, 20}, {100, 0}}), 121, 3);
}

} // namespace tarnwick
