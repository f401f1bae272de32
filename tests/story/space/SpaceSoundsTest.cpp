#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/audio/Audio.h"
#include "engine/audio/Output.h"
#include "tests/story/space/SpaceTest.h"
#include "tests/support/Loudness.h"

namespace tarnwick
{

namespace
{
class SpaceSounds : public SpaceTest
{
protected:
    Output& output = space.Get<Audio>().MixIntoMemory({"Music", "Effects", ""});

    /// Returns how much louder than the music an enemy with all its weapons is at this distance, in dB. A ram only
    /// approaches.
    float hear(EnemyType type, float distance)
    {
        BattleCruiserController& enemy = space.Spawn(type, {0, 0, distance});
        Loudness music, effects;
        std::vector<float> samples(Output::MixRate / 60 * 2), others(samples.size());
        for (int frame = 0; frame < 180; ++frame)
        {
            ship.Self().SetPosition({}); // hits push the ship
            enemy.Self().SetPosition({0, 0, distance});
            const bool shoots = type != EnemyType::BattleCruiserRam;
            enemy.SetAttackShipLaserKeyDown(shoots), enemy.SetAttackShipLaserKeyHeld(shoots);
            enemy.SetAttackShipRocketKeyDown(shoots), enemy.SetAttackShipRocketKeyHeld(shoots);
            space.Frames();
            output.Mix(samples);
            output.Alone("Music").Mix(samples);
            music.Hear(samples);
            output.Alone("Effects").Mix(samples);
            output.Alone("").Mix(others);
            std::ranges::transform(samples, others, samples.begin(), std::plus());
            effects.Hear(samples);
        }
        enemy.Self().Destroy();
        space.RunFor(4); // until its missiles are gone
        return effects.Whole() - music.Whole();
    }
};
} // namespace

TEST_F(SpaceSounds, AreAsLoudAsTheMusicBeforeTheyKill)
{
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->C5_SpaceCombatMusic);
    ship.Find<SoundSource>()->Stop(); // silences the player's own engine
    ship.MakeImmuneToDamage();
    for (const auto& [type, inASecond] : {std::pair{EnemyType::BattleCruiser, 150.0f},
                                          {EnemyType::BattleCruiserGatling, 190.0f},
                                          {EnemyType::BattleCruiserSniper, 260.0f},
                                          {EnemyType::BattleCruiserRam, 165.0f},
                                          {EnemyType::BattleCruiserMissiles, 150.0f},
                                          {EnemyType::BattlecruiserFlagship, 150.0f},
                                          {EnemyType::RobotFighterShipLaser, 150.0f},
                                          {EnemyType::RobotFighterShipGatling, 190.0f}})
        EXPECT_GT(hear(type, inASecond), 0) << EnumName(type);
}

} // namespace tarnwick
