#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyLevel.h"
#include "flow/records/EscapedHumanData.h"
#include "flow/records/MetagameProgress.h"
#include "net/schema/GameMode.h"
#include <optional>

namespace tarnwick
{

/// Keeps how far the story has come, and what it remembers from run to run: who got away, where the player died last,
/// and how hard the present chapter was at its easiest. Every change is saved at once.
class MetagameProgressManager : public Singleton<MetagameProgressManager>
{
public:
    /// Names and order are those of the file.
    class MetagameData
    {
    public:
        MetagameProgress CurrentProgress = MetagameProgress::P0_None;
        MetagameProgress HighestProgressReached = MetagameProgress::P0_None;
        /// Of old versions, which knew nothing else of them.
        int NumHumansEscaped = 0;
        bool HasBeatenFirstLevelOnce = false;
        std::string LastLevelDiedOn;
        GameMode LastGameModeDiedOn = GameMode::None;
        EscapedHumanData FirstEscapedHumansData, SecondEscapedHumansData;
        DifficultyLevel MinDifficultyLevelForChapter = DifficultyLevel::Normal;
        std::optional<std::string> DifficultyLastMeasuredForLevelID;

        static void Describe(TypeOf<MetagameData>& type);
    };

    /// How often minds can change bodies in a run that begins with chapter 4.
    int StartTransfersInChapter4 = 0;

    static void Describe(TypeOf<MetagameProgressManager>& type);
    void Initialize();

    MetagameProgress GetProgress() const { return _data.CurrentProgress; }
    bool CurrentProgressHasReached(MetagameProgress progress) const { return _data.CurrentProgress >= progress; }
    bool CurrentProgressEquals(MetagameProgress progress) const { return _data.CurrentProgress == progress; }
    /// Ever, whatever chapter is played again now.
    bool HighestProgressReached(MetagameProgress progress) const { return _data.HighestProgressReached >= progress; }
    /// "CurrentMetagameProgressChanged" follows.
    void SetProgress(MetagameProgress progress);
    /// "MetagameDataReset" follows as well.
    void ResetProgress();
    // To play a chapter again.
    void ResetToChapter1() { resetTo(MetagameProgress::P0_None); }
    void ResetToChapter2() { resetTo(MetagameProgress::P2_FirstHumanEscaped); }
    void ResetToChapter3() { resetTo(MetagameProgress::P5_DestroyedAlphaCentauri); }
    void ResetToChapter4() { resetTo(MetagameProgress::P7_CompletedTowerAssault); }
    void ResetToChapter5() { resetTo(MetagameProgress::P10_ConqueredBattlecruiser); }
    bool HasBeatChapter1() const { return HighestProgressReached(MetagameProgress::P2_FirstHumanEscaped); }
    bool HasBeatChapter2() const { return HighestProgressReached(MetagameProgress::P5_DestroyedAlphaCentauri); }
    bool HasBeatChapter3() const { return HighestProgressReached(MetagameProgress::P7_CompletedTowerAssault); }
    bool HasBeatChapter4() const { return HighestProgressReached(MetagameProgress::P10_ConqueredBattlecruiser); }
    bool HasBeatChapter5() const { return HighestProgressReached(MetagameProgress::P12_DefeatedStoryMode); }

    bool HasBeatenFirstLevelOnce() const { return _data.HasBeatenFirstLevelOnce; }
    void SetLastLevelAndGameModeDiedOn(const std::string& levelID, GameMode gameMode);
    std::string GetLastLevelDiedOn() const { return _data.LastLevelDiedOn; }
    GameMode GetLastGameModeDiedOn() const { return _data.LastGameModeDiedOn; }

    // Those who got away. The present run is copied to them, and back.
    void SaveFirstEscapedHumanData() { saveEscaped(_data.FirstEscapedHumansData); }
    void SaveSecondEscapedHumanData() { saveEscaped(_data.SecondEscapedHumansData); }
    const EscapedHumanData& GetFirstEscapedHumanData() const { return _data.FirstEscapedHumansData; }
    const EscapedHumanData& GetSecondEscapedHumanData() const { return _data.SecondEscapedHumansData; }
    const UpgradeLevels& GetUpgradesForFirstEscapedHuman() const { return _data.FirstEscapedHumansData.Upgrades; }
    const UpgradeLevels& GetUpgradesForSecondEscapedHuman() const { return _data.SecondEscapedHumansData.Upgrades; }
    void CopyFirstEscapedHumanDataToCurrentData() { copyToRun(_data.FirstEscapedHumansData); }
    void CopySecondEscapedHumanDataToCurrentData() { copyToRun(_data.SecondEscapedHumansData); }
    void SetCharacterTypeAndTransfersToStartOfChapter4(EnemyType enemyType);

    /// What the commentators say in place of the usual; empty for that.
    std::string GetLevelIntroOverrideForCurrentLevel() const;
    /// For a chapter played to there without ever lowering the difficulty.
    bool ShouldGiveAchievementForNewlyReachedProgress(DifficultyLevel targetDifficulty, MetagameProgress trigger,
                                                      const std::string& targetLevelID) const;
    /// Each time a story game starts, in story mode already.
    void MigrateMetagameProgressFromOldVersions();

private:
    void saveData();
    void resetTo(MetagameProgress progress);
    void saveEscaped(EscapedHumanData& human);
    void copyToRun(const EscapedHumanData& human);
    void onFirstLevelDefeated();
    void onLevelSpawned();

    MetagameData _data;
};

} // namespace tarnwick
