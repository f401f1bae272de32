#pragma once
#include "flow/LevelDescription.h"

namespace tarnwick
{

struct LevelEditorLevelData;

/// Enemies that some runs must not meet: those that deflect arrows where a challenge leaves the player only his bow,
/// and those that command others in a co-op run. Documents are asked about the difficulty that the list names.
namespace ExcludedEnemies
{
bool AreDeflectorsExcluded();
bool HasDeflectors(const LevelEditorLevelData& document, int difficultyIndex);
bool HasDeflectors(const std::vector<EnemyCount>& enemyCounts);
bool HasInfantryCommandBots(const LevelEditorLevelData& document, int difficultyIndex);

/// Whether the level's built-in document has any that this run excludes; false without such a document.
bool AreInBuiltInDocumentOf(const LevelDescription& level);
} // namespace ExcludedEnemies

} // namespace tarnwick
