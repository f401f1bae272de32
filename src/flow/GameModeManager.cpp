#include "flow/GameModeManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GameVersionManager.h"
#include "core/settings/SettingsManager.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "match/MultiplayerMatchManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "story/CutSceneManager.h"

namespace tarnwick
{

namespace
{
bool storyHasReached(MetagameProgress progress)
{
    return MetagameProgressManager::Instance()->CurrentProgressHasReached(progress);
}

bool storyDifficultyIs(DifficultyLevel level)
{
    return SettingsManager::Instance()->GetStoryDifficultyLevel() == level;
}

bool challengeHas(GameplayModifierType modifier)
{
    return GameModeManager::IsChallenge() && ChallengeManager::Instance()->HasGameplayModifier(modifier);
}

/// Returns the current level in modes that mix players' levels with built-in ones; null in all other modes.
const LevelDescription* levelThatMayBeOfAPlayer()
{
    const bool mixes = (GameModeManager::Is(GameMode::Endless) || GameModeManager::IsTwitchMode()) &&
                       GameModeManager::UsesWorkshopLevelsInEndlessMode();
    return mixes ? LevelManager::Instance()->GetCurrentLevelDescription() : nullptr;
}
} // namespace

bool GameModeManager::Is(GameMode mode)
{
    const GameFlowManager* flow = GameFlowManager::Instance();
    return mode == (flow ? flow->GetCurrentGameMode() : GameMode::None);
}

bool GameModeManager::isEndlessChallenge()
{
    return IsChallenge() && GameFlowManager::Instance()->IsGameModeEndlessChallenge();
}

bool GameModeManager::isChallengeWithCustomLevels()
{
    return IsChallenge() && GameFlowManager::Instance()->IsGameModeChallengeWithCustomLevels();
}

bool GameModeManager::IsInLevelEditorOrTakingScreenshots()
{
    return IsInLevelEditor() || LevelEditorScreenshotManager::IsTakingScreenshots();
}

bool GameModeManager::IsWorkshopChallenge() { return WorkshopChallengeManager::Instance()->IsWorkshopChallenge(); }

bool GameModeManager::IsEndlessCoopInviteMatch()
{
    return IsEndlessCoop() && MultiplayerMatchmakingManager::Instance()->IsLocalPlayerInCustomCoopMatch();
}

bool GameModeManager::IsCoopChallengeInviteMatch()
{
    return IsCoop() && MultiplayerMatchmakingManager::Instance()->IsLocalPlayerInCustomCoopChallengeMatch();
}

bool GameModeManager::IsWaitingForCoopMatchToStart()
{
    return IsCoop() && !MultiplayerMatchManager::Instance()->IsMatchStarted();
}

bool GameModeManager::IsStoryChapter1()
{
    return Is(GameMode::Story) && !storyHasReached(MetagameProgress::P2_FirstHumanEscaped);
}

bool GameModeManager::IsStoryModeAfterChapter3()
{
    return Is(GameMode::Story) && storyHasReached(MetagameProgress::P5_DestroyedAlphaCentauri);
}

bool GameModeManager::IsStoryChapter4()
{
    return IsChapter3Or4() && storyHasReached(MetagameProgress::P7_CompletedTowerAssault);
}

bool GameModeManager::IsStoryChapter5()
{
    return Is(GameMode::Story) && storyHasReached(MetagameProgress::P10_ConqueredBattlecruiser);
}

bool GameModeManager::ShouldShowChapter4TransferMessage()
{
    return Is(GameMode::Story) &&
           MetagameProgressManager::Instance()->CurrentProgressEquals(MetagameProgress::P7_CompletedTowerAssault);
}

bool GameModeManager::ShouldReduceSpaceCombatDifficulty()
{
    return IsStoryChapter5() && storyDifficultyIs(DifficultyLevel::Normal);
}

bool GameModeManager::ShouldSpaceCombatDifficultyBeInsane()
{
    return IsStoryChapter5() && storyDifficultyIs(DifficultyLevel::Insane);
}

bool GameModeManager::EmperorCanBeVisible()
{
    return storyHasReached(MetagameProgress::P1_EmperorArrived) || Is(GameMode::Endless) || IsTwitchMode() ||
           IsChallenge();
}

bool GameModeManager::UsesWorkshopLevelsInEndlessMode()
{
    return SettingsManager::Instance()->SupportsWorkshopLevelsInEndlessMode() && !IsLevelPlaytest();
}

bool GameModeManager::UseWorkshopLevelsInEndless()
{
    const WorkshopinEndlessPolicy policy = SettingsManager::Instance()->GetWorkshopInEndlessPolicy();
    return (policy == WorkshopinEndlessPolicy::OnlyWorkshop ||
            policy == WorkshopinEndlessPolicy::BothWorkshopAndNormalLevels) &&
           !IsChallenge();
}

bool GameModeManager::IsPlayingWorkshopLevel()
{
    const LevelDescription* level = levelThatMayBeOfAPlayer();
    return level && level->IsWorkshopLevel();
}

bool GameModeManager::IsPlayingWorkshopLevelInEndlessOrTwitch()
{
    const LevelDescription* level = GameVersionManager::IsConsoleBuild() ? nullptr : levelThatMayBeOfAPlayer();
    return level && level->IsLevelEditorLevel();
}

bool GameModeManager::CanSkipCurrentLevel()
{
    return !GameVersionManager::IsConsoleBuild() && (IsTwitchMode() || IsPlayingWorkshopLevelInEndlessOrTwitch()) &&
           CharacterTracker::Instance()->IsAnyPlayerAlive();
}

bool GameModeManager::IsCurrentLevelHidingTheArena()
{
    return LevelManager::Instance()->IsCurrentLevelHidingTheArena();
}

bool GameModeManager::SpawnsFromEnemyCounts() { return !LevelManager::Instance()->IsWorkshopLevel(); }

bool GameModeManager::CanSpawnEnemies()
{
    if (IsMultiplayer())
        return IsCoop() && TheSession().IsServer();
    return !IsTwitchMode() || IsPlayingWorkshopLevelInEndlessOrTwitch(); // in built-in levels, viewers do it
}

bool GameModeManager::ShouldEnemiesSpawnActive()
{
    return IsNonCoopMultiplayer() || (!GameFlowManager::Instance()->IsWaitingToSpawnClone() &&
                                      ArenaLiftManager::Instance()->GetLiftTarget() == ArenaLiftPosition::Arena);
}

bool GameModeManager::ConsciousnessTransferToKillerEnabled()
{
    return challengeHas(GameplayModifierType::TransferConsciousnessToKiller) ||
           (Is(GameMode::Story) &&
            LevelManager::Instance()->LastSpawnedLevelHasTag(LevelTags::TransferConsciousnessToKiller));
}

bool GameModeManager::UsesMultiplayerSpeedMultiplier()
{
    return challengeHas(GameplayModifierType::SwordIsGreatsword) || IsNonCoopMultiplayer();
}

bool GameModeManager::ShouldCameraLookAtPlayerKiller()
{
    return IsMultiplayerDuel() && !MultiplayerMatchManager::Instance()->IsMatchOver();
}

bool GameModeManager::ShouldCreateNameTagsForOtherPlayers()
{
    return IsMultiplayer() && !SettingsManager::Instance()->ShouldHideGameUI();
}

bool GameModeManager::UsesChallengePlaytestWinLogic()
{
    return UsesWorkshopChallengeLevels() && WorkshopChallengeManager::Instance()->IsWorkshopChallengePlaytest();
}

bool GameModeManager::UsesPlaytestRoundInfoPanel()
{
    return IsLevelPlaytest() && !CutSceneManager::Instance()->IsCapturingGameFootage;
}

} // namespace tarnwick
