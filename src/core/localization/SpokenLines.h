#pragma once
#include <string>

namespace tarnwick
{

/// The spoken lines, as far as languages and settings affect them. Every scene that has settings has an implementation.
class SpokenLines
{
public:
    virtual ~SpokenLines() = default;
    /// Reloads all lines in the language from the settings. Throws if they are missing.
    virtual void RefreshCommentDictionaryToMatchCurrentLanguage() = 0;
    /// True if the language has spoken lines of its own. Other languages get subtitles.
    virtual bool HasSpokenLanguageOverride(const std::string& languageCode) const = 0;
    /// Marks all lines as never played.
    virtual void ClearPlayCounts() = 0;
};

} // namespace tarnwick
