/*
 * Checks how story zones, the music of the third chapter and ally name tags react to the game
 * mode, the team, the progress and cutscenes. The tests set this state directly on shared
 * singletons: MetagameProgressManager holds the progress, CutSceneManager the cutscene flag and
 * AudioManager the current clip. Zones and tags need a few frames to react before the result is
 * read, while progress setters and the music event are checked straight after the call.
 */
#include "ai/AIController.h"
#include "ai/EnemyFactory.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PooledTemplate.h"
#include "engine/audio/SoundSource.h"
#include "engine/ui/Label.h"
#include "flow/records/MetagameProgressManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"
#include "story/triggers/StoryAnimationCalls.h"
#include "story/triggers/StorySpeechTrigger.h"
#include "tests/support/game/DuelGround.h"
#include "ui/story/StoryAllyNameTag.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
// The name must be that of an existing template under LevelObjects/StoryMode, because the result
// of the lookup is dereferenced.
Object& triggerOfStory(TestApp& game, const std::string& name)
{
    return game.World.Instantiate(*game.Resources.Template("LevelObjects/StoryMode/" + name));
}
MetagameProgressManager& story() { return *MetagameProgressManager::Instance(); }
} // namespace

TEST(StoryTriggers, MoveTheStoryOnForThePlayersSideAndOnlyInTheStory)
{
    using enum MetagameProgress;
    DuelGround ground;
    FirstPersonMover& robot = ground.Spawn({}, 0, {});
    struct Case
    {
        GameMode Mode;
        bool IsPlayerTeam;
        MetagameProgress Before, After;
    };
    // The robot stands where the zone appears. The first two cases fail on mode and on team, so
    // progress stays at P5. The third meets both conditions and moves from P5 to P6. The fourth
    // starts at P7 and must not be drawn back to P6.
    for (const Case& c : {Case{GameMode::Endless, true, P5_DestroyedAlphaCentauri, P5_DestroyedAlphaCentauri},
                          Case{GameMode::Story, false, P5_DestroyedAlphaCentauri, P5_DestroyedAlphaCentauri},
                          Case{GameMode::Story, true, P5_DestroyedAlphaCentauri, P6_EnteredFleetBeacon},
                          Case{GameMode::Story, true, P7_CompletedTowerAssault, P7_CompletedTowerAssault}})
    {
        ground.SetMode(c.Mode);
        robot.IsPlayerTeam = c.IsPlayerTeam;
        story().SetProgress(c.Before);
        Object& zone = triggerOfStory(ground, "EnteredFleetBeacon");
        ground.Frames(5);
        EXPECT_EQ(story().GetProgress(), c.After);
        // The zone has to go before the next case changes mode, team and progress, or the old
        // trigger could act on the new values.
        zone.DestroyNow();
        ground.Frames(2);
    }

    // Unlike the zone, the setter may lower the progress: P9 becomes P8 here. Outside the story it
    // changes nothing, so the later call for 12 leaves P8 in place.
    AnimatedMetagameSetter& setter = *triggerOfStory(ground, "StoryProgress").Find<AnimatedMetagameSetter>();
    story().SetProgress(P9_ArrivedInSolarSystem);
    setter.Set9_ArrivedInBattlecruiser(); // the name says 9, but levels rely on 8
    EXPECT_EQ(story().GetProgress(), P8_SpawnedInBattleCruiser);
    ground.SetMode(GameMode::SingleLevelPlaytest);
    setter.Set12_DefeatedStoryMode();
    EXPECT_EQ(story().GetProgress(), P8_SpawnedInBattleCruiser);
}

