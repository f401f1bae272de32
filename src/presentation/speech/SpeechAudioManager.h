#pragma once
#include "core/foundation/Singleton.h"
#include "core/localization/SpokenLines.h"
#include "presentation/speech/SpeakerDefinition.h"
#include "presentation/speech/SpeechSheet.h"
#include "presentation/speech/SpokenLanguage.h"

namespace tarnwick
{

class LevelEditorAnimation;
class PlayCommentatorSpeechEvent;
class WorldAudioSource;

/// Makes the commentators and all other speakers talk.
///
/// The speech sheets contain sequences of sentences, each with a name. One sequence is spoken at a time, sentence by
/// sentence; subtitles and other listeners follow it through global events. A name may have variants, "Name-0",
/// "Name-1" and so on. The one that has been heard least often is played. On the server of an online game nothing is
/// spoken: it picks the variant, and all clients play that one.
///
/// The recording of a sentence is speech/LANGUAGE/SEQUENCE.INDEX. A sentence without a recording gets a random clip
/// from AllSpeak.
class SpeechAudioManager : public Singleton<SpeechAudioManager, SpokenLines>, public SpokenLanguages
{
public:
    /// Prefix of the clips with a human's first or last name, which the NameAnnouncer reads out.
    static constexpr const char* NAME_PREFIX = "Name_";
    /// Distance up to which a robot's voice can be understood.
    static constexpr float VOICE_CARRIES = 50;

    std::vector<SpeakerDefinition> SpeakerDefinitions;
    /// Paths of the sheets, without "-LANGUAGE".
    std::vector<std::string> PathsUnderResources;
    /// Seconds.
    float TimeToWaitBetweenQueuedSequences = 0;
    /// Clips for sentences without a recording.
    std::vector<std::shared_ptr<Sound>> AllSpeak;

    static void Describe(TypeOf<SpeechAudioManager>& type);
    void Initialize();

    // Available speech.
    /// Throws std::runtime_error if a sheet is missing or invalid.
    SpeechSequences ReadSpreadsheetsFromDisk(const std::string& languageID) const;
    void RefreshCommentDictionaryToMatchCurrentLanguage() override;
    /// Looks up the full name first, and then the variant that has been heard least often. Null if there is neither.
    std::shared_ptr<const SpeechSequence> GetSequence(const std::string& sequenceName) const;
    bool HasSpeechWithNameVariant(const std::string& sequenceName) const
    {
        return GetSequence(sequenceName) != nullptr;
    }
    /// True if there is such a sequence, and it or one of its variants has never been heard.
    bool HasUnheardSpeechWithNameVariant(const std::string& sequenceName) const;
    /// How often the least heard variant has been heard. Throws if there is no such sequence.
    int GetMinListenCountOfSequence(const std::string& sequenceName) const;
    /// Takes the full name of a variant.
    int GetPlayCount(const std::string& sequenceName) const;
    void ClearPlayCounts() override;
    /// Removes the number of the variant from the name.
    static std::string GetSpeechKey(const std::string& sequenceName);

    // Speaking.
    /// If somebody is talking, interrupts them, or waits for the end if `queueIfTalking` is set. An unknown name only
    /// logs a warning.
    void PlaySequence(const std::string& sequenceName, bool queueIfTalking, float delayBeforeStart,
                      Component* sender = nullptr);
    /// Speaks a single sentence. The sequence then waits for the next call, unless `endAfterSentenceFinished` is set or
    /// the animation no longer plays.
    void PlaySequenceFromAnimation(const std::string& sequenceID, int sentenceIndex, bool endAfterSentenceFinished,
                                   LevelEditorAnimation& animation);
    /// Does not affect the queue.
    void StopCurrentSequence();
    void ClearQueuedSequences() { _queuedSequenceNames.clear(); }
    /// Carries out the server's choice on a client.
    void OnCommentatorSpeech(const PlayCommentatorSpeechEvent& speech);

    // Played without subtitles, even if others are talking.
    void PlayOneOffAudioClip(const std::string& sequenceName, float delay);
    /// Calls back `callbackOffset` seconds after the end of the clip, or before it if the value is negative.
    void PlayOneOffAudioClip(const std::shared_ptr<Sound>& audioClip, SpeakerNames speakerName, float delay,
                             Callback<> finishedCallback, float callbackOffset);
    void PlayOneOffAudioClip(const std::string& audioClipName, SpeakerNames speakerName, float delay,
                             Callback<> finishedCallback, float callbackOffset);
    /// Plays the clip at a position in the world. Returns null if there is no such sequence, or if too many sounds are
    /// playing already. In that case, there is no notification about the end.
    WorldAudioSource* PlayClipAtTransform(const std::string& sequenceName, Object& targetTransform, float delay,
                                          float maxDistanceMultiplier, ISpeechAnimator* speechAnimator);

