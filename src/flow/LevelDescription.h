#pragma once
#include "core/settings/DifficultyTier.h"
#include "flow/EnemyCount.h"
#include "flow/LevelTags.h"
#include "flow/records/MetagameProgress.h"
#include <algorithm>
#include <memory>
#include <string>
#include <vector>

namespace tarnwick
{

class SteamWorkshopItem;

/// A level that a run can play. It comes from a level list, a player, the backend or the host of a match.
struct LevelDescription
{
    std::string LevelID;
    /// The name of a built-in level document if the level has the tag LevelEditor; otherwise the name of a template.
    std::string TemplateName;
    /// The path of a level document that is not built in.
    std::string LevelJSONPath;
    std::shared_ptr<SteamWorkshopItem> WorkshopItem;
    /// The enemies that a template spawns at its spawn points.
    std::vector<EnemyCount> EnemyCounts;
    /// The story progress that the player reaches with this level.
    MetagameProgress ProgressTrigger = MetagameProgress::P0_None;
    std::vector<tarnwick::LevelTags> LevelTags;
    tarnwick::DifficultyTier DifficultyTier = DifficultyTier::None;
    /// The chapter that starts with this level, if any.
    MetagameProgress FirstLevelIfProgressReached = MetagameProgress::P0_None;
    /// Which difficulty of the document to play. If negative, one that fits the run's tier is chosen.
    int LevelEditorDifficultyIndex = 0;
    bool IsPlayfabHostedLevel = false;
    bool IsStreamedMultiplayerLevel = false;

    bool IsLevelEditorLevel() const { return !LevelJSONPath.empty(); }
    bool IsWorkshopLevel() const { return WorkshopItem != nullptr; }
    bool HasTag(tarnwick::LevelTags tag) const { return std::ranges::find(LevelTags, tag) != LevelTags.end(); }
};

/// Shared, because a level can be in several lists.
using LevelList = std::vector<std::shared_ptr<LevelDescription>>;

} // namespace tarnwick
