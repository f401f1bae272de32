#pragma once
#include <map>
#include <string>

namespace tarnwick
{

/// The interface's texts in the language that the player chose last time. For scenes that come before the manager of
/// texts; once there is one, ask that.
class TextsOfLastTime
{
public:
    /// Reads them.
    void Load();
    /// The id itself, where there is no such text.
    std::string operator()(const std::string& id) const;

private:
    std::map<std::string, std::string> _texts;
};

} // namespace tarnwick
