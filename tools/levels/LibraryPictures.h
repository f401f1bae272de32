#pragma once
#include <filesystem>

namespace tarnwick
{

/// Takes pictures of the things in the editor's library. Only things that have changed since the last time, or whose
/// parts have, get a new one. A screen is needed only for that.
bool BakeLibraryPictures(const std::filesystem::path& data, const std::filesystem::path& baked);

} // namespace tarnwick
