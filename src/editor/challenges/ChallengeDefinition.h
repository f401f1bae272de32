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

/// The rules of a challenge: its levels, the upgrades, the gameplay modifiers, and the conditions for winning.
class ChallengeDefinition
{
public:
    /// Stored in saves. The id of a co-op challenge contains "Coop".
    std::string ChallengeID;
    /// Text ids.
    std::string ChallengeName, ChallengeDescription;
    std::shared_ptr<Sprite> ImageSprite;
    /// Appears on the shelf once the challenge has been won.
    Ref<Object> TrophyTemplate;
    /// If true, the levels come from the endless mode instead of a list.
    bool UseEndlessLevels = false;

    /// Upgrades that players can neither buy nor have.
    std::vector<UpgradeTypeAndLevel> DisabledUpgrades;
    std::vector<UpgradeTypeAndLevel> RemovedFromStartUpgrades;
    /// For `Clone`, the level is the number of clones.
    std::vector<UpgradeTypeAndLevel> AdditionalStartUpgrades;
    /// One of these is chosen at random.
    std::vector<UpgradeTypeAndLevel> RandomStartUpgrade;

    /// For endless challenges: the challenge is won when this tier is reached, or when this many levels have been won.
    /// None and 0 mean unused.
    DifficultyTier VictoryOnReachedEndlessDifficulty = DifficultyTier::None;
    int VictoryOnWinningNumLevels = 0;

    std::vector<GameplayModifierType> GameplayModifiers;
    /// How often the player can transfer into the robot that killed them.
    int NumMindTransfers = 0;

    static void Describe(TypeOf<ChallengeDefinition>& type);

    bool HasGameplayModifier(GameplayModifierType gameplayModifier) const;
    /// Also true if an upgrade that it requires is disabled. In some challenges it depends on the player's other
    /// upgrades, and on those of their friends. An empty id stands for the local player.
    bool IsUpgradeDisabled(const UpgradeDescription& upgradeDescription, const std::string& playFabID = {}) const;
    bool IsUpgradeDisabled(const UpgradeTypeAndLevel& upgradeTypeAndLevel, const std::string& playFabID = {}) const;
    bool IsUpgradeRemovedFromStartUpgrades(const UpgradeTypeAndLevel& upgradeTypeAndLevel) const;

private:
    bool isAnyParentDisabled(const UpgradeDescription& upgradeDescription, const std::string& playFabID) const;
};

} // namespace tarnwick
