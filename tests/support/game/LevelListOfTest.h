#pragma once
#include "flow/LevelTags.h"
#include <string>
#include <vector>

namespace tarnwick
{

/// From now on, every mode of the current App uses this level list. `lines` has no heading and separates cells with
/// "|". Cells at the end of a line can be omitted. The templates of levels are in tests/data/levels/templates.
void UseLevelList(const std::vector<std::string>& lines);
/// Creates an empty level, the only one in its list.
void SpawnEmptyLevel(const std::string& levelID, LevelTags tag = LevelTags::None);

} // namespace tarnwick
