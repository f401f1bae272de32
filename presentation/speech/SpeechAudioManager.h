#pragma once
#include "core/foundation/Singleton.h"
#include "core/localization/SpokenLines.h"
#include "presentation/speech/SpeakerDefinition.h"
#include "presentation/speech/SpeechSheet.h"
#include "presentation/speech/SpokenLanguage.h"

namespace tarnwick
{

class PlayCommentatorSpeechEvent;
class WorldAudioSource;

/// Lets the commentators, and all others, speak.
///
/// What is said stands in the speech sheets: sequences of sentences, by name. One sequence at a time is spoken,
/// sentence by sentence; the global events tell subtitles and whoever else follows. A name may have variants, "Name-0",
/// "Name-1" and so on: the one that was heard least is played. On the server of an online game nobody speaks: it picks
/// the variant, and all clients play that.
///
/// Every sentence has a recorded voice, speech/LANGUAGE/SEQUENCE.INDEX; one without draws a clip from AllSpeak.
class SpeechAudioManager : public Singleton<SpeechAudioManager, SpokenLines>, public SpokenLanguages
{
public:
    /// Of clips with a human's first or last name, which the NameAnnouncer reads out.
    static constexpr const char* NAME_PREFIX = "Name_";
    /// A robot is understood that far away.
    static constexpr float VOICE_CARRIES = 50;

    std::vector<SpeakerDefinition> SpeakerDefinitions;
    /// Of the sheets, without "-LANGUAGE".
    std::vector<std::string> PathsUnderResources;
    /// Seconds.
    float TimeToWaitBetweenQueuedSequences = 0;
    /// For all that nobody has recorded.
    std::vector<std::shared_ptr<Sound>> AllSpeak;

    static void Describe(TypeOf<SpeechAudioManager>& type);
    void Initialize();

    // What there is to say.
    /// Throws std::runtime_error when a sheet is missing or broken.
    SpeechSequences ReadSpreadsheetsFromDisk(const std::string& languageID) const;
    void RefreshCommentDictionaryToMatchCurrentLanguage() override;
    /// By its full name, or the variant that was heard least. Null when there is neither.
    std::shared_ptr<const SpeechSequence> GetSequence(const std::string& sequenceName) const;
    bool HasSpeechWithNameVariant(const std::string& sequenceName) const
    {
        return GetSequence(sequenceName) != nullptr;
    }
    /// The same, when it or one of its variants was never heard.
    bool HasUnheardSpeechWithNameVariant(const std::string& sequenceName) const;
    /// How often the variant was heard that was heard least. There must be one.
    int GetMinListenCountOfSequence(const std::string& sequenceName) const;
    /// Of that very name.
    int GetPlayCount(const std::string& sequenceName) const;
    void ClearPlayCounts() override;
    /// The name without the number of its variant.
    static std::string GetSpeechKey(const std::string& sequenceName);

    // Speaking.
    /// While somebody talks it interrupts him, or else waits until he is done. An unknown name is a warning in the log.
    void PlaySequence(const std::string& sequenceName, bool queueIfTalking, float delayBeforeStart,
                      Component* sender = nullptr);
    /// One sentence; the sequence then waits for the next call, unless it ends with this one.
    void PlaySequenceFromAnimation(const std::string& sequenceID, int sentenceIndex, bool endAfterSentenceFinished);
    /// What waits stays.
    void StopCurrentSequence();
    void ClearQueuedSequences() { _queuedSequenceNames.clear(); }
    /// A client does what the server chose.
    void OnCommentatorSpeech(const PlayCommentatorSpeechEvent& speech);

