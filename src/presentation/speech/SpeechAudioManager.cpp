#include "presentation/speech/SpeechAudioManager.h"
#include "combat/PeerRole.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "engine/audio/Audio.h"
#include "engine/base/Text.h"
#include "engine/base/Worker.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "net/schema/MatchEvents.h"
#include "presentation/speech/CommentatorAnimator.h"
#include <future>

namespace tarnwick
{

namespace
{
constexpr const char* PlayCountsFile = "SequencePlayCounts";
constexpr float SecondsPerPulse = 0.1f;
constexpr int MostVariants = 100, VariantsThatMayBeMissing = 11;

void tell(Event<> event) { GlobalEventManager::Instance()->Dispatch(event); }
} // namespace

void SpeechAudioManager::Describe(TypeOf<SpeechAudioManager>& type)
{
    type.Field("SpeakerDefinitions", &SpeechAudioManager::SpeakerDefinitions);
    type.Field("SpokenLanguageOverrides", &SpeechAudioManager::SpokenLanguageOverrides);
    type.Field("PathsUnderResources", &SpeechAudioManager::PathsUnderResources);
    type.Field("TimeToWaitBetweenQueuedSequences", &SpeechAudioManager::TimeToWaitBetweenQueuedSequences).AtLeast(0);
    type.Field("SpokenWordSubstitutions", &SpeechAudioManager::SpokenWordSubstitutions);
    type.Field("AllSpeak", &SpeechAudioManager::AllSpeak);
}

void SpeechAudioManager::Initialize()
{
    _loadingClipFromResources = false;
    RefreshCommentDictionaryToMatchCurrentLanguage();
    _queuedSequenceNames.clear();
    _speechAnimatorOverrides.clear();
    for (size_t i = 0; i < SpeakerDefinitions.size(); ++i)
    {
        const SpeakerDefinition& speaker = SpeakerDefinitions[i];
        const SpeakerNames name = speaker.SpeakerName;
        if (speaker.SpeechAnimator)
            speaker.SpeechAnimator->SetIntensity(0);
        else if (name == SpeakerNames::Zerozevidizo || name == SpeakerNames::AnalysisBot ||
                 name == SpeakerNames::Emperor || name == SpeakerNames::Ghost || name == SpeakerNames::VolumeRobot)
            TheLog().Error(Format("Error SpeechAudioManager: SpeakerDefinitions at {0} position for {1} does not have "
                                  "SpeechAnimator!",
                                  static_cast<int>(i), EnumName(name)));
    }
    _sequencePlayCounts.clear();
    if (!DataRepository::Instance()->TryLoad(PlayCountsFile, _sequencePlayCounts))
        ClearPlayCounts();
}

SpeechSequences SpeechAudioManager::ReadSpreadsheetsFromDisk(const std::string& languageID) const
{
    SpeechSheetReader reader;
    for (const std::string& path : PathsUnderResources)
    {
        const std::string name = path + "-" + languageID;
        const std::optional<std::string> text = App::Current().Resources.Text(name);
        if (!text)
            throw std::runtime_error("there is no speech sheet '" + name + "'");
        reader.Read(*text, path);
    }
    return reader.Sequences();
}

void SpeechAudioManager::RefreshCommentDictionaryToMatchCurrentLanguage()
{
    _speechSequences = ReadSpreadsheetsFromDisk(SettingsManager::Instance()->GetCurrentLanguageID());
    // The current sequence continues in the new language, and so do the subtitles.
    if (auto same = _currentSequence ? _speechSequences.find(_currentSequence->SequenceName) : _speechSequences.end();
        same != _speechSequences.end())
        _currentSequence = same->second;
}

std::shared_ptr<const SpeechSequence> SpeechAudioManager::GetSequence(const std::string& sequenceName) const
{
    if (auto exact = _speechSequences.find(sequenceName); exact != _speechSequences.end())
        return exact->second;
    std::vector<std::shared_ptr<const SpeechSequence>> candidates;
    int lowestCount = 1000000;
    for (int number = 0; number < MostVariants; ++number)
    {
        const std::string name = sequenceName + "-" + std::to_string(number);
        auto variant = _speechSequences.find(name);
        if (variant == _speechSequences.end())
        {
            if (number >= VariantsThatMayBeMissing)
                break;
            continue;
        }
        const int count = GetPlayCount(name);
        if (count > lowestCount)
            continue;
        if (count < lowestCount)
            candidates.clear();
        lowestCount = count;
        candidates.push_back(variant->second);
    }
    return candidates.empty() ? nullptr : Chance().Pick(candidates);
}

bool SpeechAudioManager::HasUnheardSpeechWithNameVariant(const std::string& sequenceName) const
{
    const auto sequence = GetSequence(sequenceName);
    return sequence && GetPlayCount(sequence->SequenceName) == 0;
}

int SpeechAudioManager::GetMinListenCountOfSequence(const std::string& sequenceName) const
{
    const auto sequence = GetSequence(sequenceName);
    if (!sequence)
        throw std::invalid_argument("there is no speech sequence '" + sequenceName + "'");
    return GetPlayCount(sequence->SequenceName);
}

int SpeechAudioManager::GetPlayCount(const std::string& sequenceName) const
{
    auto found = _sequencePlayCounts.find(sequenceName);
    return found == _sequencePlayCounts.end() ? 0 : found->second;
}

void SpeechAudioManager::ClearPlayCounts()
{
    _sequencePlayCounts.clear();
    DataRepository::Instance()->Save(_sequencePlayCounts, PlayCountsFile);
}

void SpeechAudioManager::countPlay(const std::string& sequenceName)
{
    int& count = _sequencePlayCounts[sequenceName];
    ++count;
    // A variant that is new in this version catches up with the others at once. Otherwise, players who have heard those
    // often would hear nothing else for a long time.
    for (int number = 0; number < MostVariants; ++number)
        count = std::max(count, GetPlayCount(GetSpeechKey(sequenceName) + "-" + std::to_string(number)));
    DataRepository::Instance()->Save(_sequencePlayCounts, PlayCountsFile);
}

std::string SpeechAudioManager::GetSpeechKey(const std::string& sequenceName)
{
    return sequenceName.substr(0, sequenceName.rfind('-'));
}

void SpeechAudioManager::PlaySequence(const std::string& sequenceName, bool queueIfTalking, float delayBeforeStart,
                                      Component* sender)
{
    if (CurrentPeerRole() == PeerRole::Server)
    {
        if (const auto sequence = GetSequence(sequenceName))
        {
            _lastSequenceStartTimeServer = TimeManager::GetTavrinServerTime();
            PlayCommentatorSpeechEvent::Post(GlobalTargets::AllClients, sequence->SequenceName, queueIfTalking,
                                             delayBeforeStart, false);
        }
    }
    else if (_currentSequence && queueIfTalking)
        _queuedSequenceNames.push_back(sequenceName);
    else
    {
        _autoPlayAllSentences = true;
        startSequencePlaying(sequenceName, 0, delayBeforeStart, sender);
    }
}

void SpeechAudioManager::PlaySequenceFromAnimation(const std::string& sequenceID, int sentenceIndex,
                                                   bool endAfterSentenceFinished, LevelEditorAnimation& animation)
{
    _animationWithNextSentence = endAfterSentenceFinished ? nullptr : &animation;
    _autoPlayAllSentences = false;
    startSequencePlaying(sequenceID, sentenceIndex, 0, nullptr);
}

void SpeechAudioManager::OnCommentatorSpeech(const PlayCommentatorSpeechEvent& speech)
{
    if (CurrentPeerRole() != PeerRole::Client)
        return;
    if (speech.IsOneOffAudioClip)
        PlayOneOffAudioClip(speech.SequenceID, speech.DelayBeforeStart);
    else
        PlaySequence(speech.SequenceID, speech.QueueIfAnyoneTalking, speech.DelayBeforeStart);
}

void SpeechAudioManager::startSequencePlaying(const std::string& sequenceID, int sentenceIndex, float delayBeforeStart,
                                              Component* sender)
{
    _shouldPlayNextSentence = true;
    const std::string before = _currentSequence ? _currentSequence->SequenceName : "";
    StopCurrentSequence();
    _currentSequence = GetSequence(sequenceID);
    if (!_currentSequence)
    {
        TheLog().Warning("Unknown sequence: " + sequenceID);
        return;
    }
    _timeToWaitBeforeNext = delayBeforeStart;
    _nextSentenceIndex = sentenceIndex;
    countPlay(_currentSequence->SequenceName);
    setLookingAtPlayer(_currentSequence.get());
    if (before != _currentSequence->SequenceName)
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::SpeechSequenceStarted, sender);
}

