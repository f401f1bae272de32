#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

class Character;
class ISpeechAnimator;
class WorldAudioSource;

/// Prevents enemies from talking over each other or over the commentators.
class EnemySpeechManager : public Singleton<EnemySpeechManager>
{
public:
    bool IsGoodTimeToSpeak() const;
    /// True if commentators speak, or robots with typed lines.
    static bool AreOthersSpeaking();
    void OnSpeechStarted();
    void OnSpeechEnded() { --_speakerCount; }
    float GetTimeSinceLastSpeech() const;

private:
    int _speakerCount = 0;
    /// In game time.
    double _lastSpeechTime = 0;
};

/// An enemy that mutters to itself from time to time, and can also be told to speak.
class EnemySpeaker : public Component
{
public:
    /// Scales the distance at which it can be heard.
    float MaxDistanceMultiplier = 1;
    std::string IdleSpeechName;
    /// Seconds.
    MinMaxRange WaitBetweenIdleSpeak;
    bool WaitForOtherSpeakersToFinish = true;
    /// Minimum time since any enemy began to speak. There is none if this is 0 or less.
    float MinTimeSinceLastGlobalSpeech = -1;
    Ref<ISpeechAnimator> SpeechAnimatorOverride;

    static void Describe(TypeOf<EnemySpeaker>& type);

    /// Does nothing while the enemy is already speaking, or would have to be silent for others.
    void PlaySpeech(const std::string& speechName);
    /// Follows the same rules as the enemy's own muttering.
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
