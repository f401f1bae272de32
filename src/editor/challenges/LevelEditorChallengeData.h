#pragma once
#include "editor/challenges/GameplayModifierType.h"
#include "net/schema/UpgradeTypeAndLevel.h"

namespace tarnwick
{

/// One level of a player's challenge.
struct LevelAndDifficulty
{
    /// The same as in LevelFileEntry.
    std::string LevelPath;
    /// Index of the level's difficulty.
    int DifficultyIndex = 0;
    /// Replaces the level's own tag unless it is empty.
    std::string DialogueTagOverride;

    /// Where the level's file should be. Used in messages.
    std::string FullPath() const;
    static void Describe(TypeOf<LevelAndDifficulty>& type);
};

/// A challenge that a player is building. Unlike ChallengeDefinition, it refers to levels of the editor and can still
/// change. Changes that affect how it plays raise its version, and then it has to be beaten again.
struct LevelEditorChallengeData
{
    std::string UniqueChallengeID;
    /// In the order in which they are played.
    std::vector<LevelAndDifficulty> LevelsAndDifficulties;
    // The same as in ChallengeDefinition.
    std::vector<UpgradeTypeAndLevel> DisabledUpgrades, RemovedFromStartUpgrades, AdditionalStartUpgrades;
    /// 0 if the challenge has not been published.
    uint64_t WorkshopUploadID = 0;
    std::string Title, Description;
    int SavedVersionNumber = 0;
    int BeatenVersionNumber = -1;
    int NumMindTransfers = 0;
    /// Empty until the author has opened the list of modifiers.
    std::optional<std::vector<GameplayModifierType>> GameplayModifiers;

    static void Describe(TypeOf<LevelEditorChallengeData>& type);
    /// Creates a challenge with a new unique id.
    static std::shared_ptr<LevelEditorChallengeData> CreateNew();

    bool IsBeaten() const { return BeatenVersionNumber >= SavedVersionNumber; }
    void SetBeaten() { BeatenVersionNumber = SavedVersionNumber; }
    bool Uses(const std::string& levelPath) const;
};

/// All challenges of a player, in the order in which they were created.
struct ChallengeEditorData
{
    /// Kept in the file, but never read.
    std::string LastEditedChallenge = "00000000-0000-0000-0000-000000000000";
    std::vector<std::shared_ptr<LevelEditorChallengeData>> Challenges;

    static void Describe(TypeOf<ChallengeEditorData>& type);
};

} // namespace tarnwick
