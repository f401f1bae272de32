#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/audio/SoundSource.h"
#include "match/EmoteManager.h"
#include "robot/model/CharacterModel.h"
#include "tests/support/game/DuelGround.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct EmotesTest : testing::Test
{
    DuelGround Game;
    const EmoteManager& All = *EmoteManager::Instance();
    FirstPersonMover& Robot = Game.Spawn({}, 0, {{UpgradeType::SwordUnlock}});

    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
    void play(const std::string& id)
    {
        All.TriggerEmoteForPlayer(&Robot, *All.GetEmoteByID(id));
        Game.Frames();
    }
    std::string playing() const { return Robot.GetEmotePlaying() ? Robot.GetEmotePlaying()->EmoteID : "none"; }
    std::string legs() const { return Robot.GetCharacterModel()->LegsAnimator->State(); }
    void wait(double seconds) { Game.Frames(static_cast<int>(seconds * 60)); }
};
} // namespace

TEST_F(EmotesTest, EachMovesTheRobotAndEndsByItself)
{
    std::vector<std::string> told;
    GlobalEventManager::Instance()->AddEventListener(
        GlobalEvents::CharacterPlayedEmote,
        Callback<FirstPersonMover*>([&](FirstPersonMover* robot)
                                    { told.push_back(robot->GetEmotePlaying()->EmoteID); }));
    std::vector<std::string> played;
    ASSERT_GE(All.GetAllEmotes().size(), 12u);
    for (const EmoteDefinition* emote : All.GetAllEmotes())
    {
        SCOPED_TRACE(emote->EmoteID);
        play(played.emplace_back(emote->EmoteID));
        EXPECT_TRUE(Robot.IsEmoting());
        EXPECT_EQ(Game.PoseOf(Robot), "Emote_" + emote->EmoteID);
        EXPECT_EQ(legs().ends_with(".Emote_" + emote->EmoteID), emote->HasLegsAnimation) << legs();
        EXPECT_NE(emote->GetDisplayName(), "");
        wait(1);
        EXPECT_TRUE(Robot.IsEmoting()) << "is over in no time";
        wait(4);
        EXPECT_EQ(playing(), "none") << "never ends";
        EXPECT_TRUE(Game.PoseOf(Robot).starts_with("Idle")) << Game.PoseOf(Robot);
    }
    EXPECT_EQ(told, played);
}

TEST_F(EmotesTest, AnythingElseEndsThem)
{
    play("Dance");
    Robot.SetVerticalMovement(1);
    wait(0.4);
    EXPECT_EQ(playing(), "Dance"); // the last step before it does not count
    wait(0.2);
    EXPECT_EQ(playing(), "none");
    EXPECT_FALSE(legs().ends_with("Emote_Dance"));
    play("Wave");
    wait(1);
    EXPECT_EQ(playing(), "Wave"); // robots can wave while they walk
    Robot.SetVerticalMovement(0);
    Game.Strike(Robot);
    Game.Frames(2);
    EXPECT_EQ(playing(), "none");
    wait(2);

    play("Dance");
    play("Wave");
    EXPECT_EQ(playing(), "Wave");
    EXPECT_FALSE(legs().ends_with("Emote_Dance"));
    Robot.SendFalling({0, 0, -1}, 1, 1, 0.5f, nullptr);
    Game.Frames(3);
    EXPECT_EQ(playing(), "none");
    play("Wave"); // not while it is falling
    EXPECT_EQ(playing(), "none");
}

TEST_F(EmotesTest, WhoCannotStopIsNotHeardAnyMore)
{
    auto voices = [&]
    {
        int count = 0;
        for (const SoundSource* source : Game.World.All<SoundSource>())
            count += source->IsPlaying() && source->Group == "Speech";
        return count;
    };
    wait(1.1);
    std::vector<int> heard;
    for (const char* id : {"Laugh", "Wave", "Shrug"})
    {
        const int before = voices();
        play(id);
        heard.push_back(voices() - before);
        wait(0.2);
    }
    EXPECT_EQ(heard, (std::vector<int>{1, 1, 0}));
}

TEST_F(EmotesTest, TheViewStaysLevelAfterAVictory)
{
    Robot.PlayVictoryAnimation("Emote_Cheer");
    Robot.SetVerticalCursorMovement(30);
    Game.Frames(5);
    EXPECT_EQ(Robot.GetVerticalCameraTilt(), 0);
    EXPECT_EQ(Game.PoseOf(Robot), "Emote_Cheer");
}

} // namespace tarnwick
