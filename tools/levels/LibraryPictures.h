#pragma once
#include <filesystem>

namespace tarnwick
{

/// Photographs what the editor's library holds, wherever a thing or what it is made of has changed since. Needs a
/// screen only then.
bool BakeLibraryPictures(const std::filesystem::path& data, const std::filesystem::path& baked);

} // namespace tarnwick
