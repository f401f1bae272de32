#pragma once
#include <string>

namespace tarnwick
{

/// What lower folders ask of the commentators. Ask through Neighbour<CommentarySpeech>(); while there are none, nobody
/// speaks.
class CommentarySpeech
{
public:
    virtual ~CommentarySpeech() = default;
    /// Reads all lines anew, in the language of the settings; throws when they are missing.
    virtual void RefreshCommentDictionaryToMatchCurrentLanguage() {}
    /// Whether a language has spoken lines of its own; the others have subtitles.
    virtual bool HasSpokenLanguageOverride(const std::string& /*languageCode*/) const { return false; }
    /// All lines count as never heard again.
    virtual void ClearPlayCounts() {}
};

} // namespace tarnwick
