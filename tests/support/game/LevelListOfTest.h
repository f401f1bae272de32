#pragma once
#include "flow/LevelTags.h"
#include <string>
#include <vector>

namespace tarnwick
{

/// From now on every mode of the current App plays this list: its lines, without the heading, with "|" between the
/// cells. Those at the end may be left out. Templates of levels lie in tests/data/levels/templates.
void UseLevelList(const std::vector<std::string>& lines);
/// A level without anything in it, as the only one of its list.
void SpawnEmptyLevel(const std::string& levelID, LevelTags tag = LevelTags::None);

} // namespace tarnwick