void SpeechAudioManager::StopCurrentSequence()
{
    if (std::exchange(_loadingClipFromResources, false))
        _clipStep.Stop();
    else if (_currentSequence && _currentAudioSource)
        _currentAudioSource->Stop();
    tell(GlobalEvents::SpeechSentenceCancelled);
    _currentSequence = nullptr;
}

void SpeechAudioManager::OnFrame()
{
    if (!_currentSequence || _loadingClipFromResources || (_currentAudioSource && _currentAudioSource->IsPlaying()))
        return;
    if (!_currentSequence->GetSentence(_nextSentenceIndex)) // the end of the sequence, or an invalid index from a level
        finishSequence();
    else if (_shouldPlayNextSentence)
    {
        constexpr float patience = 7; // some players never stop using emotes
        if (_timeToWaitBeforeNext > 0 || (_timeToWaitBeforeNext > -patience && isAnyoneHeard()))
            _timeToWaitBeforeNext -= Time().Delta;
        else
            startNextSentence();
    }
    else if (const auto& animation = _animationWithNextSentence;
             !animation || !animation->IsPlaying() || !animation->Self().IsActive())
        finishSequence();
}

bool SpeechAudioManager::isVoiceHeard() const
{
    return std::ranges::any_of(SpeakerDefinitions, [](const SpeakerDefinition& speaker)
                               { return speaker.AudioSource && speaker.AudioSource->IsPlaying(); });
}

