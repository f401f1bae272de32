#pragma once
#include <string>

namespace tarnwick
{

/// What is said aloud, as languages and settings concern it. Every scene with those has somebody who answers.
class SpokenLines
{
public:
    virtual ~SpokenLines() = default;
    /// Reads all lines anew, in the language of the settings; throws when they are missing.
    virtual void RefreshCommentDictionaryToMatchCurrentLanguage() = 0;
    /// Whether a language has spoken lines of its own; the others have subtitles.
    virtual bool HasSpokenLanguageOverride(const std::string& languageCode) const = 0;
    /// All lines count as never heard again.
    virtual void ClearPlayCounts() = 0;
};

} // namespace tarnwick
