#pragma once
#include "core/foundation/Singleton.h"
#include "editor/challenges/LevelEditorChallengeData.h"

namespace tarnwick
{

/// Keeps the challenges that the player has put together, and makes of them what can be played and sent to others.
/// Every change is written at once.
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
    /// After one of them was changed.
    void SaveData() const { SaveSpecifiedData(_currentChallengeEditorData); }
    /// As they are stored; none when they cannot be read.
    static std::optional<ChallengeEditorData> TryLoadChallengeEditorData();
    static void SaveSpecifiedData(const ChallengeEditorData& challengeEditorData);

    // Their levels, by the paths of LevelFileEntry.
    void RenameLevelInAllChallenges(const std::string& originalLevelPath, const std::string& newLevelPath);
    /// They have to be beaten again.
    void BumpVersionInAllChallengesReferencing(const std::string& levelPath);
    bool DoAnyBeatenChallengesReference(const std::string& levelPath) const;

    /// What keeps it from being played, in the player's language; empty for nothing.
    static std::string CheckChallengeForError(const LevelEditorChallengeData& challengeToValidate);
    /// All that is needed to play it, in a new folder of the cache; see ExportedChallenge.h. The path ends in "/".
    static std::string CreateExportedChallengeFolder(const LevelEditorChallengeData& challengeToExport);

private:
    ChallengeEditorData _currentChallengeEditorData;
};

} // namespace tarnwick
