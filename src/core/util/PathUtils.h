#pragma once
#include <filesystem>
#include <string>

namespace tarnwick::PathUtils
{

/// Returns the name of the folder that contains the last element of the path: "b" for "a/b/c.txt". Empty if there is
/// none.
inline std::string GetFolderName(const std::string& fullPath)
{
    return std::filesystem::path(fullPath).parent_path().filename().string();
}

} // namespace tarnwick::PathUtils
