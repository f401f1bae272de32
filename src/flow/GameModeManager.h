#pragma once
#include "net/schema/GameMode.h"

namespace tarnwick
{

/// All rules that differ between game modes. Each function evaluates the current state on every call. No other code
/// compares game modes.
class GameModeManager
{
public:
    /// Before the gameplay scene, the mode is None.
    static bool Is(GameMode mode);

    // The current mode.
    static bool IsOnTitleScreen() { return Is(GameMode::None); }
    static bool IsInLevelEditor() { return Is(GameMode::LevelEditor); }
    static bool IsInLevelEditorOrTakingScreenshots();
    static bool IsLevelPlaytest() { return Is(GameMode::SingleLevelPlaytest); }
    static bool IsTwitchMode() { return Is(GameMode::Twitch); }
    static bool IsChallenge() { return Is(GameMode::Challenge) || IsCoopChallenge(); }
    static bool IsCoop() { return IsEndlessCoop() || IsCoopChallenge(); }
    static bool IsCoopChallenge() { return Is(GameMode::CoopChallenge); }
    static bool IsEndlessCoop() { return Is(GameMode::EndlessCoop); }
    static bool IsMultiplayer() { return IsNonCoopMultiplayer() || IsCoop(); }
    static bool IsSinglePlayer() { return !IsMultiplayer(); }
    static bool IsNonCoopMultiplayer() { return IsMultiplayerDuel() || IsBattleRoyale(); }
    static bool IsMultiplayerDuel() { return Is(GameMode::MultiplayerDuel); }
    static bool IsBattleRoyale() { return Is(GameMode::BattleRoyale); }
    static bool IsWorkshopChallenge();
    static bool IsNonWorkshopChallenge() { return IsChallenge() && !IsWorkshopChallenge(); }
    static bool IsEndlessTransferChallenge() { return ConsciousnessTransferToKillerEnabled() && IsChallenge(); }
    static bool IsEndlessCoopInviteMatch();
    static bool IsCoopChallengeInviteMatch();
    static bool IsCoopInviteMatchOfEitherType() { return IsEndlessCoopInviteMatch() || IsCoopChallengeInviteMatch(); }
    static bool IsWaitingForCoopMatchToStart();

    // The story and its chapters.
    static bool IsStoryChapter1();
    static bool IsStoryChapter3() { return IsChapter3Or4() && !IsStoryChapter4(); }
    static bool IsStoryChapter4();
    static bool IsStoryChapter5();
    static bool IsChapter5() { return IsStoryChapter5(); }
    static bool IsChapter3Or4() { return IsStoryModeAfterChapter3() && !IsStoryChapter5(); }
    /// True from the start of chapter 3 on.
    static bool IsStoryModeAfterChapter3();
    static bool ShowLoadingScreen() { return IsChapter3Or4(); }
    static bool UsesAsyncLevelLoading() { return IsChapter3Or4() || IsChapter5(); }
    static bool ShouldSpawnTwoEscapedHumans() { return IsStoryChapter3(); }
    static bool UsesPathfinding() { return IsStoryChapter3(); }
    static bool UseChapter3CombatMusic() { return IsStoryChapter3(); }
    static bool ConsciousnessTransferToAlliesEnabled() { return IsStoryChapter3(); }
    static bool UsesJumpPadRule() { return !IsStoryChapter3(); }
    static bool ShouldActivateAIOnGameStart() { return !IsStoryChapter4(); }
    static bool ShouldRefreshChapter3MusicWhenEnemiesActiveOrDead() { return IsChapter3Or4(); }
    static bool ShouldOnlyShowCheckpointSectionsOnLoad() { return IsChapter5(); }
    static bool ShouldShowChapter4TransferMessage();
    static bool ShouldReduceSpaceCombatDifficulty();
    static bool ShouldSpaceCombatDifficultyBeInsane();
    static bool EmperorCanBeVisible();
    static bool SupportsSpaceWalks() { return Is(GameMode::Story); }
    static bool CanLevelsModifyTimeScale() { return Is(GameMode::Story); }
    static bool PlaysReturnToElevatorSpeech() { return Is(GameMode::Story); }
    static bool UsesStoryModeDifficultySettings() { return Is(GameMode::Story); }
    static bool ShowsStoryBlockedUpgrades() { return !Is(GameMode::Story); }
    static bool ShouldPersistSectionData() { return Is(GameMode::Story) && IsCurrentLevelHidingTheArena(); }
    static bool AlwaysResetSectionsOnPickNewLevel() { return !Is(GameMode::Story); }

