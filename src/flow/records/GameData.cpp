/*
 * Determines which fields of a run go into its file, sets up new runs and completes old ones. The
 * two dirty flags are not described, so they exist only in memory. CreateNew takes the clones,
 * upgrades and human facts from their managers, which therefore have to exist first, and leaves
 * the other fields at their defaults.
 */
#include "flow/records/GameData.h"
#include "ai/HumanFactsManager.h"
#include "flow/CloneManager.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void GameData::Describe(TypeOf<GameData>& type)
{
    type.Field("NumClones", &GameData::NumClones);
    type.Field("NumTwitchClones", &GameData::NumTwitchClones);
    type.Field("NumLevelsWon", &GameData::NumLevelsWon);
    // Spelled as in the file. Under another name, the level of a saved run would not be found.
    type.Field("CurentLevelID", &GameData::CurentLevelID);
    type.Field("CurrentLevelSectionsVisible", &GameData::CurrentLevelSectionsVisible);
    type.Field("PlayerUpgrades", &GameData::PlayerUpgrades);
    type.Field("PlayerArmorParts", &GameData::PlayerArmorParts);
    type.Field("AvailableSkillPoints", &GameData::AvailableSkillPoints);
    type.Field("HumanFacts", &GameData::HumanFacts);
    type.Field("LevelIDsBeatenThisPlaythrough", &GameData::LevelIDsBeatenThisPlaythrough);
    type.Field("LevelTemplatesBeatenThisPlaythrough", &GameData::LevelTemplatesBeatenThisPlaythrough);
    type.Field("LevelIDsExcludedThisGame", &GameData::LevelIDsExcludedThisGame);
    type.Field("NumHumansInStorage", &GameData::NumHumansInStorage);
    type.Field("PlayerBodyPartDamages", &GameData::PlayerBodyPartDamages);
    type.Field("CheerBitPool", &GameData::CheerBitPool);
    type.Field("NumConsciousnessTransfersLeft", &GameData::NumConsciousnessTransfersLeft);
    type.Field("TransferredToEnemyType", &GameData::TransferredToEnemyType);
    type.Field("AllyTransferredToEnemyType", &GameData::AllyTransferredToEnemyType);
    type.Field("OldAllyTransferredToEnemyType", &GameData::OldAllyTransferredToEnemyType);
    type.Field("OldTransferredToEnemyType", &GameData::OldTransferredToEnemyType);
    type.Field("TimeAttackTimeLeft", &GameData::TimeAttackTimeLeft);
}

GameData GameData::CreateNew()
{
    GameData data;
    data.NumClones = CloneManager::Instance()->GetNumStartingClones();
    data.PlayerUpgrades = UpgradeManager::Instance()->CreateDefaultPlayerUpgrades();
    data.HumanFacts = HumanFactsManager::Instance()->GetRandomFactSet();
    // Without this mark, the new run would not be written until something in it changed.
    data.SetDirty(true);
    return data;
}

void GameData::RepairAnyMissingFields(bool addAllStartUpgradesIfMissing)
{
    // This does not mark the run as dirty. The additions reach the file with the next change, or
    // are made again at the next load.
    if (addAllStartUpgradesIfMissing)
        UpgradeManager::Instance()->AddStartUpgradesIfMissing(PlayerUpgrades);
}

} // namespace tarnwick
