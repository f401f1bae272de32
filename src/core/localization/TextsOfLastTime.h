#pragma once
#include <map>
#include <string>

namespace tarnwick
{

/// The interface's texts in the language that the player chose last time. For scenes that run before the
/// LocalizationManager exists; after that, use the manager.
class TextsOfLastTime
{
public:
    void Load();
    /// Returns the id itself if there is no such text.
    std::string operator()(const std::string& id) const;

private:
    std::map<std::string, std::string> _texts;
};

} // namespace tarnwick
