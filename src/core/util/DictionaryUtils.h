#pragma once

namespace tarnwick::DictionaryUtils
{

/// Copies all entries into `target`, replacing existing ones. Does nothing if the second map is null.
template <class Map>
void Merge(Map& target, const Map* stuffToAddOrOverrideWith)
{
    if (stuffToAddOrOverrideWith && stuffToAddOrOverrideWith != &target)
        for (const auto& [key, value] : *stuffToAddOrOverrideWith)
            target.insert_or_assign(key, value);
}

} // namespace tarnwick::DictionaryUtils
