#pragma once
#include "flow/LevelDescription.h"

namespace tarnwick
{

struct LevelEditorLevelData;

/// Enemies that some runs must not contain: those that deflect arrows, in challenges where the player only has a bow,
/// and those that command others, in co-op runs. For documents, only the given difficulty is checked.
namespace ExcludedEnemies
{
bool AreDeflectorsExcluded();
bool HasDeflectors(const LevelEditorLevelData& document, int difficultyIndex);
bool HasDeflectors(const std::vector<EnemyCount>& enemyCounts);
bool HasInfantryCommandBots(const LevelEditorLevelData& document, int difficultyIndex);

/// True if the level's built-in document contains enemies that this run excludes. False if the level has no such
/// document.
bool AreInBuiltInDocumentOf(const LevelDescription& level);
} // namespace ExcludedEnemies

} // namespace tarnwick
