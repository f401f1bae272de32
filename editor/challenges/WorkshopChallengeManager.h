#pragma once
#include "core/foundation/Singleton.h"
#include "flow/LevelDescription.h"

namespace tarnwick
{

/// Plays the challenges that players have made, out of folders as ExportedChallenge.h describes them: one that its
/// author tries out, or one from somebody else. To the rest of the game they are challenges like any other.
class WorkshopChallengeManager : public Singleton<WorkshopChallengeManager>
{
public:
    static constexpr const char* ChallengeEditorPlaytestChallengeID = "ChallengeEditorPlaytest";

    // Trying one out begins with the gameplay scene loaded anew.
    /// Before that: the folder, and the challenge of the editor that it was made from.
    static void SetAfterSceneLoadPlaytestPath(const std::string& path, const std::string& originalChallengeID);
    bool HasAfterSceneLoadPlaytest() const;
    void StartAfterSceneLoadPlaytest();
    /// It was won: it counts as beaten in the editor.
    void MarkChallengePlaytestAsCompleted();

    // Both are false when a newer version of the game has made it. What cannot be played otherwise ends on the title
    // screen, with a message.
    /// A run that was left goes on.
    bool StartChallengeFromWorkshop(std::shared_ptr<SteamWorkshopItem> workshopItem);
    bool StartExportedChallenge(const std::string& exportedChallengeDirectory, const std::string& challengeID,
                                bool resetGameData);

    // What is being played, until the scene ends.
    bool IsWorkshopChallenge() const { return _challengeLevels.has_value(); }
    bool IsWorkshopChallengePlaytest() const;
    /// Throws where there is no such challenge.
    const LevelList& GetWorkshopChallengeLevels() const { return _challengeLevels.value(); }
    /// None in a playtest.
    const std::shared_ptr<SteamWorkshopItem>& GetCurrentChallengeWorkshopItem() const { return _steamWorkshopItem; }

private:
    std::optional<LevelList> _challengeLevels;
    std::shared_ptr<SteamWorkshopItem> _steamWorkshopItem;
};

} // namespace tarnwick
