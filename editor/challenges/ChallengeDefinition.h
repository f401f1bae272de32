#pragma once
#include "core/settings/DifficultyTier.h"
#include "editor/challenges/GameplayModifierType.h"
#include "engine/world/RefValue.h"
#include "net/schema/UpgradeTypeAndLevel.h"

namespace tarnwick
{

class Object;
class Sprite;
class UpgradeDescription;

/// The rules of a challenge: which levels, with which upgrades, what is different, and when it is won.
class ChallengeDefinition
{
public:
    /// Stands in saves. That of a challenge for several players holds "Coop".
    std::string ChallengeID;
    /// Ids among the texts.
    std::string ChallengeName, ChallengeDescription;
    std::shared_ptr<Sprite> ImageSprite;
    /// Stands on the shelf once the challenge is won.
    Ref<Object> TrophyTemplate;
    /// In place of a list of its own.
    bool UseEndlessLevels = false;

    /// These can be neither bought nor held.
    std::vector<UpgradeTypeAndLevel> DisabledUpgrades;
    std::vector<UpgradeTypeAndLevel> RemovedFromStartUpgrades;
    /// The level of a `Clone` is the number of clones.
    std::vector<UpgradeTypeAndLevel> AdditionalStartUpgrades;
    /// One of them, by chance.
    std::vector<UpgradeTypeAndLevel> RandomStartUpgrade;

    /// Of an endless challenge: it is won when this tier is reached, or so many levels are won. None and 0 for unused.
    DifficultyTier VictoryOnReachedEndlessDifficulty = DifficultyTier::None;
    int VictoryOnWinningNumLevels = 0;

    std::vector<GameplayModifierType> GameplayModifiers;
    /// How often the player's mind can flee into his killer.
    int NumMindTransfers = 0;

    static void Describe(TypeOf<ChallengeDefinition>& type);

    bool HasGameplayModifier(GameplayModifierType gameplayModifier) const;
    /// Whoever needs a disabled one is disabled too.
    bool IsUpgradeDisabled(const UpgradeDescription& upgradeDescription) const;
    bool IsUpgradeDisabled(const UpgradeTypeAndLevel& upgradeTypeAndLevel) const;
    bool IsUpgradeRemovedFromStartUpgrades(const UpgradeTypeAndLevel& upgradeTypeAndLevel) const;

private:
    bool isAnyParentDisabled(const UpgradeDescription& upgradeDescription) const;
};

} // namespace tarnwick
