#include "presentation/speech/EnemySpeaker.h"
#include "core/audio/WorldAudioSource.h"
#include "presentation/speech/RealtimeSpeechManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/Character.h"

namespace tarnwick
{

bool EnemySpeechManager::IsGoodTimeToSpeak() const { return _speakerCount == 0 && !AreOthersSpeaking(); }

bool EnemySpeechManager::AreOthersSpeaking()
{
    const SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    return speech.IsAnyoneSpeaking() || speech.IsAnyoneTalking() || // the second includes announcements
           RealtimeSpeechManager::Instance()->IsAnyoneSpeaking();
}

void EnemySpeechManager::OnSpeechStarted()
{
    ++_speakerCount;
    _lastSpeechTime = Time().Now;
}

float EnemySpeechManager::GetTimeSinceLastSpeech() const { return static_cast<float>(Time().Now - _lastSpeechTime); }

void EnemySpeaker::Describe(TypeOf<EnemySpeaker>& type)
{
    type.Field("MaxDistanceMultiplier", &EnemySpeaker::MaxDistanceMultiplier);
    type.Field("IdleSpeechName", &EnemySpeaker::IdleSpeechName);
    type.Field("WaitBetweenIdleSpeak", &EnemySpeaker::WaitBetweenIdleSpeak);
    type.Field("WaitForOtherSpeakersToFinish", &EnemySpeaker::WaitForOtherSpeakersToFinish);
    type.Field("MinTimeSinceLastGlobalSpeech", &EnemySpeaker::MinTimeSinceLastGlobalSpeech);
    type.Field("SpeechAnimatorOverride", &EnemySpeaker::SpeechAnimatorOverride);
}

void EnemySpeaker::OnStarted()
{
    _character = Find<Character>();
    _nextTimeToSpeakIdle = Time().Now + WaitBetweenIdleSpeak.GetRandomValue();
}

void EnemySpeaker::OnFrame()
{
    // Dead robots, robots in the editor, and bodies that the player has taken over do not mutter.
    const bool isItself = !_character || (_character->IsAttachedAndAlive() && !_character->IsMainPlayer());
    if (_isSpeaking && WaitForOtherSpeakersToFinish)
        giveWayToOthers();
    if (_isSpeaking || !isItself || Time().Now <= _nextTimeToSpeakIdle)
        return;
    if (isGoodTimeToSpeak())
        PlaySpeech(IdleSpeechName);
    else
        _nextTimeToSpeakIdle = Time().Now + WaitBetweenIdleSpeak.GetRandomValue();
}

void EnemySpeaker::giveWayToOthers()
{
    constexpr float soon = 0.3f;
    if (_sound && !_sound->IsFadingOut() && EnemySpeechManager::AreOthersSpeaking())
        _sound->FadeOut(soon);
}

bool EnemySpeaker::isGoodTimeToSpeak() const
{
    const EnemySpeechManager& others = *EnemySpeechManager::Instance();
    if (MinTimeSinceLastGlobalSpeech > 0 && others.GetTimeSinceLastSpeech() < MinTimeSinceLastGlobalSpeech)
        return false;
    return !WaitForOtherSpeakersToFinish || others.IsGoodTimeToSpeak();
}

void EnemySpeaker::PlaySpeech(const std::string& speechName)
{
    if (_isSpeaking || (WaitForOtherSpeakersToFinish && EnemySpeechManager::AreOthersSpeaking()))
        return;
    _isSpeaking = true;
    if (_character)
        _character->SetIsSpeaking(true);
    EnemySpeechManager::Instance()->OnSpeechStarted();
    WorldAudioSource* sound = SpeechAudioManager::Instance()->PlayClipAtTransform(
        speechName, Self(), 0, MaxDistanceMultiplier, SpeechAnimatorOverride.Get());
    _sound = sound;
    if (sound)
        sound->SetMinDistance(SpeechAudioManager::VOICE_CARRIES);
    if (sound)
        sound->SetDoneCallback(
            [self = Ref<EnemySpeaker>(this)]
            {
                if (self)
                    self->onSpeechEnded();
            });
    else // there would be no notification about the end
        onSpeechEnded();
}

void EnemySpeaker::PlaySpeechIfGoodTime(const std::string& speechName)
{
    if (!_isSpeaking && isGoodTimeToSpeak())
        PlaySpeech(speechName);
}

void EnemySpeaker::onSpeechEnded()
{
    if (!std::exchange(_isSpeaking, false))
        return;
    _sound = nullptr; // the sound source is reused for others now
    if (_character)
        _character->SetIsSpeaking(false);
    _nextTimeToSpeakIdle = Time().Now + WaitBetweenIdleSpeak.GetRandomValue();
    if (EnemySpeechManager* others = EnemySpeechManager::Instance())
        others->OnSpeechEnded();
}

void EnemySpeaker::OnDestroyed()
{
    // The sound may continue, but it can no longer notify this object of its end.
    onSpeechEnded();
}

} // namespace tarnwick
