/*
 * Answers questions about a kind of placeable object almost entirely from the text of its template
 * path: its category, who may place it, which library folder shows it and which translation names
 * it. Old paths are rewritten right after reading, so the later tests see only the current form.
 * Placement checks also ask the managers of the editor about the level being edited. Moving or
 * renaming a template can therefore change how it behaves here.
 */
#include "level/objects/LevelObjectEntry.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/base/Text.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/sections/LevelSectionManager.h"

namespace tarnwick
{

void LevelObjectEntry::Describe(TypeOf<LevelObjectEntry>& type)
{
    type.Field("DisplayName", &LevelObjectEntry::DisplayName);
    type.Field("PathUnderResources", &LevelObjectEntry::PathUnderResources);
    type.Field("PreviewPathUnderResources", &LevelObjectEntry::PreviewPathUnderResources);
    type.AfterReading(&LevelObjectEntry::migratePaths);
}

void LevelObjectEntry::migratePaths()
{
    // Also changes the category: "LevelObjects/EnemySpawns/TwitchSpawnArea" becomes
    // "LevelObjects/Twitch/TwitchSpawnArea", which no longer contains "EnemySpawns", so IsEnemy
    // turns false.
    for (std::string* path : {&PathUnderResources, &PreviewPathUnderResources})
        *path = Replace(*path, "EnemySpawns/TwitchSpawnArea", "Twitch/TwitchSpawnArea");
}

bool LevelObjectEntry::containsAny(std::initializer_list<std::string_view> texts) const
{
    return std::ranges::any_of(texts, [&](std::string_view text) { return contains(text); });
}

bool LevelObjectEntry::IsSection() const
{
    return PathUnderResources == LevelSectionManager::Instance()->ResourcesPathToLevelSectionTemplate;
}

bool LevelObjectEntry::IsScenery() const
{
    // The closing slashes matter: a folder such as "LevelObjects/PropsOld/" does not count.
    return PathUnderResources.starts_with("LevelObjects/Blocks/") ||
           PathUnderResources.starts_with("LevelObjects/Props/");
}

bool LevelObjectEntry::CanOnlyPlaceOne() const
{
    return containsAny({"CommentatorBox", "CommentatorCamera", "EmperorThrone", "LevelLightSettings"});
}

bool LevelObjectEntry::IsDevEditorOnly() const
{
    // These texts match anywhere in the path, folders included, so a new template with "Elevator"
    // in its path is hidden from players too. Only "AnalysisBot" has to end the path.
    return containsAny({"StoryMode", "FleetOverseerJumpTarget", "Elevator", "ArmorStation", "MovingPillar", "_Legacy",
                        "BRWaitingRoomTransportAnchor", "BRTransportBotPathfindingHint", "SpacewalkActivator",
                        "StoryDifficultyTrigger", "SpaceCombat/HumanBattleCruiser"}) ||
           PathUnderResources.ends_with("AnalysisBot");
}

bool LevelObjectEntry::CanPlaceAnotherOfObject(int uncountedEnemies) const
{
    // The limits on enemies come first and apply to enemies alone. Room is then required for all
    // kinds, and the search for an existing object matters only for kinds that may be placed once.
    if (IsEnemy() && (LevelEditorDifficultyManager::Instance()->IsAtEnemyLimit(uncountedEnemies) ||
                      LevelEditorDataManager::Instance()->IsCurrentLevelLastBotStanding()))
        return false;
    const LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    return placement.HasRoomFor(*this) && (!CanOnlyPlaceOne() || !placement.HasExistingObjectInLevel(*this));
}

bool LevelObjectEntry::IsVisuallyInFolder(const std::string& folderPath) const
{
    // Tells direct children from deeper ones. For the folder "LevelObjects/Props", the path
    // "LevelObjects/Props/Tree" leaves "Tree" and is shown, while "LevelObjects/Props/Garden/Tree"
    // leaves "Garden/Tree" and is not.
    return IsSomewhereUnderneathFolder(folderPath) &&
           (IsTrigger() || Replace(PathUnderResources, folderPath + "/", "").find('/') == std::string::npos);
}

bool LevelObjectEntry::IsSomewhereUnderneathFolder(const std::string& folderPath) const
{
    return IsTrigger() ? folderPath.find("Triggers") != std::string::npos : contains(folderPath);
}

std::string LevelObjectEntry::GetParentFolderPath() const
{
    const size_t slash = PathUnderResources.rfind('/');
    return slash == std::string::npos ? std::string() : PathUnderResources.substr(0, slash);
}

std::string LevelObjectEntry::nameOfTemplate() const
{
    // Without a slash, rfind returns npos, and adding 1 wraps to 0, so the whole path is the name.
    return PathUnderResources.substr(PathUnderResources.rfind('/') + 1);
}

std::string LevelObjectEntry::NameOfThing(const std::string& nameOfTemplate, const std::string& otherwise)
{
    const LocalizationManager* texts = LocalizationManager::Instance();
    const std::string id = "thing" + nameOfTemplate;
    return texts && texts->HasTranslatedString(id) ? texts->GetTranslatedString(id) : otherwise;
}

std::string LevelObjectEntry::GetShownName(const std::string& otherwise) const
{
    return NameOfThing(nameOfTemplate(), otherwise);
}

std::string LevelObjectEntry::GetShownTip() const
{
    const LocalizationManager& texts = *LocalizationManager::Instance();
    const std::string id = "thing" + nameOfTemplate() + "Tip";
    return texts.HasTranslatedString(id) ? texts.GetTranslatedString(id) : "";
}

} // namespace tarnwick
