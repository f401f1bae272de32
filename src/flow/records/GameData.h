#pragma once
#include "ai/EnemyType.h"
#include "ai/HumanFactSet.h"
#include "robot/body/MechBodyPartDamage.h"
#include "upgrades/UpgradeLevels.h"
#include <optional>

namespace tarnwick
{

/// The saved state of a run: everything that a player gets back when continuing later. The names and their order are
/// those of the file.
class GameData
{
public:
    /// The number of clones.
    int NumClones = 0;
    /// The number of clones given by viewers.
    int NumTwitchClones = 0;
    /// Always 0. Use LevelIDsBeatenThisPlaythrough instead.
    int NumLevelsWon = 0;
    /// The run's current level. Not set until the first one is chosen.
    std::optional<std::string> CurentLevelID;
    std::vector<std::string> CurrentLevelSectionsVisible;
    UpgradeLevels PlayerUpgrades;
    /// The body parts that have armour.
    std::vector<MechBodyPartType> PlayerArmorParts;
    int AvailableSkillPoints = 0;
    HumanFactSet HumanFacts;
    /// In order, with one entry for each win.
    std::vector<std::string> LevelIDsBeatenThisPlaythrough;
    std::vector<std::string> LevelTemplatesBeatenThisPlaythrough;
    /// Levels that must not be chosen again.
    std::vector<std::string> LevelIDsExcludedThisGame;
    int NumHumansInStorage = 0;
    std::vector<MechBodyPartDamage> PlayerBodyPartDamages;
    int CheerBitPool = 0;
    int NumConsciousnessTransfersLeft = 0;
    /// The types of the bodies that contain the minds of the player and their ally, now and at the last snapshot.
    EnemyType TransferredToEnemyType = EnemyType::None;
    EnemyType AllyTransferredToEnemyType = EnemyType::None;
    EnemyType OldAllyTransferredToEnemyType = EnemyType::None;
    EnemyType OldTransferredToEnemyType = EnemyType::None;
    /// Seconds left in a time attack challenge. Not set until the clock has run.
    std::optional<int> TimeAttackTimeLeft;

    static void Describe(TypeOf<GameData>& type);

    /// Creates a new run, which has yet to be saved.
    static GameData CreateNew();
    /// Adds upgrades that are missing in old files because everyone now starts with them.
    void RepairAnyMissingFields(bool addAllStartUpgradesIfMissing);

    /// True if the data differs from its file.
    bool IsDirty() const { return _isDirty; }
    void SetDirty(bool value) { _isDirty = value, _isDirtyLater &= value; }
    /// True if the data has changes that can be written a little later.
    bool IsDirtyLater() const { return _isDirtyLater; }
    void SetDirtyLater() { _isDirtyLater = true; }

private:
    bool _isDirty = false;
    bool _isDirtyLater = false;
};

} // namespace tarnwick
