#pragma once
#include "core/foundation/Singleton.h"
#include "flow/records/GameData.h"
#include "flow/records/HighScoreData.h"

namespace tarnwick
{

class ArmorPiece;

/// Stores the progress of the player's runs: one each for the story, the endless mode, games with viewers and every
/// challenge. All functions use the run of the current game mode. A changed run is written at most once per frame. The
/// runs of other modes and of the title screen are never written. Changes are also saved when the scene ends or the
/// system suspends the program.
class GameDataManager : public Singleton<GameDataManager>
{
public:
    void Initialize();
    void SetDirty() { current().SetDirty(true); }
    /// For damage, which can change every frame during a fight. It is written when the changes pause, or together with
    /// another change.
    void SetDirtyLater();

    // Clones.
    int GetNumClones() const { return current().NumClones; }
    void SetNumClones(int numClones) { set(&GameData::NumClones, numClones); }
    void IncreaseNumClones(int amount) { SetNumClones(GetNumClones() + amount); }
    int GetNumberOfClonesSpawnedByTwitchAudience() const { return current().NumTwitchClones; }
    void SetTwitchNumClones(int numClones) { set(&GameData::NumTwitchClones, numClones); }
    void IncreaseNumTwitchClones(int amount) { SetTwitchNumClones(current().NumTwitchClones + amount); }

    // Levels.
    /// Returns an empty text if there is none.
    std::string GetCurrentLevelID() const;
    void SetCurrentLevelID(const std::string& levelID) { set(&GameData::CurentLevelID, levelID); }
    void ResetCurrentLevelID() { set(&GameData::CurentLevelID, std::nullopt); }
    void MarkCurrentLevelAsWon();
    void MarkLevelAsExcluded(const std::string& levelID);
    void MarkCurrentLevelAsExcluded() { MarkLevelAsExcluded(GetCurrentLevelID()); }
    bool IsLevelExcluded(const std::string& levelID) const;
    void ClearLevelsWon();
    bool HasPlayedLevel(const std::string& levelID) const { return GetNumTimesPlayedLevel(levelID) > 0; }
    int GetNumberOfLevelsWon() const;
    /// For the story's run, whatever the current game mode is.
    int GetNumberOfStoryLevelsWon() const;
    int GetCurrentNumEndlessModeLevelsDefeated() const;
    int GetNumTimesPlayedLevel(const std::string& levelID) const;
    int GetNumTimesPlayedLevelTemplate(const std::string& templateName) const;
    const std::vector<std::string>& GetSectionsVisible() const { return current().CurrentLevelSectionsVisible; }
    void SetSectionsVisible(const std::vector<std::string>& sections)
    {
        set(&GameData::CurrentLevelSectionsVisible, sections);
    }
    void ResetSectionsVisible() { SetSectionsVisible({}); }

    // Upgrades and armour.
    /// Returns the run's own record. Call SetDirty after changing it.
    UpgradeLevels& GetPlayerUpgradeDictionary() { return current().PlayerUpgrades; }
    void SetUpgradeDictironary(const UpgradeLevels& upgrades) { set(&GameData::PlayerUpgrades, upgrades); }
    void SetUpgradeLevel(UpgradeType upgradeType, int level);
    /// Resets to the upgrades that everyone starts with, and their armour.
    void ResetPlayerUpgrades();
    int GetAvailableSkillPoints() const { return current().AvailableSkillPoints; }
    /// Dispatches "AvailableSkillPointsChanged".
    void SetAvailableSkillPoints(int skillPoints);
    /// Returns the run's own list. Call SetDirty after changing it.
    std::vector<MechBodyPartType>& GetPlayerArmorList() { return current().PlayerArmorParts; }
    void ClearPlayerArmorData() { set(&GameData::PlayerArmorParts, {}); }
    void RemovePlayerArmorIfPresent(MechBodyPartType bodyPartType);
    /// Stores the armour that the player is wearing now.
    void UpdatePlayerArmorData(const std::vector<ArmorPiece*>& armorPieces);
    void AddArmorToPlayerIfHasUpgrade();

    // Humans.
    HumanFactSet& GetHumanFacts() { return current().HumanFacts; }
    /// Dispatches "HumanFactsGenerated".
    void SetHumanFacts(const HumanFactSet& humanFacts);
    // These changes are only written together with the next other change.
    int GetNumHumansInStorage() const { return current().NumHumansInStorage; }
    void IncreaseNumHumansInStorage(int amount) { current().NumHumansInStorage += amount; }
    void ResetHumansInStorage() { current().NumHumansInStorage = 0; }

