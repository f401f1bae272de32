#pragma once
#include "editor/challenges/GameplayModifierType.h"
#include "level/document/LevelEditorLevelData.h"
#include "net/schema/UpgradeTypeAndLevel.h"

namespace tarnwick
{

// A player's challenge as others get it: a folder with "ExportedChallengeData.json" and "level0.json", "level1.json"
// and so on. It may come from anywhere. Reading throws std::runtime_error for whatever the game cannot play.

/// Its rules.
struct ExportedChallengeData
{
    static constexpr int MostLevels = 100, MostRepetitions = 100;

    std::string Title, Description;
    int NumLevels = 0;
    std::string ExportedByVersion;
    // As in ChallengeDefinition.
    std::vector<UpgradeTypeAndLevel> DisabledUpgrades, RemovedFromStartUpgrades, AdditionalStartUpgrades;
    int NumMindTransfers = 0;
    std::optional<std::vector<GameplayModifierType>> GameplayModifiers;

    static void Describe(TypeOf<ExportedChallengeData>& type);

    /// Its path; nothing is there yet.
    static std::string NewFolder();
    static std::string PathOfLevel(const std::string& folder, int number);
    void Write(const std::string& folder) const;
    /// Without a look at what it says: a newer version may have written it.
    static ExportedChallengeData Read(const std::string& folder);
    /// Throws unless this game knows all that it names, and its levels are there and fit to be played.
    void Check(const std::string& folder) const;
};

/// One of its levels.
struct ExportedChallengeLevel
{
    LevelEditorLevelData LevelData;
    int DifficultyIndex = 0;

    static void Describe(TypeOf<ExportedChallengeLevel>& type);

    void Write(const std::string& path) const;
    static ExportedChallengeLevel Read(const std::string& path);
};

} // namespace tarnwick
