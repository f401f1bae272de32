#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "core/localization/SpokenLines.h"

namespace tarnwick
{

/// Lets the commentators, and all others, speak.
class SpeechAudioManager : public Singleton<SpeechAudioManager, SpokenLines>
{
public:
    void RefreshCommentDictionaryToMatchCurrentLanguage() override { NotYet(); }
    bool HasSpokenLanguageOverride(const std::string& /*languageCode*/) const override
    {
        NotYet();
        return false;
    }
    void ClearPlayCounts() override { NotYet(); }
};

} // namespace tarnwick