    // Damage; see DamageSerializationManager.
    std::vector<MechBodyPartDamage>& GetPlayerBodyPartDamages() { return current().PlayerBodyPartDamages; }
    void SetPlayerBodyPartDamages(const std::vector<MechBodyPartDamage>& damages)
    {
        set(&GameData::PlayerBodyPartDamages, damages);
    }
    void ClearPlayerDamageData() { set(&GameData::PlayerBodyPartDamages, {}); }

    int GetTwitchCheerPoolBits() const { return current().CheerBitPool; }
    void SetTwitchCheerPoolBits(int bits) { set(&GameData::CheerBitPool, bits); }

    // Mind transfers. Changing their number dispatches "ConsciousnessTransfersLeftChanged".
    int GetNumConsciousnessTransfersLeft() const { return current().NumConsciousnessTransfersLeft; }
    void SetNumConsciousnessTransfersLeft(int value);
    void IncreaseConsciousnessTransfers(int amount)
    {
        SetNumConsciousnessTransfersLeft(GetNumConsciousnessTransfersLeft() + amount);
    }
    EnemyType GetTransferredToEnemyType() const { return current().TransferredToEnemyType; }
    void SetEnemyTypeOfTransferTarget(EnemyType enemyType) { set(&GameData::TransferredToEnemyType, enemyType); }
    EnemyType GetAllyTransferredToEnemyType() const { return current().AllyTransferredToEnemyType; }
    void SetAllyEnemyTypeOfTransferTarget(EnemyType enemyType)
    {
        set(&GameData::AllyTransferredToEnemyType, enemyType);
    }
    void SaveMindTransferTypeSnapshot();
    void RestoreMindTransferTypeSnapshot();

    std::optional<int> GetTimeAttackTimeLeft() const { return current().TimeAttackTimeLeft; }
    /// Written later, because the time changes constantly during a fight.
    void SetTimeAttackTimeLeft(std::optional<int> seconds);

    // New runs.
    /// For testing a single level. The player gets as many skill points as they would have on reaching it.
    void CreateSingleLevelTemporaryGameData();
    void EnsureChallengeDataHasFiles(const std::string& challengeID);
    /// Loads the run of this challenge and makes it the current one. The game mode must already be a challenge.
    void IntializeChallengeData(const std::string& challengeID);
    void TryResetNumTransfersToTransferChallengeStart();
    /// Gives old runs the sword, which everyone now has. Called once, when all managers have started.
    void RepairAnyMissingFields();

    // High scores of the endless mode, of games with viewers and of each endless challenge.
    /// Sorted with the best run first. Returns null and logs an error in modes without high scores.
    HighScoreList* GetHighScores();
    /// Adds the current run to the high scores if the mode has any, and returns the new entry.
    std::shared_ptr<HighScoreData> SaveCurrentEndlessOrTwitchDataAsHighScore();
    void SaveHighScoreDataWithoutModifyingIt();

    void OnStarted() override;
    void OnFrame() override;
    /// Saves here because the scene may end in the same frame as a change, and the DataRepository still exists at this
    /// point.
    void OnDisabled() override { saveAll(); }

private:
    struct HighScores
    {
        HighScoreList* List = nullptr;
        std::string File;
    };

    /// Returns null in a challenge mode until the challenge has been chosen.
    const GameData* currentIfAny() const;
    const GameData& current() const;
    GameData& current() { return const_cast<GameData&>(std::as_const(*this).current()); }
    template <class T>
    void set(T GameData::*field, const std::type_identity_t<T>& value)
    {
        current().*field = value;
        SetDirty();
    }
    void save(bool withLater);
    void saveAll() { save(true); }
    HighScores highScores();

    GameData _tempTitleScreenData, _storyModeData, _singleLevelPlaytestData, _endlessModeData, _twitchModeData;
    std::optional<GameData> _currentChallengeData;
    GameData _multiplayerGameData;
    HighScoreList _endlessHighScores, _twitchHighScores, _currentChallengeModeHighScores;
    std::string _currentChallengeID;
    double _writeLaterAt = 0; // in unscaled time
};

} // namespace tarnwick
