#pragma once
#include "core/foundation/Singleton.h"
#include "flow/LevelDescription.h"

namespace tarnwick
{

/// Plays challenges made by players, from folders in the format of ExportedChallenge.h: either a playtest by the
/// author, or a challenge by another player. The rest of the game treats them like any other challenge.
class WorkshopChallengeManager : public Singleton<WorkshopChallengeManager>
{
public:
    static constexpr const char* ChallengeEditorPlaytestChallengeID = "ChallengeEditorPlaytest";

    // Playtests, which start after the gameplay scene has reloaded.
    /// Call this before the reload. Takes the exported folder, and the id of the original challenge in the editor.
    static void SetAfterSceneLoadPlaytestPath(const std::string& path, const std::string& originalChallengeID);
    bool HasAfterSceneLoadPlaytest() const;
    void StartAfterSceneLoadPlaytest();
    /// Called when the playtest is won. Marks the challenge as beaten in the editor.
    void MarkChallengePlaytestAsCompleted();

    // Both return false if a newer version of the game has made the challenge. If it cannot be played for another
    // reason, the game returns to the title screen with a message.
    /// Continues an unfinished run.
    bool StartChallengeFromWorkshop(std::shared_ptr<SteamWorkshopItem> workshopItem);
    bool StartExportedChallenge(const std::string& exportedChallengeDirectory, const std::string& challengeID,
                                bool resetGameData);

    // True until the scene ends.
    bool IsWorkshopChallenge() const { return _challengeLevels.has_value(); }
    bool IsWorkshopChallengePlaytest() const;
    /// Throws if no such challenge is being played.
    const LevelList& GetWorkshopChallengeLevels() const { return _challengeLevels.value(); }
    /// Null during a playtest.
    const std::shared_ptr<SteamWorkshopItem>& GetCurrentChallengeWorkshopItem() const { return _steamWorkshopItem; }

private:
    std::optional<LevelList> _challengeLevels;
    std::shared_ptr<SteamWorkshopItem> _steamWorkshopItem;
};

} // namespace tarnwick
