#pragma once
#include <functional>
#include <string>

namespace tarnwick
{

/// Filters the names of strangers before they are shown. The callback can run immediately or later. Currently nothing
/// is filtered.
class ProfanityChecker
{
public:
    static std::string FilterForProfanities(const std::string& text) { return text; }
    static void FilterForProfanities(const std::string& text, const std::function<void(const std::string&)>& onFiltered)
    {
        if (onFiltered)
            onFiltered(FilterForProfanities(text));
    }
};

} // namespace tarnwick
