#pragma once
#include "core/foundation/Singleton.h"
#include "flow/records/GameData.h"
#include "flow/records/HighScoreData.h"

namespace tarnwick
{

class ArmorPiece;

/// Keeps how far the player's runs have come: one for the story, the endless mode, games with viewers and each
/// challenge. Questions and changes concern the run of the present game mode; a changed one is written once in
/// a frame, however much has changed. Runs of other modes, and what happens on the title screen, are never written.
/// Nothing is lost when the scene ends or the system puts the program to sleep.
class GameDataManager : public Singleton<GameDataManager>
{
public:
    void Initialize();
    void SetDirty() { current().SetDirty(true); }
    /// For wounds, which come frame after frame in a fight: they are written once it pauses, or with another change.
    void SetDirtyLater();

    // Spare bodies.
    int GetNumClones() const { return current().NumClones; }
    void SetNumClones(int numClones) { set(&GameData::NumClones, numClones); }
    void IncreaseNumClones(int amount) { SetNumClones(GetNumClones() + amount); }
    int GetNumberOfClonesSpawnedByTwitchAudience() const { return current().NumTwitchClones; }
    void SetTwitchNumClones(int numClones) { set(&GameData::NumTwitchClones, numClones); }
    void IncreaseNumTwitchClones(int amount) { SetTwitchNumClones(current().NumTwitchClones + amount); }

    // Levels.
    /// Empty for none.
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
    /// Of the story's run, whatever is being played.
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
    /// The run's own: say SetDirty after a change.
    UpgradeLevels& GetPlayerUpgradeDictionary() { return current().PlayerUpgrades; }
    void SetUpgradeDictironary(const UpgradeLevels& upgrades) { set(&GameData::PlayerUpgrades, upgrades); }
    void SetUpgradeLevel(UpgradeType upgradeType, int level);
    /// Those that everybody starts with, and their armour.
    void ResetPlayerUpgrades();
    int GetAvailableSkillPoints() const { return current().AvailableSkillPoints; }
    /// "AvailableSkillPointsChanged" follows.
    void SetAvailableSkillPoints(int skillPoints);
    /// The run's own: say SetDirty after a change.
    std::vector<MechBodyPartType>& GetPlayerArmorList() { return current().PlayerArmorParts; }
    void ClearPlayerArmorData() { set(&GameData::PlayerArmorParts, {}); }
    void RemovePlayerArmorIfPresent(MechBodyPartType bodyPartType);
    /// What the player wears now.
    void UpdatePlayerArmorData(const std::vector<ArmorPiece*>& armorPieces);
    void AddArmorToPlayerIfHasUpgrade();

    // Humans.
    HumanFactSet& GetHumanFacts() { return current().HumanFacts; }
    /// "HumanFactsGenerated" follows.
    void SetHumanFacts(const HumanFactSet& humanFacts);
    // These changes are written together with the next other one.
    int GetNumHumansInStorage() const { return current().NumHumansInStorage; }
    void IncreaseNumHumansInStorage(int amount) { current().NumHumansInStorage += amount; }
    void ResetHumansInStorage() { current().NumHumansInStorage = 0; }

    // Wounds; see DamageSerializationManager.
    std::vector<MechBodyPartDamage>& GetPlayerBodyPartDamages() { return current().PlayerBodyPartDamages; }
    void SetPlayerBodyPartDamages(const std::vector<MechBodyPartDamage>& damages)
    {
        set(&GameData::PlayerBodyPartDamages, damages);
    }
    void ClearPlayerDamageData() { set(&GameData::PlayerBodyPartDamages, {}); }

    int GetTwitchCheerPoolBits() const { return current().CheerBitPool; }
    void SetTwitchCheerPoolBits(int bits) { set(&GameData::CheerBitPool, bits); }

    // Minds that change bodies. "ConsciousnessTransfersLeftChanged" follows a change of the number.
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
    /// It changes all the time in a fight, and so is written later.
    void SetTimeAttackTimeLeft(std::optional<int> seconds);

    // Runs that begin.
    /// For trying out a level: with the skill points that a player has who gets there.
    void CreateSingleLevelTemporaryGameData();
    void EnsureChallengeDataHasFiles(const std::string& challengeID);
    /// Makes it the current one. The game mode is a challenge already.
    void IntializeChallengeData(const std::string& challengeID);
    void TryResetNumTransfersToTransferChallengeStart();
    /// Gives old runs the sword, which everybody has now. Once, when all managers are there.
    void RepairAnyMissingFields();

    // The best runs, of the endless mode, of games with viewers and of each endless challenge.
    /// The best first. Null, and an error, in modes without.
    HighScoreList* GetHighScores();
    /// Adds the present run to the list, if the mode has one, and gives back the list's own entry.
    std::shared_ptr<HighScoreData> SaveCurrentEndlessOrTwitchDataAsHighScore();
    void SaveHighScoreDataWithoutModifyingIt();

    void OnStarted() override;
    void OnFrame() override;
    /// The scene may end in the frame of a change; the store is still there at this moment.
    void OnDisabled() override { saveAll(); }

private:
    struct HighScores
    {
        HighScoreList* List = nullptr;
        std::string File;
    };

    /// Null for a challenge before it is chosen.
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
    double _writeLaterAt = 0; // unscaled time
};

} // namespace tarnwick
