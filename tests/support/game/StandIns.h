#pragma once
#include "editor/ChallengeManager.h"
#include "editor/WorkshopLevelManager.h"
#include "flow/records/GameDataManager.h"
#include "match/MultiplayerDamageManager.h"

namespace tarnwick
{

// Answers in place of operations that are still to be written, so that their callers can be tested today. They are
// virtual for this alone: whoever writes one takes its stand-in away, and lets the tests use the real thing.

struct StandInChallenges : ChallengeManager
{
    bool IsEndless = false;
    GameplayModifierType Modifier = GameplayModifierType::None;
    bool IsChallengeEndless(const std::string&) const override { return IsEndless; }
    bool IsCurrentChallengeEndless() const override { return IsEndless; }
    bool HasGameplayModifier(GameplayModifierType modifier) const override { return modifier == Modifier; }
    int GetNumStartMindTransfersForCurrentChallenge() const override { return 7; }
};

struct StandInWorkshop : WorkshopLevelManager
{
    LevelList Levels{std::make_shared<LevelDescription>(LevelDescription{.DifficultyTier = DifficultyTier::Gold})};
    const LevelList& GetLevelsForPlaytest() const override { return Levels; }
};

struct StandInDamage : MultiplayerDamageManager
{
    bool FriendlyFire = false;
    bool IsFriendlyFireEnalbed() const override { return FriendlyFire; }
    bool CanCalculateDamage(bool, bool, bool, bool, bool isServer) const override { return isServer; }
};

} // namespace tarnwick
