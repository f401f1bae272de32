/*
 * Answers the mode rules that need another manager: each tests the mode through Is, and asks that
 * manager only when it fits.
 */
#include "flow/GameModeManager.h"
#include "editor/ChallengeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "modes/GameFlow1v1Manager.h"

namespace tarnwick
{

bool GameModeManager::Is(GameMode mode)
{
    const GameFlowManager* flow = GameFlowManager::Instance();
    // No game flow counts as None, so IsOnTitleScreen is true then.
    return mode == (flow ? flow->GetCurrentGameMode() : GameMode::None);
}

bool GameModeManager::UsesChallengesHighScores()
{
    return Is(GameMode::Challenge) && ChallengeManager::Instance()->IsCurrentChallengeEndless();
}

bool GameModeManager::UseChapter3CombatMusic()
{
    if (!Is(GameMode::Story))
        return false;
    const MetagameProgressManager& story = *MetagameProgressManager::Instance();
    // True once P5 is reached, false again once P7 is.
    return story.CurrentProgressHasReached(MetagameProgress::P5_DestroyedAlphaCentauri) &&
           !story.CurrentProgressHasReached(MetagameProgress::P7_CompletedTowerAssault);
}

bool GameModeManager::ConsciousnessTransferToKillerEnabled()
{
    // In a challenge its modifier alone decides; the level's tag is not asked.
    if (Is(GameMode::Challenge))
        return ChallengeManager::Instance()->HasGameplayModifier(GameplayModifierType::TransferConsciousnessToKiller);
    return Is(GameMode::Story) &&
           LevelManager::Instance()->LastSpawnedLevelHasTag(LevelTags::TransferConsciousnessToKiller);
}

bool GameModeManager::ShouldCameraLookAtPlayerKiller()
{
    const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
    // Without a duel manager the match counts as unsettled, and a duel's camera looks at the
    // killer.
    return Is(GameMode::MultiplayerDuel) && !(duel && duel->IsMatchSettled());
}

} // namespace tarnwick