TEST(StoryTriggers, SpeakOnceToTheLivingPlayer)
{
    DuelGround ground;
    FirstPersonMover& robot = ground.Spawn({}, 0, {});
    robot.IsPlayerTeam = false;
    // The Ref turns empty once the object is destroyed, which is how the test sees that the zone
    // has been used up.
    const Ref<Object> zone = triggerOfStory(ground, "SpeechZone");
    zone->Find<StorySpeechTrigger>()->SpeechID = "EmperorArrives";
    ground.Frames(5);
    EXPECT_TRUE(zone);
    // Stepping out to x = 50 before the change of team makes the return a fresh entry. A robot
    // that changed sides while standing in the zone would test something else.
    robot.Self().SetPosition({50, 0, 0});
    ground.Frames(5);
    robot.IsPlayerTeam = true;
    robot.Self().SetPosition({});
    ground.Frames(5);
    EXPECT_FALSE(zone);
    EXPECT_TRUE(SpeechAudioManager::Instance()->IsAnyoneSpeaking());
}

TEST(StoryTriggers, LetTheMusicOfTheThirdChapterFollowItsFights)
{
    DuelGround ground;
    const AudioLibrary& library = *AudioLibrary::Instance();
    const SoundSource& music = *AudioManager::Instance()->MusicAudioSource;
    // Puts the emperor's music back first, so that a different clip afterwards can come only from
    // the event. No frame runs between the dispatch and the read, so the listener has to switch
    // the music within the dispatch.
    auto wakes = [&](GameMode mode, bool isInCutscene = false)
    {
        AudioManager::Instance()->PlayMusicClip(library.EmperorSpeechMusic);
        ground.SetMode(mode);
        CutSceneManager::Instance()->SetIsInCutscene(isInCutscene);
        DispatchEvent(GlobalEvents::AIControllerEnabled);
        return music.Clip;
    };
    story().SetProgress(MetagameProgress::P5_DestroyedAlphaCentauri);
    EXPECT_EQ(wakes(GameMode::Story), library.EmperorSpeechMusic.Clip) << "nobody fights";
    // From here on an enemy with an enabled AI exists, so the three calls below differ in mode and
    // cutscene alone. Endless keeps the old clip, a cutscene keeps it too, and the plain story
    // switches to the combat music.
    EnemyFactory::Instance()->SpawnEnemy(EnemyType::Swordsman1, {}, {0, 0, 1})->Find<AIController>()->SetEnabled(true);
    EXPECT_EQ(wakes(GameMode::Endless), library.EmperorSpeechMusic.Clip);
    EXPECT_EQ(wakes(GameMode::Story, true), library.EmperorSpeechMusic.Clip);
    EXPECT_EQ(wakes(GameMode::Story), library.Chapter3CombatMusic.Clip);
}

TEST(StoryAllyNameTagTest, IsThereForAnAllyWhoIsNotThePlayerUntilHeFallsOrACutsceneBegins)
{
    DuelGround ground;
    FirstPersonMover& ally = ground.Spawn({}, 0, {});
    PooledTemplate pool;
    pool.Template = ground.Resources.Template("panels/story/AllyName");
    pool.AddPoolReference = true;
    auto hang = [&]() -> Object&
    {
        Object& tag = *pool.InstantiateNewObject();
        tag.Find<StoryAllyNameTag>()->Initialize(ally, "Agnes Ashgrove", Colour::White());
        ground.Frames(2);
        return tag;
    };
    Object& tag = hang();
    const Object& name = tag.Find<StoryAllyNameTag>()->NameText->Self();
    EXPECT_TRUE(name.IsActive());
    // An inactive ally hides just the name, while the tag object stays active. A cutscene or the
    // ally's death deactivates the whole tag.
    ally.Self().SetActive(false);
    ground.Frames(2);
    EXPECT_TRUE(tag.IsActive() && !name.IsActive());
    ally.Self().SetActive(true);
    CutSceneManager::Instance()->SetIsInCutscene(true);
    ground.Frames(2);
    EXPECT_FALSE(tag.IsActive());
    CutSceneManager::Instance()->SetIsInCutscene(false);
    // The tag that the cutscene switched off is back in the pool, so the same object is handed out
    // again and Initialize must make it fit for a second use.
    EXPECT_EQ(&hang(), &tag);
    ally.Kill(nullptr, DamageSourceType::Sword, 1);
    ground.Frames(2);
    EXPECT_FALSE(tag.IsActive());
}

} // namespace tarnwick