bool SpeechAudioManager::IsAnyoneTalking() const
{
    return (_currentSequence && (_autoPlayAllSentences || _loadingClipFromResources)) || isVoiceHeard();
}

bool SpeechAudioManager::isAnyoneHeard() const
{
    const float audible = 0.1f * App::Current().Get<Audio>().MasterVolume;
    // Include nearby robots that can be understood from here.
    const auto isTalking = [&](const Ref<SoundSource>& source)
    { return source && source->Group == "Speech" && source->HeardVolume() > audible; };
    return isVoiceHeard() || std::ranges::any_of(App::Current().Get<Audio>().Playing(), isTalking);
}

void SpeechAudioManager::startNextSentence()
{
    const std::shared_ptr<const SpeechSequence> sequence = _currentSequence;
    _shouldPlayNextSentence = _autoPlayAllSentences;
    _clipStep = Start(playSentenceClip(sequence, _nextSentenceIndex));
    _timeToWaitBeforeNext = sequence->GetSentence(_nextSentenceIndex)->DelayBeforeNext;
    tell(GlobalEvents::SpeechSentenceStarted);
    if (_currentSequence != sequence) // a listener has started something else
        return;
    ++_nextSentenceIndex;
    if (!sequence->GetSentence(_nextSentenceIndex))
        tell(GlobalEvents::LastSpeechSentenceInSequenceStarted);
}