    // Data saved for a run.
    static bool UsesStoryModeData() { return Is(GameMode::Story); }
    static bool UsesEndlessModeData() { return Is(GameMode::Endless); }
    static bool UsesTwitchModeData() { return IsTwitchMode(); }
    static bool UsesChallengeModeData() { return Is(GameMode::Challenge); }
    static bool UsesEndlessLevelEditorPlaytestGameData() { return IsLevelPlaytest(); }
    static bool ShouldCreateMultiplayerGameDataStub() { return IsMultiplayer(); }
    static bool UsesEndlessHighScores() { return Is(GameMode::Endless); }
    static bool UsesTwitchHighScores() { return IsTwitchMode(); }
    /// True if the high score list belongs to the current challenge.
    static bool UsesChallengesHighScores() { return isEndlessChallenge(); }
    static bool ShouldResetGameDataOnLoss() { return !Is(GameMode::Story) || !IsCurrentLevelHidingTheArena(); }
    static bool ResetsChallengeGameDataAfterVictory() { return !IsMultiplayer() && !isEndlessChallenge(); }
    static bool SupportsSavingPlayerDamage() { return !IsMultiplayer(); }
    static bool UsesChallengeExtraClones() { return UsesWorkshopChallengeLevels(); }
    static bool UsesSharedCoopClones() { return IsCoop(); }
    static bool SupportsAchievementTracking() { return !IsWorkshopChallenge() && !IsPlayingWorkshopLevel(); }

    // Which levels are played, and how the next one is chosen.
    static bool UsesStoryModeLevels() { return Is(GameMode::Story); }
    static bool UsesEndlessModeLevels()
    {
        return IsOnTitleScreen() || Is(GameMode::Endless) || IsEndlessCoop() || isEndlessChallenge();
    }
    static bool UsesTwitchModeLevels() { return IsTwitchMode(); }
    static bool UsesMultiplayer1v1Levels() { return IsMultiplayerDuel(); }
    static bool UsesBattleRoyaleLevels() { return IsBattleRoyale(); }
    static bool UsesWorkshopChallengeLevels() { return Is(GameMode::Challenge) && IsWorkshopChallenge(); }
    static bool UsesChallengeModeCustomLevels()
    {
        return isChallengeWithCustomLevels() && !UsesWorkshopChallengeLevels();
    }
    static bool UsesEndlessLevelEditorPlaytestLevel() { return IsLevelPlaytest(); }
    static bool GetsNextLevelBasedOnSequentialLevelID() { return Is(GameMode::Story) || isChallengeWithCustomLevels(); }
    static bool PicksLevelsRandomly() { return IsNonCoopMultiplayer() || IsOnTitleScreen(); }
    static bool PicksRandomEndlessLevelsBasedOnDifficultyTier() { return isEndlessFamily(); }
    static bool HasDifficultyTiers() { return isEndlessFamily(); }
    static bool AllowsLevelsWithNoEnemies() { return IsMultiplayer(); }
    static bool ShouldExcludeLevelsWithInfantryCommandBots() { return IsCoop() && UsesEndlessModeLevels(); }
    static bool ShouldSelectDebugCoopLevels() { return false; }
    static bool UsesWorkshopLevelsInEndlessMode();
    static bool UseWorkshopLevelsInEndless();
    static bool IsTwitchWithWorkshopSuggestions() { return IsTwitchMode() && UseWorkshopLevelsInEndless(); }
    static bool IsPlayingWorkshopLevel();
    static bool IsPlayingWorkshopLevelInEndlessOrTwitch();
    static bool CanSkipCurrentLevel();
    static bool IsCurrentLevelHidingTheArena();
    static bool SpawnsFromEnemyCounts();
    static bool LevelsHaveAWaitingRoom() { return IsBattleRoyale(); }
    static bool ShouldPickAdditionallyLoadedLightSettingsOverMainLightSettings() { return IsBattleRoyale(); }
    static bool CannotGenerateLevelObjectManifest() { return !Is(GameMode::Endless); }

    // Spawning, AI, lift and arena.
    static bool CanSpawnEnemies();
    static bool ShouldEnemiesSpawnActive();
    static bool ShouldDisableAllAIOnStart() { return IsNonCoopMultiplayer(); }
    static bool SpawnsInUpgradeRoomForFirstSpawnIfHasPoints() { return IsLevelPlaytest(); }
    static bool UsesMultiplayerSpawnPoints() { return IsMultiplayer(); }
    static bool ShouldMovingPlatformStartOnLevelSpawned() { return IsNonCoopMultiplayer(); }
    static bool ShouldAutoCloseUpgradeSpawnPoints() { return IsMultiplayerDuel(); }
    static bool ShouldPlayAntiSpawnCampDialogueForSpawnPoints() { return IsMultiplayerDuel(); }
    static bool HidesArenaArrows() { return IsMultiplayer() || IsCurrentLevelHidingTheArena(); }
    static bool ShouldStopTrackingDetachedCharacters() { return Is(GameMode::Story) || IsMultiplayer(); }
    static bool ShouldDestroyFirstPersonmoverGarbageThatIsDetached() { return !IsMultiplayer(); }
    static bool CanGarbagePushPlayerBack() { return !IsMultiplayer(); }
    static bool AllowsMountingRidableRobots() { return IsBattleRoyale(); }

