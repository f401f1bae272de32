/*
 * Finds enemies that the current run must not meet, either in a list of enemy counts or in a level
 * document. Documents are trees, so the search walks every node below the root until one matches.
 * `AreInBuiltInDocumentOf` joins the parts: it asks which exclusions apply, loads the document
 * only if one does, and runs just those searches.
 */
#include "flow/levels/ExcludedEnemies.h"
#include "editor/challenges/ChallengeManager.h"
#include "flow/GameModeManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "level/objects/CustomInspectorValue.h"
#include "level/objects/LevelObjectEntry.h"

namespace tarnwick
{

namespace
{
// The list and its entries can both be null. Name and value must match within the same entry.
bool storesInt(const LevelEditorLevelObject& node, std::string_view fieldName, int value)
{
    return node.CustomInspectorIntValues &&
           std::ranges::any_of(*node.CustomInspectorIntValues, [&](const auto& stored)
                               { return stored && stored->FieldName == fieldName && stored->Value == value; });
}

bool isPlacedAs(const LevelEditorLevelObject& node, std::initializer_list<std::string_view> displayNames)
{
    return node.LevelObjectEntry &&
           std::ranges::find(displayNames, node.LevelObjectEntry->DisplayName) != displayNames.end();
}

// The difficulty and the kind of enemy must fit on the same node, but a parent that does not fit
// never stops the search in its children. `fits` is a plain function pointer, so the lambdas
// passed to it cannot capture anything.
bool hasEnemyThat(const LevelEditorLevelObject& node, int difficultyIndex, bool (*fits)(const LevelEditorLevelObject&))
{
    return (storesInt(node, "DifficultyGroupIndex", difficultyIndex) && fits(node)) ||
           std::ranges::any_of(node.Children,
                               [&](const auto& child) { return hasEnemyThat(child, difficultyIndex, fits); });
}
} // namespace

bool ExcludedEnemies::AreDeflectorsExcluded()
{
    return ChallengeManager::Instance()->HasGameplayModifier(GameplayModifierType::ExcludeLevelsWithDeflectors);
}

bool ExcludedEnemies::HasDeflectors(const LevelEditorLevelData& document, int difficultyIndex)
{
    const auto deflects = [](const LevelEditorLevelObject& node)
    {
        // Names are compared whole, which is why the stationary variant needs its own entry.
        return isPlacedAs(node, {"Swordsman3", "Swordsman4", "Swordsman5", "Bowman3", "Bowman4", "Bowman4_Stationary",
                                 "FleetAnalysisBot4"});
    };
    return document.RootLevelObject && hasEnemyThat(*document.RootLevelObject, difficultyIndex, deflects);
}

bool ExcludedEnemies::HasDeflectors(const std::vector<EnemyCount>& enemyCounts)
{
    using enum EnemyType;
    constexpr EnemyType deflectors[] = {Swordsman3, Bowman3, Swordsman4, Bowman4, FleetAnalysisBot4};
    // Compares only the type of each entry, not its count. An empty list gives false.
    return std::ranges::find_first_of(enemyCounts, deflectors, {}, &EnemyCount::EnemyType) != enemyCounts.end();
}

bool ExcludedEnemies::HasInfantryCommandBots(const LevelEditorLevelData& document, int difficultyIndex)
{
    const auto commands = [](const LevelEditorLevelObject& node)
    {
        // An enemy can also be the rider of something else, in which case the node's own name does
        // not show it.
        return storesInt(node, "RiderType", static_cast<int>(EnemyType::FleetAnalysisBot3)) ||
               isPlacedAs(node, {"FleetAnalysisBot3"});
    };
    return document.RootLevelObject && hasEnemyThat(*document.RootLevelObject, difficultyIndex, commands);
}

bool ExcludedEnemies::AreInBuiltInDocumentOf(const LevelDescription& level)
{
    const bool deflectors = AreDeflectorsExcluded(),
               commanders = GameModeManager::ShouldExcludeLevelsWithInfantryCommandBots();
    // Leaves before the costly load when nothing is excluded or the level has no template.
    if ((!deflectors && !commanders) || level.TemplateName.empty())
        return false;
    const auto document = LevelEditorLevelData::LoadBuiltIn(level.TemplateName);
    // A document that cannot be loaded counts as containing no excluded enemies.
    return document && ((deflectors && HasDeflectors(*document, level.LevelEditorDifficultyIndex)) ||
                        (commanders && HasInfantryCommandBots(*document, level.LevelEditorDifficultyIndex)));
}

} // namespace tarnwick
