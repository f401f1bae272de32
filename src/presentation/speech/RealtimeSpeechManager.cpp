#include "presentation/speech/RealtimeSpeechManager.h"
#include "core/audio/WorldAudioSource.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Label.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/Character.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

namespace
{
/// Returns the language in which to read a typed line. Levels can come from anywhere, but only Chinese can be
/// recognised by its letters. Everything else is read in the player's language.
std::string languageOf(const std::string& line)
{
    const bool isChinese =
        std::ranges::any_of(ToCodePoints(line), [](char32_t letter) { return letter >= 0x3400 && letter <= 0x9FFF; });
    const std::string own = LocalizationManager::Instance()->GetCurrentLanguageCode();
    return isChinese ? "zh-CN" : own.starts_with("zh") ? "en" : own;
}
} // namespace

void RealtimeVoiceSettings::Describe(TypeOf<RealtimeVoiceSettings>& type)
{
    type.Field("Frequency", &RealtimeVoiceSettings::Frequency);
    type.Field("Whispering", &RealtimeVoiceSettings::Whispering);
    type.Field("MSPerSpeechFrame", &RealtimeVoiceSettings::MSPerSpeechFrame);
    type.Field("Flutter", &RealtimeVoiceSettings::Flutter);
    type.Field("FlutterSpeed", &RealtimeVoiceSettings::FlutterSpeed);
    type.Field("MixerGroup", &RealtimeVoiceSettings::MixerGroup);
    type.Field("PrerecordedMixerGroup", &RealtimeVoiceSettings::PrerecordedMixerGroup);
}

void RealtimeSubtitleLabel::Describe(TypeOf<RealtimeSubtitleLabel>& type)
{
    type.Field("Label", &RealtimeSubtitleLabel::Label);
}

void RealtimeSpeechManager::Describe(TypeOf<RealtimeSpeechManager>& type)
{
    type.Field("controllerTemplate", &RealtimeSpeechManager::controllerTemplate);
    type.Field("SubtitleTemplatePool", &RealtimeSpeechManager::SubtitleTemplatePool);
    type.Field("DefaultMixerGroup", &RealtimeSpeechManager::DefaultMixerGroup);
}

RealtimeSpeechController& RealtimeSpeechManager::newController()
{
    return *App::Current().World.Instantiate(*controllerTemplate).Find<RealtimeSpeechController>();
}

void RealtimeSpeechManager::PlayRealtimeSentenceAtTransform(const std::string& sentence, Character& targetCharacter,
                                                            const RealtimeVoiceSettings& voiceSettings)
{
    constexpr size_t mostWaiting = 8; // any more would be spoken far too late
    _isLate = _isLate || SpeechAudioManager::Instance()->IsAnyoneTalking();
    const Line line{sentence, &targetCharacter, targetCharacter.IsMainPlayer(), voiceSettings};
    if (!_isLate)
        speak(line);
    else if (_waiting.size() < mostWaiting)
        _waiting.push_back(line);
}

void RealtimeSpeechManager::OnFrame()
{
    if (!_isLate || IsAnyoneSpeaking() || SpeechAudioManager::Instance()->IsAnyoneTalking())
        return;
    _isLate = !_waiting.empty();
    if (!_isLate)
        return;
    const Line line = std::move(_waiting.front());
    _waiting.pop_front();
    if (line.Robot && line.Robot->IsAlive() && line.Robot->IsMainPlayer() == line.IsOfPlayer)
        speak(line);
}

bool RealtimeSpeechManager::IsAnyoneSpeaking() const
{
    return std::ranges::any_of(_instantiatedControllers,
                               [](const Ref<RealtimeSpeechController>& each) { return each && each->IsSpeaking(); });
}

void RealtimeSpeechManager::speak(const Line& line)
{
    auto free = std::find_if(_instantiatedControllers.begin(), _instantiatedControllers.end(),
                             [](const Ref<RealtimeSpeechController>& each) { return each && !each->IsSpeaking(); });
    RealtimeSpeechController& controller =
        free == _instantiatedControllers.end() ? *_instantiatedControllers.emplace_back(newController()) : **free;
    controller.Speak(line.Sentence, *line.Robot, line.Voice);
}

float RealtimeSpeechManager::GetRealtimeSpeechLength(const std::string& speechText,
                                                     const RealtimeVoiceSettings& voiceSettings)
{
    if (!_speechLengthMeasuringController)
        _speechLengthMeasuringController = newController();
    return _speechLengthMeasuringController->GetSpeechLength(speechText, voiceSettings);
}

