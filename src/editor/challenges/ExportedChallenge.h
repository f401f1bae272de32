#pragma once
#include "editor/challenges/GameplayModifierType.h"
#include "level/document/LevelEditorLevelData.h"
#include "net/schema/UpgradeTypeAndLevel.h"

namespace tarnwick
{

// The form in which other players receive a challenge: a folder with "ExportedChallengeData.json", "level0.json",
// "level1.json" and so on. The folder may come from an untrusted source. Reading throws std::runtime_error for anything
// that the game cannot play.

/// The rules of the challenge.
struct ExportedChallengeData
{
    static constexpr int MostLevels = 100, MostRepetitions = 100;

    std::string Title, Description;
    int NumLevels = 0;
    std::string ExportedByVersion;
    // The same as in ChallengeDefinition.
    std::vector<UpgradeTypeAndLevel> DisabledUpgrades, RemovedFromStartUpgrades, AdditionalStartUpgrades;
    int NumMindTransfers = 0;
    std::optional<std::vector<GameplayModifierType>> GameplayModifiers;

    static void Describe(TypeOf<ExportedChallengeData>& type);

    /// Returns the path for a new folder, without creating it.
    static std::string NewFolder();
    static std::string PathOfLevel(const std::string& folder, int number);
    void Write(const std::string& folder) const;
    /// Does not check the content, because a newer version of the game may have written it.
    static ExportedChallengeData Read(const std::string& folder);
    /// Throws unless this game knows everything that the rules refer to, and all levels exist and can be played.
    void Check(const std::string& folder) const;
};

/// One level of the challenge.
struct ExportedChallengeLevel
{
    LevelEditorLevelData LevelData;
    int DifficultyIndex = 0;

    static void Describe(TypeOf<ExportedChallengeLevel>& type);

    void Write(const std::string& path) const;
    static ExportedChallengeLevel Read(const std::string& path);
};

} // namespace tarnwick
