#pragma once
#include "flow/GameMode.h"

namespace tarnwick
{

/// The rules that differ by game mode, as questions. Nobody else tests the mode.
class GameModeManager
{
public:
    /// Before the gameplay scene the mode is None.
    static bool Is(GameMode mode);
    static bool IsOnTitleScreen() { return Is(GameMode::None); }
    static bool IsInLevelEditor() { return Is(GameMode::LevelEditor); }
    static bool IsCoop() { return Is(GameMode::EndlessCoop) || Is(GameMode::CoopChallenge); }
    static bool IsMultiplayer() { return Is(GameMode::MultiplayerDuel) || Is(GameMode::BattleRoyale) || IsCoop(); }
    static bool IsNonCoopMultiplayer() { return IsMultiplayer() && !IsCoop(); }
    static bool IsSinglePlayer() { return !IsMultiplayer(); }
    static bool TimeScaleChangesAllowed() { return !IsMultiplayer(); }
    static bool SupportsSavingPlayerDamage() { return !IsMultiplayer(); }
    /// The list of the best runs is that of the present challenge.
    static bool UsesChallengesHighScores();
    static bool UseChapter3CombatMusic();
    /// The player's mind moves into the robot that killed him.
    static bool ConsciousnessTransferToKillerEnabled();
    /// Attacks take longer or shorter than in other modes; see AttackManager::MultiplayerAttackSpeedMultiplier.
    static bool UsesMultiplayerSpeedMultiplier() { return IsNonCoopMultiplayer(); }
    /// Robots have the colours of their players, not those of their models.
    static bool UsesMultiplayerColorsToOverride() { return IsMultiplayer(); }
    static bool ShouldDetachBodyParts() { return true; }
    static bool ShouldUpdateVoxelMeshes() { return true; }
    // The player's death.
    static bool ShouldReparentCameraOnDeath() { return !IsCoop(); }
    static bool ShouldCameraLookAtPlayerKiller();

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
