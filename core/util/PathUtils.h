#pragma once
#include <filesystem>
#include <string>

namespace tarnwick::PathUtils
{

/// The name of the folder that holds the path's last element: "b" for "a/b/c.txt"; empty without one.
inline std::string GetFolderName(const std::string& fullPath)
{
    return std::filesystem::path(fullPath).parent_path().filename().string();
}

} // namespace tarnwick::PathUtils
