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

/// One level that a run can play: of a list, of a player, of the backend or of the host of a match.
struct LevelDescription
{
    std::string LevelID;
    /// With the tag LevelEditor a built-in level document, else a template.
    std::string TemplateName;
    /// A level document that is not built in.
    std::string LevelJSONPath;
    std::shared_ptr<SteamWorkshopItem> WorkshopItem;
    /// What a template spawns at its spawn points.
    std::vector<EnemyCount> EnemyCounts;
    /// Where the story stands once it is reached.
    MetagameProgress ProgressTrigger = MetagameProgress::P0_None;
    std::vector<tarnwick::LevelTags> LevelTags;
    tarnwick::DifficultyTier DifficultyTier = DifficultyTier::None;
    /// A chapter of the story begins with it.
    MetagameProgress FirstLevelIfProgressReached = MetagameProgress::P0_None;
    /// Which of its document's difficulties is played; below zero, one of the run's tier.
    int LevelEditorDifficultyIndex = 0;
    bool IsPlayfabHostedLevel = false;
    bool IsStreamedMultiplayerLevel = false;

    bool IsLevelEditorLevel() const { return !LevelJSONPath.empty(); }
    bool IsWorkshopLevel() const { return WorkshopItem != nullptr; }
    bool HasTag(tarnwick::LevelTags tag) const { return std::ranges::find(LevelTags, tag) != LevelTags.end(); }
};

/// One level may stand in several lists.
using LevelList = std::vector<std::shared_ptr<LevelDescription>>;

} // namespace tarnwick
