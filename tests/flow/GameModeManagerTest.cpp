#include "flow/GameModeManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/PlayChallenge.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using Mode = GameModeManager;
struct Question
{
    const char* Name;
    bool (*Ask)();
    std::string_view Answers;
};
#define QUESTION(name, answers)                                                                                        \
    Question { #name, &Mode::name, answers }
} // namespace

TEST(GameModeManager, AnswersByMode)
{
    GameApp app;
    const auto check = [&](std::initializer_list<Question> questions)
    {
        for (const Question& question : questions)
        {
            std::string answers;
            for (const EnumEntry& mode : EnumEntries<GameMode>())
            {
                app.SetMode(static_cast<GameMode>(mode.Value));
                answers += question.Ask() ? 'x' : '.';
            }
            EXPECT_EQ(answers, question.Answers) << question.Name;
        }
    };
    // The columns are: title, story, endless, viewers, challenge, editor, playtest, duel, last bot, co-op, co-op
    // challenge.
    check({QUESTION(IsMultiplayer, ".......xxxx"), QUESTION(IsNonCoopMultiplayer, ".......xx.."),
           QUESTION(IsChallenge, "....x.....x"), QUESTION(UsesEndlessModeLevels, "x.x......x."),
           QUESTION(PicksLevelsRandomly, "x......xx.."), QUESTION(GetsNextLevelBasedOnSequentialLevelID, ".x..x.....x"),
           QUESTION(HasDifficultyTiers, "..xx.....x."), QUESTION(EmperorCanBeVisible, "..xxx.....x"),
           QUESTION(IsUpgradeBotUsed, "xxxxxxx..xx"), QUESTION(CanSpawnEnemies, "xxx.xxx...."),
           QUESTION(ShouldEnemiesSpawnActive, ".......xx.."),
           QUESTION(ResetsChallengeGameDataAfterVictory, "xxxxxxx....")});
    PlayChallenge({.UseEndlessLevels = true, .GameplayModifiers = {GameplayModifierType::SwordIsGreatsword}});
    check({QUESTION(UsesEndlessModeLevels, "x.x.x....xx"),
           QUESTION(GetsNextLevelBasedOnSequentialLevelID, ".x........."), QUESTION(HasDifficultyTiers, "..xxx....xx"),
           QUESTION(ShouldExcludeLevelsWithInfantryCommandBots, ".........xx"),
           QUESTION(ResetsChallengeGameDataAfterVictory, "xxxx.xx...."),
           QUESTION(UsesMultiplayerSpeedMultiplier, "....x..xx.x")});
}

TEST(GameModeManager, AnswersByChapter)
{
    GameApp app;
    for (const Question& question :
         {QUESTION(IsStoryChapter1, "xx..........."), QUESTION(IsStoryChapter3, ".....xx......"),
          QUESTION(IsStoryChapter4, ".......xxx..."), QUESTION(IsStoryChapter5, "..........xxx"),
          QUESTION(ShowLoadingScreen, ".....xxxxx..."), QUESTION(UsesAsyncLevelLoading, ".....xxxxxxxx"),
          QUESTION(ShouldShowChapter4TransferMessage, ".......x.....")})
        for (const EnumEntry& progress : EnumEntries<MetagameProgress>())
        {
            MetagameProgressManager::Instance()->SetProgress(static_cast<MetagameProgress>(progress.Value));
            app.SetMode(GameMode::Story);
            EXPECT_EQ(question.Ask(), question.Answers[static_cast<size_t>(progress.Value)] == 'x')
                << question.Name << " " << progress.Name;
            app.SetMode(GameMode::Endless);
            EXPECT_FALSE(question.Ask()) << question.Name;
        }
}

} // namespace tarnwick
