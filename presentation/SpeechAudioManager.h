#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "core/localization/SpokenLines.h"
#include "presentation/SpeakerNames.h"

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

    void Initialize() { NotYet(); }
    void PlaySequence(const std::string& /*sequenceName*/, bool /*queueIfTalking*/, float /*delayBeforeStart*/,
                      Component* /*sender*/ = nullptr)
    {
        NotYet();
    }
    void StopCurrentSequence() { NotYet(); }
    bool IsAnyoneSpeaking() const
    {
        NotYet();
        return false;
    }
    bool HasSpeechWithNameVariant(const std::string& /*sequenceName*/) const
    {
        NotYet();
        return false;
    }
    int GetMinListenCountOfSequence(const std::string& /*sequenceName*/) const
    {
        NotYet();
        return 0;
    }
    /// Without subtitles.
    void PlayOneOffAudioClip(const std::string& /*sequenceName*/, float /*delay*/) { NotYet(); }
    /// Calls back so many seconds after the clip has ended; before that, for a negative number.
    void PlayOneOffAudioClip(const std::string& /*audioClipName*/, SpeakerNames, float /*delay*/,
                             Callback<> /*finishedCallback*/, float /*callbackOffset*/)
    {
        NotYet();
    }
    void ClearSpeechAnimatorOverrides() { NotYet(); }
};

} // namespace tarnwick
