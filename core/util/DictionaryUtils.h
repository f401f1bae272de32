#pragma once

namespace tarnwick::DictionaryUtils
{

/// Adds all entries, over those that are there; nothing when there is no second map.
template <class Map>
void Merge(Map& target, const Map* stuffToAddOrOverrideWith)
{
    if (stuffToAddOrOverrideWith && stuffToAddOrOverrideWith != &target)
        for (const auto& [key, value] : *stuffToAddOrOverrideWith)
            target.insert_or_assign(key, value);
}

} // namespace tarnwick::DictionaryUtils
