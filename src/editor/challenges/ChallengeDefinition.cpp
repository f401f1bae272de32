#include "editor/challenges/ChallengeDefinition.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/ui/Sprite.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "online/MultiplayerLoginManager.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
bool isAmong(const std::vector<UpgradeTypeAndLevel>& upgrades, const UpgradeDescription& wanted)
{
    return std::ranges::any_of(upgrades, [&](const auto& one) { return UpgradeManager::UpgradesMatch(one, wanted); });
}

/// For challenges in which each player may have only one weapon: true if the player has another one, or if somebody
/// else has this one. The server checks it again for each order, because two players can order the same weapon at the
/// same time.
bool isWeaponTaken(UpgradeType weapon, const std::string& playFabID)
{
    const ChallengeManager& challenges = *ChallengeManager::Instance();
    const std::string buyer = playFabID.empty() ? MultiplayerLoginManager::Instance()->GetLocalPlayFabID() : playFabID;
    if (buyer.empty() || !challenges.HasGameplayModifier(GameplayModifierType::OneWeaponPerPlayer) ||
        !GameModeManager::IsMultiplayer() || !challenges.IsUpgradeAWeapon(weapon))
        return false;
    const auto has = [&](UpgradeType one) { return UpgradeManager::Instance()->GetPlayerUpgradeLevel(one, buyer) > 0; };
    return (!has(weapon) && std::ranges::any_of(challenges.UpgradesThatCountAsWeapons, has)) ||
           MultiplayerPlayerInfoManager::Instance()->HasAnyoneElseUpgrade(buyer, weapon);
}
} // namespace

void ChallengeDefinition::Describe(TypeOf<ChallengeDefinition>& type)
{
    using C = ChallengeDefinition;
    type.Field("ChallengeID", &C::ChallengeID);
    type.Field("ChallengeName", &C::ChallengeName);
    type.Field("ChallengeDescription", &C::ChallengeDescription);
    type.Field("ImageSprite", &C::ImageSprite);
    type.Field("TrophyTemplate", &C::TrophyTemplate);
    type.Field("UseEndlessLevels", &C::UseEndlessLevels);
    type.Field("DisabledUpgrades", &C::DisabledUpgrades);
    type.Field("RemovedFromStartUpgrades", &C::RemovedFromStartUpgrades);
    type.Field("AdditionalStartUpgrades", &C::AdditionalStartUpgrades);
    type.Field("RandomStartUpgrade", &C::RandomStartUpgrade);
    type.Field("VictoryOnReachedEndlessDifficulty", &C::VictoryOnReachedEndlessDifficulty);
    type.Field("VictoryOnWinningNumLevels", &C::VictoryOnWinningNumLevels).AtLeast(0);
    type.Field("GameplayModifiers", &C::GameplayModifiers);
    type.Field("NumMindTransfers", &C::NumMindTransfers).AtLeast(0);
}

bool ChallengeDefinition::HasGameplayModifier(GameplayModifierType gameplayModifier) const
{
    return std::ranges::find(GameplayModifiers, gameplayModifier) != GameplayModifiers.end();
}

bool ChallengeDefinition::IsUpgradeDisabled(const UpgradeDescription& upgradeDescription,
                                            const std::string& playFabID) const
{
    return isAmong(DisabledUpgrades, upgradeDescription) || isWeaponTaken(upgradeDescription.UpgradeType, playFabID) ||
           isAnyParentDisabled(upgradeDescription, playFabID);
}

bool ChallengeDefinition::IsUpgradeDisabled(const UpgradeTypeAndLevel& upgradeTypeAndLevel,
                                            const std::string& playFabID) const
{
    const UpgradeDescription* upgrade =
        UpgradeManager::Instance()->GetUpgrade(upgradeTypeAndLevel.UpgradeType, upgradeTypeAndLevel.Level);
    return upgrade && IsUpgradeDisabled(*upgrade, playFabID);
}

bool ChallengeDefinition::IsUpgradeRemovedFromStartUpgrades(const UpgradeTypeAndLevel& upgradeTypeAndLevel) const
{
    const UpgradeDescription* upgrade =
        UpgradeManager::Instance()->GetUpgrade(upgradeTypeAndLevel.UpgradeType, upgradeTypeAndLevel.Level);
    return upgrade && isAmong(RemovedFromStartUpgrades, *upgrade);
}

bool ChallengeDefinition::isAnyParentDisabled(const UpgradeDescription& upgradeDescription,
                                              const std::string& playFabID) const
{
    return (upgradeDescription.Requirement && IsUpgradeDisabled(*upgradeDescription.Requirement, playFabID)) ||
           (upgradeDescription.Requirement2 && IsUpgradeDisabled(*upgradeDescription.Requirement2, playFabID));
}

} // namespace tarnwick
