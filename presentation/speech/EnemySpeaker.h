#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

class Character;
class ISpeechAnimator;
class WorldAudioSource;

/// Sees to it that enemies do not talk over one another, nor over the commentators.
class EnemySpeechManager : public Singleton<EnemySpeechManager>
{
public:
    bool IsGoodTimeToSpeak() const;
    /// Commentators, or robots with lines of their own.
    static bool AreOthersSpeaking();
    void OnSpeechStarted();
    void OnSpeechEnded() { --_speakerCount; }
    float GetTimeSinceLastSpeech() const;

private:
    int _speakerCount = 0;
    /// In game time.
    double _lastSpeechTime = 0;
};

/// An enemy that mutters to itself, and speaks when it is told to.
class EnemySpeaker : public Component
{
public:
    /// How far it is heard.
    float MaxDistanceMultiplier = 1;
    std::string IdleSpeechName;
    /// Seconds.
    MinMaxRange WaitBetweenIdleSpeak;
    bool WaitForOtherSpeakersToFinish = true;
    /// Since any enemy began to speak; 0 or less for none.
    float MinTimeSinceLastGlobalSpeech = -1;
    Ref<ISpeechAnimator> SpeechAnimatorOverride;

    static void Describe(TypeOf<EnemySpeaker>& type);

    /// Nothing while it speaks.
    void PlaySpeech(const std::string& speechName);
    /// Keeps to the same manners as what it says by itself.
    void PlaySpeechIfGoodTime(const std::string& speechName);

    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    bool isGoodTimeToSpeak() const;
    void giveWayToOthers();
    void onSpeechEnded();

    double _nextTimeToSpeakIdle = 0;
    bool _isSpeaking = false;
    Ref<WorldAudioSource> _sound;
    Ref<Character> _character;
};

} // namespace tarnwick
