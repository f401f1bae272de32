#pragma once
#include "core/foundation/Singleton.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/challenges/LevelEditorChallengeData.h"

namespace tarnwick
{

/// Stores the challenges that the player has built, and exports them for playing and publishing. Every change is
/// written at once.
class ChallengeEditorDataManager : public Singleton<ChallengeEditorDataManager>
{
public:
    void Initialize();

    const std::vector<std::shared_ptr<LevelEditorChallengeData>>& GetChallenges() const
    {
        return _currentChallengeEditorData.Challenges;
    }
    void AddChallenge(std::shared_ptr<LevelEditorChallengeData> challengeData);
    void RemoveChallenge(const LevelEditorChallengeData& challengeData);
    /// Call this after changing one of the challenges.
    void SaveData() const { SaveSpecifiedData(_currentChallengeEditorData); }
    /// As stored on disk. Empty if the file cannot be read.
    static std::optional<ChallengeEditorData> TryLoadChallengeEditorData();
    static void SaveSpecifiedData(const ChallengeEditorData& challengeEditorData);

    // The levels of all challenges, identified by the paths of LevelFileEntry.
    /// Also for a folder of levels, and for whatever was moved to another folder.
    void RenameLevelInAllChallenges(const LevelFileEntry& original, const std::string& newPath);
    /// The other difficulties of the level have moved up. A challenge with the deleted one cannot be played until its
    /// author chooses another.
    void DeleteDifficultyInAllChallenges(const std::string& levelPath, int difficultyIndex);
    /// Marks these challenges as not beaten any more.
    void BumpVersionInAllChallengesReferencing(const std::string& levelPath);
    bool DoAnyBeatenChallengesReference(const std::string& levelPath) const;

    /// Returns why the challenge cannot be played, in the player's language. Empty if it can.
    static std::string CheckChallengeForError(const LevelEditorChallengeData& challengeToValidate);
    /// Exports everything that is needed to play the challenge to a new folder in the cache; see ExportedChallenge.h.
    /// The returned path ends in "/".
    static std::string CreateExportedChallengeFolder(const LevelEditorChallengeData& challengeToExport);

private:
    ChallengeEditorData _currentChallengeEditorData;
};

} // namespace tarnwick
