#pragma once
#include "ai/EnemyType.h"
#include "ai/HumanFactSet.h"
#include "robot/body/MechBodyPartDamage.h"
#include "upgrades/UpgradeLevels.h"
#include <optional>

namespace tarnwick
{

/// How far a run has come: all that a player finds again who goes on with it another day. Names and order are those of
/// the file.
class GameData
{
public:
    /// Spare bodies.
    int NumClones = 0;
    /// Those that viewers gave.
    int NumTwitchClones = 0;
    /// Always 0; LevelIDsBeatenThisPlaythrough says it.
    int NumLevelsWon = 0;
    /// The level at which the run stands; none before the first is chosen.
    std::optional<std::string> CurentLevelID;
    std::vector<std::string> CurrentLevelSectionsVisible;
    UpgradeLevels PlayerUpgrades;
    /// The parts that carry armour.
    std::vector<MechBodyPartType> PlayerArmorParts;
    int AvailableSkillPoints = 0;
    HumanFactSet HumanFacts;
    /// In order, and as often as each was won.
    std::vector<std::string> LevelIDsBeatenThisPlaythrough;
    std::vector<std::string> LevelTemplatesBeatenThisPlaythrough;
    /// Not to be chosen again.
    std::vector<std::string> LevelIDsExcludedThisGame;
    int NumHumansInStorage = 0;
    std::vector<MechBodyPartDamage> PlayerBodyPartDamages;
    int CheerBitPool = 0;
    int NumConsciousnessTransfersLeft = 0;
    /// The bodies in which the minds of the player and his ally are, and those in which they were at the last snapshot.
    EnemyType TransferredToEnemyType = EnemyType::None;
    EnemyType AllyTransferredToEnemyType = EnemyType::None;
    EnemyType OldAllyTransferredToEnemyType = EnemyType::None;
    EnemyType OldTransferredToEnemyType = EnemyType::None;
    /// Seconds on the clock of a challenge against time; none before it has run.
    std::optional<int> TimeAttackTimeLeft;

    static void Describe(TypeOf<GameData>& type);

    /// A new run, still to be saved.
    static GameData CreateNew();
    /// Old files lack upgrades that everybody starts with now.
    void RepairAnyMissingFields(bool addAllStartUpgradesIfMissing);

    /// It differs from its file.
    bool IsDirty() const { return _isDirty; }
    void SetDirty(bool value) { _isDirty = value, _isDirtyLater &= value; }
    /// It differs in something that can wait a little.
    bool IsDirtyLater() const { return _isDirtyLater; }
    void SetDirtyLater() { _isDirtyLater = true; }

private:
    bool _isDirty = false;
    bool _isDirtyLater = false;
};

} // namespace tarnwick
