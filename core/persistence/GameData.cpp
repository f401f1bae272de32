#include "core/persistence/GameData.h"
#include "ai/Humans.h"
#include "core/foundation/Singleton.h"
#include "flow/SpareClones.h"

namespace tarnwick
{

void GameData::Describe(TypeOf<GameData>& type)
{
    type.Field("NumClones", &GameData::NumClones);
    type.Field("NumTwitchClones", &GameData::NumTwitchClones);
    type.Field("NumLevelsWon", &GameData::NumLevelsWon);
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
}

GameData GameData::CreateNew()
{
    GameData data;
    data.NumClones = Neighbour<SpareClones>().GetNumStartingClones();
    data.PlayerUpgrades = Neighbour<UpgradeDefinitions>().CreateDefaultPlayerUpgrades();
    data.HumanFacts = Neighbour<Humans>().GetRandomFactSet();
    data.SetDirty(true);
    return data;
}

void GameData::RepairAnyMissingFields(bool addAllStartUpgradesIfMissing)
{
    if (addAllStartUpgradesIfMissing)
        Neighbour<UpgradeDefinitions>().AddStartUpgradesIfMissing(PlayerUpgrades);
}

} // namespace tarnwick
