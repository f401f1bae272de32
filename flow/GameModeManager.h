#pragma once
#include "core/foundation/Singleton.h"
#include "core/persistence/StoryProgress.h"
#include "editor/Challenges.h"
#include "flow/PlayedLevel.h"
#include "flow/RunningGame.h"

namespace tarnwick
{

/// The rules that differ by game mode, as questions. All folders ask them, so they stand in this header alone and need
/// nothing but what Neighbours answer.
class GameModeManager
{
public:
    static bool Is(GameMode mode) { return Neighbour<RunningGame>().CurrentGameMode() == mode; }
    static bool IsOnTitleScreen() { return Is(GameMode::None); }
    static bool IsInLevelEditor() { return Is(GameMode::LevelEditor); }
    static bool IsCoop() { return Is(GameMode::EndlessCoop) || Is(GameMode::CoopChallenge); }
    static bool IsMultiplayer() { return Is(GameMode::MultiplayerDuel) || Is(GameMode::BattleRoyale) || IsCoop(); }
    static bool IsNonCoopMultiplayer() { return IsMultiplayer() && !IsCoop(); }
    static bool IsSinglePlayer() { return !IsMultiplayer(); }
    static bool TimeScaleChangesAllowed() { return !IsMultiplayer(); }
    static bool SupportsSavingPlayerDamage() { return !IsMultiplayer(); }
    /// The list of the best runs is that of the present challenge.
    static bool UsesChallengesHighScores()
    {
        return Is(GameMode::Challenge) && Neighbour<Challenges>().IsCurrentChallengeEndless();
    }
    static bool UseChapter3CombatMusic()
    {
        const MetagameProgress progress = Neighbour<StoryProgress>().GetProgress();
        return Is(GameMode::Story) && progress >= MetagameProgress::P5_DestroyedAlphaCentauri &&
               progress < MetagameProgress::P7_CompletedTowerAssault;
    }
    /// The player's mind moves into the robot that killed him.
    static bool ConsciousnessTransferToKillerEnabled()
    {
        return Is(GameMode::Challenge)
                   ? Neighbour<Challenges>().CurrentChallengeTransfersConsciousnessToKiller()
                   : Is(GameMode::Story) &&
                         Neighbour<PlayedLevel>().LastSpawnedLevelHasTag(LevelTags::TransferConsciousnessToKiller);
    }
    /// Attacks take longer or shorter than in other modes; see AttackManager::MultiplayerAttackSpeedMultiplier.
    static bool UsesMultiplayerSpeedMultiplier() { return IsNonCoopMultiplayer(); }
    /// Robots have the colours of their players, not those of their models.
    static bool UsesMultiplayerColorsToOverride() { return IsMultiplayer(); }
    static bool ShouldDetachBodyParts() { return true; }
    static bool ShouldUpdateVoxelMeshes() { return true; }
    // The player's death.
    static bool ShouldReparentCameraOnDeath() { return !IsCoop(); }
    static bool ShouldCameraLookAtPlayerKiller()
    {
        return Is(GameMode::MultiplayerDuel) && !Neighbour<RunningGame>().IsMatchSettled();
    }

    // Robots.
    static bool ShouldDisableAllAIOnStart() { return IsNonCoopMultiplayer(); }
    static bool ShouldStopTrackingDetachedCharacters() { return Is(GameMode::Story) || IsMultiplayer(); }
    static bool UsesMultiplayerSpawnPoints() { return IsMultiplayer(); }
    static bool ShouldPlayCloneActivationOnControlGained() { return IsCoop(); }
    static bool ShouldJumpCostEnergy() { return IsNonCoopMultiplayer(); }
    /// An attack that is seen late begins where it already is.
    static bool ShouldCompensateForLagInAttacks() { return IsNonCoopMultiplayer(); }
    static bool ShouldRestrictWeaponSpinningToWin() { return IsNonCoopMultiplayer(); }
    static bool ShouldApplyArmorOnSpawnAndUpgradeRefresh() { return !IsMultiplayer() || Is(GameMode::BattleRoyale); }
};

} // namespace tarnwick
