#pragma once
#include <optional>
#include <string>

namespace tarnwick
{

/// What lower folders ask of the keeper of the game's version. Ask through Neighbour<VersionText>().
class VersionText
{
public:
    virtual ~VersionText() = default;
    /// None while nobody knows it.
    virtual std::optional<std::string> GetVersionString() const { return {}; }
};

} // namespace tarnwick
