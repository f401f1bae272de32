#pragma once
#include <functional>
#include <string>

namespace tarnwick
{

/// Makes names of strangers fit to be shown. The answer may come at once or later. Nothing is filtered out today.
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