    // The current speaker.
    /// During "SpeechSentenceStarted", this is the sentence that starts. Afterwards, it is the next one. Null if there
    /// is none.
    const SpeechSentence* GetCurrentSentence() const;
    /// Also true in the pauses between sentences.
    bool IsAnyoneSpeaking() const { return _currentSequence != nullptr; }
    /// The same, but false while a level's animation pauses between sentences. Also true during announcements.
    bool IsAnyoneTalking() const;
    /// True if the speaker has a part in the current sequence.
    bool IsSpeaking(SpeakerNames speakerName) const;
    bool IsAnyoneElseSpeaking(SpeakerNames exceptThisOne) const;
    /// True if the sentence's speaker is present and able to speak.
    bool HasSpeakerFor(const std::string& sequenceID, int sentenceIndex) const;
    float GetTimeSinceLastSequenceStartServer() const;
    float GetTimeRemainingOfCurrentSentence() const;
    /// In seconds. -1 if there would be no sound.
    float GetPlayTimeOfSentence(const std::string& sequenceID, int sentenceIndex) const;
    std::shared_ptr<Sound> GetAllSpeak() const;

    // Speakers.
    /// Throws if there is no such speaker.
    const SpeakerDefinition& GetSpeakerDefinition(SpeakerNames speakerName) const;
    const Colour& GetSubtitleColorForSpeaker(SpeakerNames speakerName) const;
    bool HasSpokenLanguageOverride(const std::string& languageCode) const override
    {
        return SpokenLanguages::HasSpokenLanguageOverride(languageCode);
    }
    /// From now on, this animator moves instead of the speaker's usual one. Several can be set.
    void SetSpeechAnimator(SpeakerNames speakerName, ISpeechAnimator* speechAnimator);
    void ClearSpeechAnimatorOverrides() { _speechAnimatorOverrides.clear(); }

    void OnFrame() override;

private:
    void startSequencePlaying(const std::string& sequenceID, int sentenceIndex, float delayBeforeStart,
                              Component* sender);
    /// True if a commentator or an announcement can be heard.
    bool isVoiceHeard() const;
    /// While this is true, no new sentence begins.
    bool isAnyoneHeard() const;
    void startNextSentence();
    void finishSequence();
    Routine playSentenceClip(std::shared_ptr<const SpeechSequence> sequence, int sentenceIndex);
    void countPlay(const std::string& sequenceName);
    /// Speakers without a part in the sequence keep looking at the player. If `sequence` is null, all of them do.
    void setLookingAtPlayer(const SpeechSequence* sequence);
    /// The recording or, if there is none, a random clip from AllSpeak.
    std::shared_ptr<Sound> clipOf(std::string_view sequenceName, int sentenceIndex) const;

    bool hasSpeechAnimator(SpeakerNames speakerName) const;
    std::vector<ISpeechAnimator*> getSpeechAnimators(const SpeakerDefinition& speaker) const;
    /// Uses only active animators.
    void animateSpeechAnimators(const SpeakerDefinition& speakerDefinition, const Sound& audioClip,
                                const std::vector<float>& audioAverages) const;
    static void animate(ISpeechAnimator& animator, const Sound& audioClip, std::vector<float> audioAverages);

    SpeechSequences _speechSequences;
    std::shared_ptr<const SpeechSequence> _currentSequence;
    Ref<SoundSource> _currentAudioSource;
    int _nextSentenceIndex = 0;
    float _timeToWaitBeforeNext = 0;
    std::map<std::string, int> _sequencePlayCounts;
    std::vector<std::string> _queuedSequenceNames;
    float _lastSequenceStartTimeServer = 0;
    bool _loadingClipFromResources = false;
    Running _clipStep;
    bool _autoPlayAllSentences = false, _shouldPlayNextSentence = false;
    Ref<LevelEditorAnimation> _animationWithNextSentence; // null if there is none to wait for
    std::map<SpeakerNames, std::vector<Ref<ISpeechAnimator>>> _speechAnimatorOverrides;
};

/// The average volume of each period of the clip. Empty if the clip is shorter than one period.
std::vector<float> GetAudioSampleDataAverages(const Sound& audioClip, float averagePeriod);

} // namespace tarnwick
