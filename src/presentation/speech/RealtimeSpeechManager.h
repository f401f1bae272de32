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

/// The voice with which a robot speaks typed text.
struct RealtimeVoiceSettings
{
    /// In hertz.
    int Frequency = 220;
    bool Whispering = false;
    /// Longer frames make the voice slower.
    int MSPerSpeechFrame = 10;
    int Flutter = 10;
    float FlutterSpeed = 1;
    /// If empty, the manager's default is used.
    std::string MixerGroup;
    /// Used for lines that have been recorded.
    std::string PrerecordedMixerGroup;

    static void Describe(TypeOf<RealtimeVoiceSettings>& type);
};

/// The text above a speaking robot.
class RealtimeSubtitleLabel : public Component
{
public:
    Ref<tarnwick::Label> Label;

    static void Describe(TypeOf<RealtimeSubtitleLabel>& type);
};

/// Lets robots say any text, such as one by a level's author. The speech sheets may contain a translation and a
/// recording of the typed text, under the name "Realtime_" followed by the line without its punctuation.
///
/// Lines that arrive while the commentators talk wait for them, and are then spoken one after the other.
class RealtimeSpeechManager : public Singleton<RealtimeSpeechManager>
{
public:
    Ref<RealtimeSpeechController> controllerTemplate;
    /// The labels need a RealtimeSubtitleLabel and a FollowWorldTransform.
    PooledTemplate SubtitleTemplatePool;
    std::string DefaultMixerGroup;

    static void Describe(TypeOf<RealtimeSpeechManager>& type);

    void PlayRealtimeSentenceAtTransform(const std::string& sentence, Character& targetCharacter,
                                         const RealtimeVoiceSettings& voiceSettings);
    /// In seconds. -1 if there would be no sound.
    float GetRealtimeSpeechLength(const std::string& speechText, const RealtimeVoiceSettings& voiceSettings);
    /// The label stays above the robot until it is returned to SubtitleTemplatePool.
    Object& CreateSubtitleLabel(Character& targetCharacter, const std::string& sentence);
    bool IsAnyoneSpeaking() const;

    void OnStarted() override { SpeechSynthesiser::LoadVoicesSoon(); }
    void OnFrame() override;

private:
    struct Line
    {
        std::string Sentence;
        Ref<Character> Robot;
        /// At the time of the order. The player can take over the robot while the line waits.
        bool IsOfPlayer = false;
        RealtimeVoiceSettings Voice;
    };
    void speak(const Line& line);
    RealtimeSpeechController& newController();

    std::deque<Line> _waiting;
    /// True from the first line that has to wait until all of them have been spoken.
    bool _isLate = false;

    std::vector<Ref<RealtimeSpeechController>> _instantiatedControllers;
    Ref<RealtimeSpeechController> _speechLengthMeasuringController;
};

/// Speaks one line at a time, from the robot's position.
class RealtimeSpeechController : public Component
{
public:
    Ref<SpeechSynthesiser> Speech;

    static void Describe(TypeOf<RealtimeSpeechController>& type);

    void Speak(const std::string& sentence, Character& targetCharacter, const RealtimeVoiceSettings& voiceSettings);
    /// In seconds. -1 if there would be no sound.
    float GetSpeechLength(const std::string& speechText, const RealtimeVoiceSettings& voiceSettings);
    bool IsSpeaking() const { return _isSpeaking; }

    void OnCreated() override;
    void OnFrame() override;

private:
    void setUp(const RealtimeVoiceSettings& voiceSettings, float volume);
    /// Chooses the language of the voice, and returns the sentence as the voice must read it.
    std::string pronounce(const std::string& sentence);

    Ref<Character> _targetCharacter;
    bool _isSpeaking = false;
    Ref<Object> _subtitleTransform;
    Ref<SoundSource> _audioSource;
    bool _isWaitingForPrerecordedAudioToFinish = false;
};

} // namespace tarnwick