    // Without subtitles, and whoever else is talking.
    void PlayOneOffAudioClip(const std::string& sequenceName, float delay);
    /// Calls back so many seconds after the clip has ended; before that, for a negative number.
    void PlayOneOffAudioClip(const std::shared_ptr<Sound>& audioClip, SpeakerNames speakerName, float delay,
                             Callback<> finishedCallback, float callbackOffset);
    void PlayOneOffAudioClip(const std::string& audioClipName, SpeakerNames speakerName, float delay,
                             Callback<> finishedCallback, float callbackOffset);
    /// From a place in the world. Null when there is no such sequence, or too much is heard already: then nobody says
    /// that it has ended.
    WorldAudioSource* PlayClipAtTransform(const std::string& sequenceName, Object& targetTransform, float delay,
                                          float maxDistanceMultiplier, ISpeechAnimator* speechAnimator);

    // Who is speaking.
    /// While "SpeechSentenceStarted" is told, the one that starts; after that, the one to come. Null without any.
    const SpeechSentence* GetCurrentSentence() const;
    /// Also in the pauses between two sentences.
    bool IsAnyoneSpeaking() const { return _currentSequence != nullptr; }
    /// The same, but not while a level takes its time to the next sentence; announcements count, too.
    bool IsAnyoneTalking() const;
    /// Whether he has a part in what is being said.
    bool IsSpeaking(SpeakerNames speakerName) const;
    bool IsAnyoneElseSpeaking(SpeakerNames exceptThisOne) const;
    /// Whether the speaker of that sentence is there, and able to speak.
    bool HasSpeakerFor(const std::string& sequenceID, int sentenceIndex) const;
    float GetTimeSinceLastSequenceStartServer() const;
    float GetTimeRemainingOfCurrentSentence() const;
    /// In seconds; -1 when nothing would be heard.
    float GetPlayTimeOfSentence(const std::string& sequenceID, int sentenceIndex) const;
    std::shared_ptr<Sound> GetAllSpeak() const;

    // Speakers.
    /// Throws when there is none.
    const SpeakerDefinition& GetSpeakerDefinition(SpeakerNames speakerName) const;
    const Colour& GetSubtitleColorForSpeaker(SpeakerNames speakerName) const;
    bool HasSpokenLanguageOverride(const std::string& languageCode) const override
    {
        return SpokenLanguages::HasSpokenLanguageOverride(languageCode);
    }
    /// From now on this one, and others that are set, move in place of the speaker's usual one.
    void SetSpeechAnimator(SpeakerNames speakerName, ISpeechAnimator* speechAnimator);
    void ClearSpeechAnimatorOverrides() { _speechAnimatorOverrides.clear(); }

    void OnFrame() override;

private:
    void startSequencePlaying(const std::string& sequenceID, int sentenceIndex, float delayBeforeStart,
                              Component* sender);
    /// Of commentators and announcements.
    bool isVoiceHeard() const;
    /// No sentence begins before he is done.
    bool isAnyoneHeard() const;
    void startNextSentence();
    void finishSequence();
    Routine playSentenceClip(std::shared_ptr<const SpeechSequence> sequence, int sentenceIndex);
    void countPlay(const std::string& sequenceName);
    /// Those who have no part in a sequence go on looking at the player; without one, all do.
    void setLookingAtPlayer(const SpeechSequence* sequence);
    /// The recorded voice, or any of AllSpeak.
    std::shared_ptr<Sound> clipOf(std::string_view sequenceName, int sentenceIndex) const;

    bool hasSpeechAnimator(SpeakerNames speakerName) const;
    std::vector<ISpeechAnimator*> getSpeechAnimators(const SpeakerDefinition& speaker) const;
    /// Those that are active.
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
    bool _autoPlayAllSentences = false, _shouldPlayNextSentence = false, _endAfterSentenceFinished = false;
    std::map<SpeakerNames, std::vector<Ref<ISpeechAnimator>>> _speechAnimatorOverrides;
};

/// How loud a clip is, one mean for each period of it. A clip that is shorter than one has none.
std::vector<float> GetAudioSampleDataAverages(const Sound& audioClip, float averagePeriod);

} // namespace tarnwick
