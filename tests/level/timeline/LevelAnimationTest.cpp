/*
 * Checks what tracks answer for a moment, and how an animation plays them on objects, in a game,
 * in the editor and across a network. The first tests ask tracks built in memory; later ones play
 * a recipe or raw track text and look at the probe, whose Calls, Speed and position record what
 * the animation did. Two clocks run side by side: the game mostly advances 60 frames a second,
 * while keys are counted at 30. Expected numbers follow from these rates, so changing the frames
 * run or the times in a recipe means working them out again.
 */
#include "core/audio/AudioLibrary.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "level/staging/LevelEditorPlaySound.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "net/schema/LevelStreamingEvents.h"
#include "tests/level/PlacedObjectsTest.h"
#include <climits>

namespace tarnwick
{

namespace
{
// Callers name all three types, because T cannot be deduced from nested braces. Keys may be listed
// in any order.
template <class Track, class Key, class T>
Track trackWith(std::initializer_list<std::pair<int, T>> keys)
{
    Track track;
    for (const auto& [frame, value] : keys)
        track.template GetOrCreateKeyframe<Key>(frame).Value = value;
    return track;
}

// Joining the values makes a missing, repeated or misplaced key visible in a single comparison.
std::string valuesOf(const AnimatedStringTrack::Keys& keys)
{
    std::string all;
    for (const AnimatedStringKeyframe* key : keys)
        all += key->Value;
    return all;
}

/// Returns the text of a single track for the object with that index.
std::string trackText(const std::string& kind, int type, const std::string& keys, int target = 1)
{
    // The kind and the property number are given separately, so that a test can pair ones that do
    // not belong together. The class and field names are written whatever the kind.
    return R"([{"$type":"Animated)" + kind + R"(Track, Tarnwick","TargetObjectID":)" + std::to_string(target) +
           R"(,"PropertyType":)" + std::to_string(type) + R"(,"Keyframes":[)" + keys +
           R"(],"ClassName":"LevelProbe","FieldName":"Speed"}])";
}

std::string keyText(const std::string& kind, const std::string& frame, const std::string& value)
{
    // The value is put in as raw JSON, so a text has to bring its own quotes.
    return R"({"$type":"Animated)" + kind + R"(Keyframe, Tarnwick","Frame":)" + frame + R"(,"Value":)" + value + "}";
}
} // namespace

class LevelAnimationTest : public PlacedObjectsTest
{
protected:
    /// Plays a probe and an animation of it that has this text as its track data.
    LevelEditorAnimation& PlayText(const std::string& trackData)
    {
        Play("Probe as it at 0 0 10");
        auto& animation = App::Current().World.Create("Animation", Root.Get()).Add<LevelEditorAnimation>();
        animation.Self().Add<ObjectPlacedInLevel>().Initialize(*Root);
        // Has to be set before the frame below runs, since callers expect the tracks to be there
        // as soon as this returns.
        animation.TrackData = trackData;
        Game.Frames();
        return animation;
    }
    LevelEditorAnimation& Animation() { return *Root->FindBelow<LevelEditorAnimation>(); }
};

TEST_F(LevelAnimationTest, TracksAnswerForEveryMoment)
{
    // Before the first key and after the last, their values hold. Between 10 and 20 it blends, so
    // 15.5 gives 0.55, but neighbouring frames do not blend: from 20 to 21 the value jumps from 1
    // to 5 at the half. INT_MAX guards against overflow in the frame arithmetic.
    const auto number = trackWith<AnimatedFloatTrack, AnimatedFloatKeyframe, float>({{10, 0}, {20, 1}, {21, 5}});
    for (const auto& [frame, value] : {std::pair(5.0, 0.0f),
                                       {10, 0},
                                       {15, 0.5f},
                                       {15.5, 0.55f},
                                       {20, 1},
                                       {20.4, 1},
                                       {20.6, 5},
                                       {25, 5},
                                       {INT_MAX, 5}})
        EXPECT_NEAR(number.GetValueAt(frame), value, 1e-5f) << frame;
    // A flag holds its value until the next key, so it is still false at 19. The keys are given in
    // reverse to show that they get sorted.
    const auto flag = trackWith<AnimatedBoolTrack, AnimatedBoolKeyframe, bool>({{20, true}, {10, false}});
    EXPECT_EQ(std::tuple(flag.GetValueAt(0), flag.GetValueAt(19), flag.GetValueAt(20)), std::tuple(false, false, true));
    const auto turn = trackWith<AnimatedVector3Track, AnimatedVector3Keyframe, Vector3>({{0, {}}, {10, {0, 90, 0}}});
    EXPECT_NEAR(turn.GetQuaternionValueAt(5).Euler().Y, 45, 0.01f);
    // A track without keys has no value to give and throws, so a caller must look for keys first.
    EXPECT_THROW(AnimatedFloatTrack().GetValueAt(0), std::out_of_range);
}

TEST_F(LevelAnimationTest, MomentsAreToldOnceAndARoundGoesOnFromItsBeginning)
{
    const auto track =
        trackWith<AnimatedStringTrack, AnimatedStringKeyframe, std::string>({{0, "a"}, {3, "b"}, {8, "c"}});
    // The first frame is left out and the second included, so a key is not told twice when one
    // step ends where the next begins. From -1 to 3 gives "ab", and from 3 to 7 nothing. When the
    // second is smaller, a new round has begun: 7 to 2 tells "c" at 8, then "a" at 0.
    const auto passed = [&](int last, int current)
    {
        AnimatedStringTrack::Keys keys;
        track.WriteAllValuesToBuffer(last, current, keys);
        return valuesOf(keys);
    };
    EXPECT_EQ(passed(-1, 3) + "," + passed(2, 2) + "," + passed(7, 2) + "," + passed(3, 7), "ab,,ca,");
    EXPECT_EQ(track.GetLatestValue(-1, 5)->Value, "b");
    EXPECT_EQ(track.GetValueBeforeOrOn(7)->Value, "b");
    EXPECT_EQ(track.GetValueOn(7), nullptr);
    EXPECT_EQ(track.GetKeyframeAfter(3)->Value, "c");
    EXPECT_EQ(track.GetKeyframeAfter(8), nullptr);
}

TEST_F(LevelAnimationTest, GoesToItsEndStopsAndGoesOnWhereItWasStopped)
{
    Play("AITriggerArea as play at 0 90\nAITriggerArea as stop at 0 90\nProbe as it at 0 0 10\n"
         "animate on play off stop\n 0 it move 0 3 0 in 1 ease Linear Speed=5 Play\n +0.5 it Play");
    LevelEditorAnimation& animation = Animation();
    LevelProbe& probe = The<LevelProbe>("it");
    const std::string play = The<LevelEditorBaseTrigger>("play").ZoneID,
                      stop = The<LevelEditorBaseTrigger>("stop").ZoneID;
    EXPECT_FALSE(animation.IsPlaying());
    animation.ActivateFromTrigger(play);
    // 21 frames are 0.35 s, and at 3 units a second that is 1.05. It equals 10.5 key frames, so
    // counting in whole ones would give 1.0 or 1.1.
    Game.Frames(21);
    EXPECT_TRUE(IsAbout(probe.Position(), {0, 1.05f, 10})) << "it moves with every tick, not with every key's frame";
    EXPECT_EQ(probe.Calls, 1);
    animation.ActivateFromTrigger(stop);
    Game.Frames(30);
    EXPECT_TRUE(IsAbout(probe.Position(), {0, 1.05f, 10}));
    // Goes on from 0.35 s and so passes the second Play, at 0.5 s, but not the first one again.
    // That makes two calls when it stops at its end.
    animation.ActivateFromTrigger(play);
    Game.Frames(60);
    EXPECT_TRUE(IsAbout(probe.Position(), {0, 3, 10}));
    EXPECT_EQ(std::tuple(animation.IsPlaying(), probe.Calls, probe.Speed), std::tuple(false, 2, 5.0f));
    // Having reached its end, it starts over from the beginning: Y is near 0 again and the Play at
    // 0 is called a third time.
    animation.ActivateFromTrigger(play);
    Game.Frames(2);
    EXPECT_LT(probe.Position().Y, 0.2f);
    EXPECT_EQ(probe.Calls, 3);
    // Lets this round finish, so that the animation has been played to its end before OnlyPlayOnce
    // forbids another.
    Game.Frames(60);
    animation.OnlyPlayOnce = true;
    animation.Play();
    EXPECT_FALSE(animation.IsPlaying());
}

TEST_F(LevelAnimationTest, ARoundTellsEachMomentOnceAndOneOfASingleFrameHoldsIt)
{
    Play("Probe as it\nanimate Looping=yes\n 0 it move 0 3 0 in 0.5 Play\n then it move 0 0 0 in 0.5 Play");
    // Three seconds hold three rounds with two calls each. The tolerance of one allows for a call
    // that falls right at the edge of the time run.
    Game.Frames(180);
    EXPECT_NEAR(The<LevelProbe>("it").Calls, 6, 1);
    // Its only key is at frame 0, so a round has no length. Looping must neither hang nor divide
    // by that length.
    PlayText(trackText("Float", 9, keyText("Float", "0", "4"))).Looping = true;
    Animation().Play();
    Game.Frames(5);
    EXPECT_EQ(std::pair(The<LevelProbe>("it").Speed, Animation().GetCurrentFrame()), std::pair(4.0f, 0));
}

TEST_F(LevelAnimationTest, TextThatMakesNoSensePlaysNothingAndIsKept)
{
    const std::string good = keyText("Float", "5", "2"), other = keyText("Bool", "5", "true");
    // The texts fail in different ways: no JSON, a kind that does not suit the property number, a
    // key of another kind than its track, the base kind of track, a value that is no number, a
    // type that is no track, and a place out of range.
    for (const std::string& text : {std::string("no text"), trackText("Float", 1, good), trackText("Float", 9, other),
                                    trackText("String", 9, good), trackText("Property", 9, good),
                                    trackText("Float", 9, keyText("Float", "5", "\"NaN\"")),
                                    std::string("[{\"$type\":\"LevelProbe, Tarnwick\"}]"),
                                    trackText("Vector3", 1, keyText("Vector3", "0", "[1e9,0,0]"))})
    {
        LevelEditorAnimation& animation = PlayText(text);
        EXPECT_TRUE(animation.GetTracks().empty()) << text;
        animation.Play();
        Game.Frames(2);
        // In the editor, tracks are written back to the text. As none could be read here, doing so
        // would wipe out the original.
        Game.SetMode(GameMode::LevelEditor);
        EXPECT_EQ(animation.TrackData, text);
        Game.SetMode(GameMode::None);
        Root->DestroyNow();
    }
    // Keyframes out of order, two in the same frame, and one before the beginning.
    LevelEditorAnimation& animation =
        PlayText(trackText("Float", 9,
                           keyText("Float", "2000000000", "9") + "," + good + "," + keyText("Float", "5", "7") + "," +
                               keyText("Float", "-3", "1")));
    ASSERT_EQ(animation.GetTracks().size(), 1u);
    // Of the four keys, the one before frame 0 is dropped and the second at frame 5 gives way to
    // the first. What remains is 2 at frame 5 and 9 at frame 2000000000.
    EXPECT_EQ(animation.GetTracks()[0]->Keyframes.size(), 2u);
    const auto again = ReadTrackData(WriteTrackData(animation.GetTracks()));
    EXPECT_EQ(dynamic_cast<AnimatedFloatTrack&>(*again.at(0)).GetValueAt(5), 2);
    // About halfway between two keys that lie very far apart: 2 + 7 * 0.5 is 5.5.
    animation.SetCurrentFrame(1000000000);
    EXPECT_GT(The<LevelProbe>("it").Speed, 5);
}

TEST_F(LevelAnimationTest, InTheEditorItIsSilentStandsStillAndIsSavedWithItsLevel)
{
    Edit("Probe as it\nanimate\n 0 it Speed=3 Preview\n 1 it Play Speed=8 in 1");
    LevelEditorAnimation& animation = Animation();
    LevelProbe& probe = The<LevelProbe>("it");
    Game.Frames(30);
    EXPECT_FALSE(animation.IsPlaying());
    // Choosing a frame in the editor applies its values and calls the methods due there, as far as
    // they are allowed: Preview is, Play at frame 30 is not.
    animation.SetCurrentFrame(0);
    EXPECT_EQ(std::pair(probe.Speed, probe.Calls), std::pair(3.0f, 1));
    animation.SetCurrentFrame(30);
    EXPECT_EQ(probe.Calls, 1) << "only some methods may be called there";
    // With the text emptied, only the tracks in memory can restore it when the level is about to
    // be saved.
    animation.TrackData.clear();
    DispatchEvent(GlobalEvents::LevelEditorLevelAboutToSave);
    EXPECT_EQ(ReadTrackData(animation.TrackData).size(), animation.GetTracks().size());
}

TEST_F(LevelAnimationTest, SoundsPlayWhereTheyAreAndStop)
{
    Play("SoundPlayer as horn MaxDistanceMultiplier=2\nanimate\n 0.1 horn sound LaserOnIdle\n 0.2 horn sound "
         "NoSuchSound\n"
         " 0.5 horn sound JetpackLoop\n 0.6 horn StopLastSoundPlayed");
    // Has to be there before the frames run in which the sounds begin.
    Ears& ears = Game.World.Create("Ears").Add<Ears>();
    // One second covers all four moments. The sound that does not exist, at 0.2 s, must not keep
    // the later ones from playing.
    Game.Frames(60);
    EXPECT_EQ(std::pair(ears.Heard("LaserOnIdle"), ears.Heard("JetpackLoop")), std::pair(1, 1));
}

TEST_F(LevelAnimationTest, InASectionThatIsHiddenAtFirstItBeginsWithTheLevelOnEveryScreen)
{
    Game.Time.FixedFrame = 1 / 240.0f; // not every frame has a tick
    // The extra frame after each round shifts where the next start falls between two ticks, so
    // that starting does not depend on one lucky alignment.
    for (int start = 0; start < 4; ++start, Game.Frames())
    {
        Root = Game.World.Create("LevelRoot");
        // The sound at 9 s keeps the animation from reaching its end within the second that is
        // run, so IsPlaying can be asked afterwards.
        const auto level = Bake("Section EnabledOnLevelStart=no\n SoundPlayer as horn\n animate\n  0.1 horn sound "
                                "LaserOnIdle\n  9 horn sound JetpackLoop\n");
        Game.Routines.Start(LevelEditorDataManager::DeserializeInto(Root, level, true));
        Game.Frames(240);
        // The section is switched off, so an ordinary search would pass over the animation. It
        // runs nevertheless, and that is what keeps it in step with other screens.
        LevelEditorAnimation& animation = *Game.World.All<LevelEditorAnimation>(Look::Everywhere).at(0);
        EXPECT_FALSE(animation.Self().IsActive());
        EXPECT_TRUE(animation.IsPlaying());
        if (start == 0)
        {
            Ears& ears = Game.World.Create("Ears").Add<Ears>();
            // The sound was due at 0.1 s, while the horn was still hidden. It is made up for on
            // activation, and once only.
            animation.Self().SetActive(true), The("horn").Self().SetActive(true);
            Game.Frames(10);
            EXPECT_EQ(ears.Heard("LaserOnIdle"), 1) << "outside matches, it catches up with what was due";
        }
        Root->Destroy();
    }
}

TEST(LevelAnimationOnlineTest, WhoComesLateSeesItInStepAndHearsNothingOfThePast)
{
    const auto network = LocalNetwork::Make();
    GameApp server, client;
    server.Types.Add<LevelProbe>(), client.Types.Add<LevelProbe>();
    // The network passes its messages before both apps take their frame, and both advance equally,
    // so neither drifts from the other.
    const auto run = [&](int frames)
    {
        for (; frames > 0; --frames)
            network->Pass(1.0 / 60), server.Frames(), client.Frames();
    };
    // Session, time and world belong to the app that is current. It is entered just for this call,
    // so code outside of it must not rely on either one.
    const auto in = [](GameApp& app, auto&& call)
    {
        App::Entered here(app);
        return call();
    };
    const auto build = [&]
    {
        // Passing the level through JSON lets both sides build it from stored form. The
        // deserializing is advanced on the spot, because the probe is wanted right away and not
        // some frames later.
        const RecipeLibrary library(std::vector<std::string>{"Tests", "Cutscenes"});
        Object& root = App::Current().World.Create("LevelRoot");
        LevelEditorDataManager::DeserializeInto(
            root, LevelEditorLevelData::FromJson(
                      BakeLevel("Probe as it\nanimate Looping=yes\n 0 it move 0 20 0 in 2 ease Linear\n"
                                "animate\n 0 it Speed=9 in 1 Play",
                                "Test", library)
                          .ToJson()))
            .Advance();
        return &*root.FindBelow<LevelProbe>();
    };
    in(server, [&] { TheSession().StartServer(network->Server(), "here"); });
    run(10);
    LevelProbe* atServer = in(server, build);
    run(40);
    in(client, [&] { TheSession().StartClient(network->Client()); });
    run(10);
    // The frames before this are needed for the server's offer to arrive; without one, at(0)
    // throws.
    in(client, [&] { TheSession().Join(TheSession().Offers().at(0).Id); });
    run(30);
    LevelProbe* atClient = in(client, build);
    run(5);
    // The server built its level 80 frames earlier, which at 10 units a second puts its probe
    // about 13 units ahead.
    EXPECT_GT(Distance(atServer->Position(), atClient->Position()), 2) << "each begins by itself";
    in(client, [] { ClientLoadedLevelEvent::Post(GlobalTargets::OnlyServer); });
    run(20);
    for (int i = 0; i < 5; ++i, run(17))
    {
        const float at = in(server, [] { return Time().ServerTime(); }),
                    seen = in(client, [] { return Time().ServerTime(); });
        // The clocks differ slightly, so the distance this explains, 10 units for each second, is
        // taken off first. The remainder folds jumps at the end of a round: 1 against 19.5 counts
        // as 1.5 apart, not 18.5.
        EXPECT_NEAR(std::remainder(atServer->Position().Y - atClient->Position().Y - (at - seen) * 10, 20), 0, 0.5f);
    }
    // By now the second animation, one second long, has ended on both sides. Reporting the level
    // as loaded once more must not make the client call Play again.
    in(client, [] { ClientLoadedLevelEvent::Post(GlobalTargets::OnlyServer); });
    run(20);
    EXPECT_EQ(std::pair(atClient->Calls, atServer->Calls), std::pair(1, 1))
        << "what was seen to its end is not repeated";
    EXPECT_EQ(std::pair(atClient->Speed, atServer->Speed), std::pair(9.0f, 9.0f));
    EXPECT_TRUE(server.Errors.empty() && client.Errors.empty());
}

} // namespace tarnwick
