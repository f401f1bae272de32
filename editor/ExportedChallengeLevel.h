#pragma once
#include "level/document/LevelEditorLevelData.h"

namespace tarnwick
{

/// The file of one level of a challenge that a player has made.
struct ExportedChallengeLevel
{
    LevelEditorLevelData LevelData;
    int DifficultyIndex = 0;

    static void Describe(TypeOf<ExportedChallengeLevel>& type)
    {
        type.Field("LevelData", &ExportedChallengeLevel::LevelData);
        type.Field("DifficultyIndex", &ExportedChallengeLevel::DifficultyIndex);
    }
};

} // namespace tarnwick