Routine SpeechAudioManager::playSentenceClip(std::shared_ptr<const SpeechSequence> sequence, int sentenceIndex)
{
    _loadingClipFromResources = true;
    const std::shared_ptr<Sound> clip = clipOf(sequence->SequenceName, sentenceIndex);
    std::future<std::vector<float>> loudness; // computed on another thread, because it takes several milliseconds
    if (clip)
        loudness = Worker::QuickHelper().Ask([clip] { return GetAudioSampleDataAverages(*clip, SecondsPerPulse); });
    do // that thread may be reading a level from a slow disk
        co_await NextFrame();
    while (clip && Time().FixedFrame == 0 && loudness.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
    _loadingClipFromResources = false; // first, so that the sequence continues even if something below fails
    const SpeakerDefinition& speaker = GetSpeakerDefinition(sequence->GetSentence(sentenceIndex)->SpeakerName);
    _currentAudioSource = speaker.AudioSource;
    if (!clip || !_currentAudioSource)
        co_return;
    _currentAudioSource->Clip = clip;
    _currentAudioSource->Group = speaker.GetMixerGroup(SettingsManager::Instance()->GetCurrentLanguageID());
    _currentAudioSource->Play();
    animateSpeechAnimators(speaker, *clip, loudness.get());
}

void SpeechAudioManager::finishSequence()
{
    _currentSequence = nullptr;
    setLookingAtPlayer(nullptr);
    tell(GlobalEvents::SpeechSequenceFinished);
    while (!_currentSequence && !_queuedSequenceNames.empty()) // unknown names are skipped
    {
        const std::string next = _queuedSequenceNames.front();
        _queuedSequenceNames.erase(_queuedSequenceNames.begin());
        PlaySequence(next, true, 0);
        _timeToWaitBeforeNext = TimeToWaitBetweenQueuedSequences;
    }
}

void SpeechAudioManager::setLookingAtPlayer(const SpeechSequence* sequence)
{
    for (const SpeakerDefinition& speaker : SpeakerDefinitions)
        if (speaker.SpeechAnimator)
            if (auto* commentator = speaker.SpeechAnimator->As<CommentatorAnimator>())
                commentator->SetLookAtPlayerEnabled(!sequence || !sequence->ContainsSpeaker(speaker.SpeakerName));
}

std::shared_ptr<Sound> SpeechAudioManager::clipOf(std::string_view sequenceName, int sentenceIndex) const
{
    const std::string language = SettingsManager::Instance()->GetCurrentLanguageID();
    const std::string spoken =
        HasSpokenLanguageOverride(language) ? language : LocalizationManager::Instance()->GetDefaultLanguageID();
    std::shared_ptr<Sound> recorded =
        App::Current().Resources.Load<Sound>(VoiceClipPath(spoken, sequenceName, sentenceIndex));
    if (recorded)
        return recorded;
    TheLog().Message(Format("There is no recording of '{0}', sentence {1}", std::string(sequenceName), sentenceIndex));
    return GetAllSpeak();
}

void SpeechAudioManager::PlayOneOffAudioClip(const std::string& sequenceName, float delay)
{
    const auto sequence = GetSequence(sequenceName);
    if (!sequence || sequence->Sentences.empty())
    {
        TheLog().Message("There is no speech sequence '" + sequenceName + "'");
        return;
    }
    if (CurrentPeerRole() == PeerRole::Server)
    {
        PlayCommentatorSpeechEvent::Post(GlobalTargets::AllClients, sequence->SequenceName, false, delay, true);
        return;
    }
    const SoundSource* source = GetSpeakerDefinition(sequence->Sentences[0].SpeakerName).AudioSource;
    if (const float left = GetTimeRemainingOfCurrentSentence();
        _currentSequence && source == _currentAudioSource && left > 0)
    {
        // Speakers do not interrupt their own sentences.
        DelegateScheduler::Instance()->Schedule([this, sequenceName] { PlayOneOffAudioClip(sequenceName, 0); }, left);
        return;
    }
    countPlay(sequence->SequenceName);
    PlayOneOffAudioClip(clipOf(sequence->SequenceName, 0), sequence->Sentences[0].SpeakerName, delay, {}, 0);
}

void SpeechAudioManager::PlayOneOffAudioClip(const std::shared_ptr<Sound>& audioClip, SpeakerNames speakerName,
                                             float delay, Callback<> finishedCallback, float callbackOffset)
{
    const SpeakerDefinition& speaker = GetSpeakerDefinition(speakerName);
    if (!audioClip || !speaker.AudioSource)
        return;
    speaker.AudioSource->Stop();
    speaker.AudioSource->Clip = audioClip;
    speaker.AudioSource->Group = speaker.GetMixerGroup(SettingsManager::Instance()->GetCurrentLanguageID());
    speaker.AudioSource->PlayAfter(std::max(0.0f, delay));
    if (finishedCallback)
        DelegateScheduler::Instance()->Schedule(std::move(finishedCallback),
                                                audioClip->Length() + delay + callbackOffset);
}

void SpeechAudioManager::PlayOneOffAudioClip(const std::string& audioClipName, SpeakerNames speakerName, float delay,
                                             Callback<> finishedCallback, float callbackOffset)
{
    PlayOneOffAudioClip(clipOf(audioClipName, 0), speakerName, delay, std::move(finishedCallback), callbackOffset);
}

WorldAudioSource* SpeechAudioManager::PlayClipAtTransform(const std::string& sequenceName, Object& targetTransform,
                                                          float delay, float maxDistanceMultiplier,
                                                          ISpeechAnimator* speechAnimator)
{
    const auto sequence = GetSequence(sequenceName);
    if (!sequence || sequence->Sentences.empty())
    {
        TheLog().Message("There is no speech sequence '" + sequenceName + "'");
        return nullptr;
    }
    const AudioClipDefinition definition{.Clip = clipOf(sequence->SequenceName, 0),
                                         .MixerGroup =
                                             GetSpeakerDefinition(sequence->Sentences[0].SpeakerName).MixerGroup};
    if (!definition.Clip)
        return nullptr;
    if (speechAnimator && speechAnimator->Self().IsActive())
        animate(*speechAnimator, *definition.Clip, GetAudioSampleDataAverages(*definition.Clip, SecondsPerPulse));
    return AudioManager::Instance()->PlayClipAtTransform(definition, targetTransform, delay, false,
                                                         maxDistanceMultiplier);
}

const SpeechSentence* SpeechAudioManager::GetCurrentSentence() const
{
    return _currentSequence ? _currentSequence->GetSentence(_nextSentenceIndex) : nullptr;
}

bool SpeechAudioManager::IsSpeaking(SpeakerNames speakerName) const
{
    return _currentSequence && _currentSequence->ContainsSpeaker(speakerName);
}

bool SpeechAudioManager::IsAnyoneElseSpeaking(SpeakerNames exceptThisOne) const
{
    return _currentSequence && !_currentSequence->ContainsSpeaker(exceptThisOne);
}

bool SpeechAudioManager::HasSpeakerFor(const std::string& sequenceID, int sentenceIndex) const
{
    const auto sequence = GetSequence(sequenceID);
    const SpeechSentence* sentence = sequence ? sequence->GetSentence(sentenceIndex) : nullptr;
    return sentence && hasSpeechAnimator(sentence->SpeakerName);
}

float SpeechAudioManager::GetTimeSinceLastSequenceStartServer() const
{
    return TimeManager::GetTavrinServerTime() - _lastSequenceStartTimeServer;
}

float SpeechAudioManager::GetTimeRemainingOfCurrentSentence() const
{
    return _currentAudioSource && _currentAudioSource->IsPlaying()
               ? static_cast<float>(_currentAudioSource->Clip->Length() - _currentAudioSource->ClipTime())
               : 0;
}

float SpeechAudioManager::GetPlayTimeOfSentence(const std::string& sequenceID, int sentenceIndex) const
{
    const auto sequence = GetSequence(sequenceID);
    const std::shared_ptr<Sound> clip = clipOf(sequence ? sequence->SequenceName : sequenceID, sentenceIndex);
    return clip ? static_cast<float>(clip->Length()) : -1;
}

std::shared_ptr<Sound> SpeechAudioManager::GetAllSpeak() const
{
    return AllSpeak.empty() ? nullptr : Chance().Pick(AllSpeak);
}

const SpeakerDefinition& SpeechAudioManager::GetSpeakerDefinition(SpeakerNames speakerName) const
{
    for (const SpeakerDefinition& each : SpeakerDefinitions)
        if (each.SpeakerName == speakerName)
            return each;
    throw std::logic_error("No voice defined for: " + EnumName(speakerName));
}

const Colour& SpeechAudioManager::GetSubtitleColorForSpeaker(SpeakerNames speakerName) const
{
    return GetSpeakerDefinition(speakerName).SubtitleColor;
}

void SpeechAudioManager::SetSpeechAnimator(SpeakerNames speakerName, ISpeechAnimator* speechAnimator)
{
    std::vector<Ref<ISpeechAnimator>>& all = _speechAnimatorOverrides[speakerName];
    if (std::find(all.begin(), all.end(), speechAnimator) == all.end())
        all.emplace_back(speechAnimator);
}

bool SpeechAudioManager::hasSpeechAnimator(SpeakerNames speakerName) const
{
    if (auto found = _speechAnimatorOverrides.find(speakerName); found != _speechAnimatorOverrides.end())
        for (const Ref<ISpeechAnimator>& each : found->second)
            if (each && each->IsEnabled())
                return true;
    const SpeakerDefinition& speaker = GetSpeakerDefinition(speakerName);
    return speaker.SpeechAnimator && speaker.SpeechAnimator->Self().IsActive();
}

std::vector<ISpeechAnimator*> SpeechAudioManager::getSpeechAnimators(const SpeakerDefinition& speaker) const
{
    std::vector<ISpeechAnimator*> living;
    if (auto found = _speechAnimatorOverrides.find(speaker.SpeakerName); found != _speechAnimatorOverrides.end())
        for (const Ref<ISpeechAnimator>& each : found->second)
            if (each)
                living.push_back(each.Get());
    if (living.empty() && speaker.SpeechAnimator)
        living.push_back(speaker.SpeechAnimator.Get());
    return living;
}

void SpeechAudioManager::animateSpeechAnimators(const SpeakerDefinition& speakerDefinition, const Sound& audioClip,
                                                const std::vector<float>& audioAverages) const
{
    for (ISpeechAnimator* animator : getSpeechAnimators(speakerDefinition))
        if (animator->Self().IsActive())
            animate(*animator, audioClip, audioAverages);
}

void SpeechAudioManager::animate(ISpeechAnimator& animator, const Sound& audioClip, std::vector<float> audioAverages)
{
    if (!audioAverages.empty())
        audioAverages.erase(audioAverages.begin());
    animator.PlayMouthAnimation(static_cast<float>(audioClip.Length()), std::move(audioAverages), &animator,
                                Time().Scale * SecondsPerPulse);
}

std::vector<float> GetAudioSampleDataAverages(const Sound& audioClip, float averagePeriod)
{
    const std::vector<float> values = audioClip.Samples();
    const auto window =
        static_cast<size_t>(std::lround(audioClip.Rate() * audioClip.Channels() * static_cast<double>(averagePeriod)));
    std::vector<float> averages;
    if (window > 0)
        for (size_t from = 0; from + window <= values.size(); from += window)
        {
            float sum = 0;
            for (size_t i = from; i < from + window; ++i)
                sum += std::abs(values[i]);
            averages.push_back(sum / static_cast<float>(window));
        }
    return averages;
}

} // namespace tarnwick