    // Combat, movement and upgrades.
    /// True if the player's mind moves into the robot that killed them.
    static bool ConsciousnessTransferToKillerEnabled();
    static bool ShouldPlayerSurviveWeaponlessWithKick() { return IsNonCoopMultiplayer(); }
    static bool ShouldJumpCostEnergy() { return IsNonCoopMultiplayer(); }
    /// True if an attack that a peer sees late starts part of the way through.
    static bool ShouldCompensateForLagInAttacks() { return IsNonCoopMultiplayer(); }
    static bool ShouldRestrictWeaponSpinningToWin() { return IsNonCoopMultiplayer(); }
    static bool ShouldTrackMultiplayerKills() { return IsNonCoopMultiplayer(); }
    static bool UsesMultiplayerUpgradeCosts() { return IsNonCoopMultiplayer(); }
    /// True if attacks are slower or faster than in other modes. See AttackManager::MultiplayerAttackSpeedMultiplier.
    static bool UsesMultiplayerSpeedMultiplier();
    static bool IsUsingMultiplayerStayDownTime() { return IsMultiplayer(); }
    static bool UsesMultiplayerJetpackSpeed() { return IsMultiplayer(); }
    static bool UsesMultiplayerUpgrades() { return IsMultiplayer(); }
    /// True if robots have their players' colours instead of those of their models.
    static bool UsesMultiplayerColorsToOverride() { return IsMultiplayer(); }
    static bool UsesBattleRoyaleUpgradeCosts() { return IsBattleRoyale(); }
    static bool ShouldKillsAbsorbUpgrades() { return IsBattleRoyale(); }
    static bool ShouldGetMultiplayerPlayerStats() { return IsBattleRoyale(); }
    static bool ShouldShowPlayerListInSpectateMode() { return IsBattleRoyale(); }
    static bool ShouldHideUpgradeExitButton() { return IsBattleRoyale(); }
    static bool ShouldExitUpgradeUIOnEscPressed() { return !IsBattleRoyale(); }
    static bool ShouldApplyArmorOnSpawnAndUpgradeRefresh() { return !IsMultiplayer() || IsBattleRoyale(); }
    static bool IsUpgradeBotUsed() { return !IsNonCoopMultiplayer() && !ConsciousnessTransferToKillerEnabled(); }
    static bool UsesTeamRevival() { return IsCoop(); }
    static bool ShouldPlayCloneActivationOnControlGained() { return IsCoop(); }
    static bool ShouldReparentCameraOnDeath() { return !IsCoop(); }
    static bool ShouldCameraLookAtPlayerKiller();
    static bool ShouldCoopClientsPickChallengeID() { return IsCoopChallenge(); }
    static bool ShouldCreateNameTagsForOtherPlayers();
    static bool TimeScaleChangesAllowed() { return !IsMultiplayer(); }

    // Speeches and panels.
    static bool UsesLevelIntroSpeeches() { return true; }
    static bool UsesLevelVictorySpeeches() { return true; }
    static bool UsesLevelDefeatSpeeches() { return true; }
    static bool UsesEndlessIntroSpeech() { return Is(GameMode::Endless); }
    static bool UsesChallengeIntroSpeeches() { return isEndlessChallenge(); }
    static bool UsesEndlessLevelVictorySpeeches() { return isEndlessFamily(); }
    static bool UsesEndlessTierSpecificDefeatSpeeches() { return isEndlessFamily(); }
    static bool UsesEndlessResultScreen() { return isEndlessFamily(); }
    static bool OffersToKeepPlayingAfterChallengeComplete() { return isEndlessChallenge(); }
    static bool UsesChallengeDefeatLogic() { return IsChallenge(); }
    static bool UsesChallengeRoundInfoProgressNumbers() { return IsChallenge(); }
    static bool UsesEndlessLevelEditorPlaytestWinLogic() { return IsLevelPlaytest(); }
    static bool UsesChallengePlaytestWinLogic();
    static bool UsesChallengePlaytestRoundInfoWarning() { return UsesChallengePlaytestWinLogic(); }
    static bool UsesWorkshopChallengeCompleteScreen() { return UsesWorkshopChallengeLevels(); }
    static bool UsesPlaytestRoundInfoPanel();

    // The same in every mode.
    static bool ShouldUpdateVoxelMeshes() { return true; }
    static bool ShouldDetachBodyParts() { return true; }
    static bool AreEmotesDisabled() { return false; }

private:
    static bool isEndlessChallenge();
    static bool isChallengeWithCustomLevels();
    /// Runs that continue, tier after tier, until the player loses.
    static bool isEndlessFamily()
    {
        return Is(GameMode::Endless) || IsEndlessCoop() || IsTwitchMode() || isEndlessChallenge();
    }
};

} // namespace tarnwick
