#pragma once
#include <memory>
#include <string>

namespace tarnwick
{

/// Shared content that is loaded by path: a picture, a clip, a material, a table. All users share one instance. Fields
/// hold it as std::shared_ptr<T>, and files name it by its path.
class Asset
{
public:
    virtual ~Asset() = default;
    /// The path it was loaded from, without extension. Empty if it was created by code.
    std::string Path;
};

} // namespace tarnwick
