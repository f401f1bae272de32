#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/audio/SpeechSynthesiser.h"
#include <deque>

namespace tarnwick
{

class Character;
class Label;
class RealtimeSpeechController;
class SoundSource;

/// How a robot speaks what somebody has typed for it.
struct RealtimeVoiceSettings
{
    /// In hertz.
    int Frequency = 220;
    bool Whispering = false;
    /// Longer ones speak slower.
    int MSPerSpeechFrame = 10;
    int Flutter = 10;
    float FlutterSpeed = 1;
    /// Empty: the manager's own.
    std::string MixerGroup;
    /// Of lines that somebody has recorded.
    std::string PrerecordedMixerGroup;

    static void Describe(TypeOf<RealtimeVoiceSettings>& type);
};

/// The text over a robot that speaks.
class RealtimeSubtitleLabel : public Component
{
public:
    Ref<tarnwick::Label> Label;

    static void Describe(TypeOf<RealtimeSubtitleLabel>& type);
};

/// Lets robots say any text: that of a level's author, for example. The speech sheets may hold a translation, and a
/// recording, of what he has typed: "Realtime_" and the line without its punctuation.
///
/// Lines that come while the commentators talk wait for them, and then for one another.
class RealtimeSpeechManager : public Singleton<RealtimeSpeechManager>
{
public:
    Ref<RealtimeSpeechController> controllerTemplate;
    /// Of labels with RealtimeSubtitleLabel and FollowWorldTransform.
    PooledTemplate SubtitleTemplatePool;
    std::string DefaultMixerGroup;

    static void Describe(TypeOf<RealtimeSpeechManager>& type);

    void PlayRealtimeSentenceAtTransform(const std::string& sentence, Character& targetCharacter,
                                         const RealtimeVoiceSettings& voiceSettings);
    /// In seconds; -1 when nothing would be heard.
    float GetRealtimeSpeechLength(const std::string& speechText, const RealtimeVoiceSettings& voiceSettings);
    /// Hangs over the robot until it is given back to SubtitleTemplatePool.
    Object& CreateSubtitleLabel(Character& targetCharacter, const std::string& sentence);
    bool IsAnyoneSpeaking() const;

    void OnStarted() override { SpeechSynthesiser::LoadVoicesSoon(); }
    void OnFrame() override;

private:
    struct Line
    {
        std::string Sentence;
        Ref<Character> Robot;
        RealtimeVoiceSettings Voice;
    };
    void speak(const Line& line);
    RealtimeSpeechController& newController();

    std::deque<Line> _waiting;
    /// From the first line that had to wait until all have been said.
    bool _isLate = false;

    std::vector<Ref<RealtimeSpeechController>> _instantiatedControllers;
    Ref<RealtimeSpeechController> _speechLengthMeasuringController;
};

/// Speaks one line at a time, from where its robot is.
class RealtimeSpeechController : public Component
{
public:
    Ref<SpeechSynthesiser> Speech;

    static void Describe(TypeOf<RealtimeSpeechController>& type);

    void Speak(const std::string& sentence, Character& targetCharacter, const RealtimeVoiceSettings& voiceSettings);
    /// In seconds; -1 when nothing would be heard.
    float GetSpeechLength(const std::string& speechText, const RealtimeVoiceSettings& voiceSettings);
    bool IsSpeaking() const { return _isSpeaking; }

    void OnCreated() override;
    void OnFrame() override;

private:
    void setUp(const RealtimeVoiceSettings& voiceSettings, float volume);

    Ref<Character> _targetCharacter;
    bool _isSpeaking = false;
    Ref<Object> _subtitleTransform;
    Ref<SoundSource> _audioSource;
    bool _isWaitingForPrerecordedAudioToFinish = false;
};

} // namespace tarnwick