Object& RealtimeSpeechManager::CreateSubtitleLabel(Character& targetCharacter, const std::string& sentence)
{
    Object& label = *SubtitleTemplatePool.InstantiateNewObject();
    label.SetParent(&GameUIRoot::Instance()->Self(), Keep::LocalPose);
    label.MakeFirst();
    label.SetLocalScale({1, 1, 1});
    Object* head = targetCharacter.GetNameTagAttachOverride();
    label.Find<FollowWorldTransform>()->TargetTransform = head ? head : &targetCharacter.Self();
    label.Find<RealtimeSubtitleLabel>()->Label->Text = sentence;
    return label;
}

void RealtimeSpeechController::Describe(TypeOf<RealtimeSpeechController>& type)
{
    type.Field("Speech", &RealtimeSpeechController::Speech);
}

void RealtimeSpeechController::OnCreated() { _audioSource = Find<SoundSource>(); }

void RealtimeSpeechController::Speak(const std::string& sentence, Character& targetCharacter,
                                     const RealtimeVoiceSettings& voiceSettings)
{
    _targetCharacter = &targetCharacter;
    std::string sequenceName = "Realtime_" + sentence;
    std::erase_if(sequenceName, [](char letter) { return std::string_view("!?.,").find(letter) != std::string::npos; });
    const auto sequence = SpeechAudioManager::Instance()->GetSequence(sequenceName);
    const std::string* translated = sequence ? sequence->GetFirstSentenceText() : nullptr;

    if (sequence && LocalizationManager::Instance()->CurrentLanguageHasRealtimeAudioOverrides())
    {
        WorldAudioSource* sound =
            SpeechAudioManager::Instance()->PlayClipAtTransform(sequenceName, targetCharacter.Self(), 0, 5, nullptr);
        // A sound that was refused counts as finished.
        _isWaitingForPrerecordedAudioToFinish = sound != nullptr;
        if (sound)
        {
            sound->SetMinDistance(SpeechAudioManager::VOICE_CARRIES);
            if (!voiceSettings.PrerecordedMixerGroup.empty())
                sound->SetMixerGroup(voiceSettings.PrerecordedMixerGroup);
            sound->SetDoneCallback(
                [self = Ref<RealtimeSpeechController>(this)]
                {
                    if (self)
                        self->_isWaitingForPrerecordedAudioToFinish = false;
                });
        }
    }
    else
    {
        setUp(voiceSettings, SettingsManager::Instance()->GetCommentatorVolume());
        Speech->Speak(pronounce(sentence), voiceSettings.Frequency,
                      voiceSettings.Whispering ? Voicing::Whisper : Voicing::Natural);
    }
    _isSpeaking = true;
    targetCharacter.SetIsSpeaking(true);
    _subtitleTransform =
        RealtimeSpeechManager::Instance()->CreateSubtitleLabel(targetCharacter, translated ? *translated : sentence);
}

void RealtimeSpeechController::setUp(const RealtimeVoiceSettings& voiceSettings, float volume)
{
    _audioSource->Group = voiceSettings.MixerGroup.empty() ? RealtimeSpeechManager::Instance()->DefaultMixerGroup
                                                           : voiceSettings.MixerGroup;
    _audioSource->Volume = volume;
    _audioSource->MinDistance = SpeechAudioManager::VOICE_CARRIES;
    Speech->SetUp(voiceSettings.MSPerSpeechFrame, voiceSettings.Flutter, voiceSettings.FlutterSpeed);
}

std::string RealtimeSpeechController::pronounce(const std::string& sentence)
{
    Speech->Language = languageOf(sentence);
    return SpeechAudioManager::Instance()->ReplaceSpokenWords(sentence, Speech->Language);
}

float RealtimeSpeechController::GetSpeechLength(const std::string& speechText,
                                                const RealtimeVoiceSettings& voiceSettings)
{
    setUp(voiceSettings, 0);
    const std::shared_ptr<Sound> clip = Speech->Prepare(pronounce(speechText), voiceSettings.Frequency,
                                                        voiceSettings.Whispering ? Voicing::Whisper : Voicing::Natural);
    return clip ? static_cast<float>(clip->Length()) : -1;
}

void RealtimeSpeechController::OnFrame()
{
    if (_targetCharacter)
        Self().SetPosition(_targetCharacter->Position());
    if (!_isSpeaking || Speech->IsTalking() || _isWaitingForPrerecordedAudioToFinish)
        return;
    _isSpeaking = false;
    if (_targetCharacter)
        _targetCharacter->SetIsSpeaking(false);
    _targetCharacter = nullptr;
    if (_subtitleTransform)
        RealtimeSpeechManager::Instance()->SubtitleTemplatePool.DestroyObject(*_subtitleTransform);
    _subtitleTransform = nullptr;
}

} // namespace tarnwick
