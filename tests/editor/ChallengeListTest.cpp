#include "core/persistence/DataRepository.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Text.h"
#include "flow/LevelManager.h"
#include "flow/levels/LevelLists.h"
#include "flow/records/GameData.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(ChallengeList, EveryChallengeHasItsOwnLevelsPrizeAndModifiers)
{
    GameApp app;
    const ChallengeManager& challenges = *ChallengeManager::Instance();
    const std::string& list = LevelManager::Instance()->ChallengePathUnderAssets;
    const LevelList all = LevelLists::Parse(*app.Resources.Text(list), list);
    std::set<GameplayModifierType> used;
    size_t levelsOfSomebody = 0;
    for (const bool isCoop : {false, true})
        for (const ChallengeDefinition& challenge : challenges.GetChallenges(isCoop))
        {
            SCOPED_TRACE(challenge.ChallengeID);
            used.insert(challenge.GameplayModifiers.begin(), challenge.GameplayModifiers.end());
            EXPECT_TRUE(challenge.ImageSprite);
            EXPECT_TRUE(isCoop || challenge.TrophyTemplate);
            EXPECT_EQ(challenge.ChallengeID.ends_with("Coop"), isCoop);
            const std::string listed = Replace(challenge.ChallengeID, "Coop", "");
            const LevelList own = LevelLists::FilterChallengeLevels(all, listed);
            // The game searches for the challenge's id within the ids of levels. If one id contained another, the
            // challenge would also get the other one's levels.
            for (const auto& level : own)
                EXPECT_TRUE(level->LevelID.starts_with(listed + "_")) << level->LevelID;
            levelsOfSomebody += isCoop ? 0 : own.size();
            if (!challenge.UseEndlessLevels)
            {
                EXPECT_FALSE(own.empty());
                EXPECT_TRUE(!isCoop || challenges.GetChallengeDefinition(listed));
            }
            else
                EXPECT_TRUE(challenge.VictoryOnReachedEndlessDifficulty != DifficultyTier::None ||
                            challenge.VictoryOnWinningNumLevels > 0);
        }
    EXPECT_EQ(levelsOfSomebody, all.size());
    EXPECT_EQ(used.size(), 7u);
}

TEST(ChallengeList, ANewRunBeginsWithTheUpgradesOfItsChallenge)
{
    GameApp app;
    ChallengeManager::Instance()->EnsureAllChallengesHaveSaveFiles();
    EXPECT_FALSE(ChallengeManager::Instance()->HasActiveChallenge());
    GameData run;
    ASSERT_TRUE(DataRepository::Instance()->TryLoad("ChallengeDataSumo", run));
    EXPECT_EQ(run.PlayerUpgrades, (UpgradeLevels{{UpgradeType::KickUnlock, 1}, {UpgradeType::KickPower, 2}}));
}

} // namespace tarnwick
