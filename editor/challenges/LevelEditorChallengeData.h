#pragma once
#include "editor/challenges/GameplayModifierType.h"
#include "net/schema/UpgradeTypeAndLevel.h"

namespace tarnwick
{

/// One level of a player's challenge.
struct LevelAndDifficulty
{
    /// As in LevelFileEntry.
    std::string LevelPath;
    /// Which of the level's sets of enemies.
    int DifficultyIndex = 0;
    /// In place of the level's own tag; empty for that.
    std::string DialogueTagOverride;

    /// For messages: where its file should be.
    std::string FullPath() const;
    static void Describe(TypeOf<LevelAndDifficulty>& type);
};

/// A challenge that the player puts together. Unlike ChallengeDefinition it names levels of the editor, and goes on
/// changing: whatever makes another game of it raises its version, after which it has to be beaten again.
struct LevelEditorChallengeData
{
    std::string UniqueChallengeID;
    /// In the order of play.
    std::vector<LevelAndDifficulty> LevelsAndDifficulties;
    // As in ChallengeDefinition.
    std::vector<UpgradeTypeAndLevel> DisabledUpgrades, RemovedFromStartUpgrades, AdditionalStartUpgrades;
    /// 0 until it is published.
    uint64_t WorkshopUploadID = 0;
    std::string Title, Description;
    int SavedVersionNumber = 0;
    int BeatenVersionNumber = -1;
    int NumMindTransfers = 0;
    /// None until the author has looked at them.
    std::optional<std::vector<GameplayModifierType>> GameplayModifiers;

    static void Describe(TypeOf<LevelEditorChallengeData>& type);
    /// With an identity of its own.
    static std::shared_ptr<LevelEditorChallengeData> CreateNew();

    bool IsBeaten() const { return BeatenVersionNumber >= SavedVersionNumber; }
    void SetBeaten() { BeatenVersionNumber = SavedVersionNumber; }
    bool Uses(const std::string& levelPath) const;
};

/// All challenges of a player, in the order in which they were made.
struct ChallengeEditorData
{
    /// Nobody reads it.
    std::string LastEditedChallenge = "00000000-0000-0000-0000-000000000000";
    std::vector<std::shared_ptr<LevelEditorChallengeData>> Challenges;

    static void Describe(TypeOf<ChallengeEditorData>& type);
};

} // namespace tarnwick
