#pragma once
#include <memory>
#include <string>

namespace tarnwick
{

/// Shared content loaded by path: a picture, a clip, a material, a table. One instance serves all users.
/// Fields hold one as std::shared_ptr<T>; files name it by its path.
class Asset
{
public:
    virtual ~Asset() = default;
    /// The path it was loaded by, without extension; empty for what code made.
    std::string Path;
};

} // namespace tarnwick
