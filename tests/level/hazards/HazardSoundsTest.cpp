#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/audio/Audio.h"
#include "engine/audio/Output.h"
#include "engine/base/Files.h"
#include "tests/support/Loudness.h"
#include "tests/support/game/DuelGround.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
struct Heard
{
    float Music, Effects;
};

/// Listens at this distance from the thing, while the music of a fight plays.
Heard hear(const std::string& thing, float distance)
{
    DuelGround app;
    Output& output = app.Get<Audio>().MixIntoMemory({"Music", "Effects"});
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->CombatMusic[0]);
    app.World.Create("Ears").Add<SoundListener>();
    app.World.Instantiate(*app.Resources.Template(thing)).SetPosition({0, 0, distance});
    Loudness music, effects;
    std::vector<float> samples(Output::MixRate / 60 * 2);
    for (int frame = 0; frame < 600; ++frame)
    {
        app.Frames();
        output.Mix(samples);
        output.Alone("Music").Mix(samples);
        music.Hear(samples);
        output.Alone("Effects").Mix(samples);
        effects.Hear(samples);
    }
    return {music.Whole(), effects.Whole()};
}
} // namespace

TEST(HazardSounds, AreAsLoudAsTheMusicBeforeTheyKill)
{
    constexpr float runsInASecond = 12;
    const std::string library = "LevelObjects/Hazards/";
    const std::set<std::string> others = {
        // They do not kill.
        "BreakableBlock", "BreakableCube", "Bumper", "Carousel", "CastleGate", "ColdMist", "ControlRod", "Conveyor",
        "DisposalArea", "Egg", "Fence", "ForceField", "JumpPad", "LaserTurret", "Magnet", "Pinball", "River",
        // They only kill at certain moments, and have another warning.
        "FireJet", "LaserFence", "LaserPit", "LaserZone", "PlasmaVent", "SpikeTrap", "SpikeWaves",
        // They move away. Instead, level/hazards/Saw is heard, which stays where it is.
        "CeilingSawBlade", "MindSpaceSawBlade", "SawBlade",
        // They are larger than the distance, see below.
        "Lava", "Train"};
    std::vector<std::string> hazards = {"level/hazards/Saw"};
    for (const std::string& file : Files::ListTree((DataFolders().front() / library).string(), "*.template"))
        if (const std::string name = std::filesystem::path(file).stem().string(); !others.contains(name))
            hazards.push_back(library + name);
    EXPECT_GE(hazards.size(), 6);
    for (const std::string& hazard : hazards)
    {
        const Heard heard = hear(hazard, runsInASecond);
        EXPECT_GT(heard.Effects, heard.Music) << hazard;
        EXPECT_LT(heard.Effects, heard.Music + 8) << hazard << " drowns the fight";
    }
    // Lava starts at its corner, and a train is long.
    for (const Heard& heard : {hear(library + "Lava", runsInASecond), hear(library + "Train", runsInASecond + 24.6f)})
        EXPECT_GT(heard.Effects, heard.Music);
}

} // namespace tarnwick
