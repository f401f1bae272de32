#include "presentation/speech/PlaySpeechSequence.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorUI.h"
#include "engine/base/Text.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/SpeechSequenceSelectorUI.h"

namespace tarnwick
{

void PlaySpeechSequence::Describe(TypeOf<PlaySpeechSequence>& type)
{
    type.Field("RequireLivingSpeaker", &PlaySpeechSequence::RequireLivingSpeaker).IncludeInLevelEditor();
    type.Field("OnlyPlayLanguage", &PlaySpeechSequence::OnlyPlayLanguage)
        .IncludeInLevelEditor({.DisableValidation = true});
    type.Method("TryAddSequence", &PlaySpeechSequence::TryAddSequence).IncludeInLevelEditor();
}

void PlaySpeechSequence::TryAddSequence()
{
    GameUIRoot::Instance()->LevelEditorUI->SpeechSequenceSelector->Show(
        Callback<const std::string&>(this, &PlaySpeechSequence::addSequence));
}

void PlaySpeechSequence::addSequence(const std::string& sequenceID)
{
    const SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    const auto sequence = speech.GetSequence(sequenceID);
    if (!sequence)
        return;
    float time = 0;
    for (int i = 0; const SpeechSentence* sentence = sequence->GetSentence(i); ++i)
    {
        LevelEditorAnimationManager::Instance()->AddOrUpdateStringKeyframe(
            *FindAbove<ObjectPlacedInLevel>(), sequenceID + "|" + std::to_string(i),
            AnimatedPropertyType::PlaySpeechSentence, time);
        time += speech.GetPlayTimeOfSentence(sequence->SequenceName, i) + sentence->DelayBeforeNext;
    }
}

bool PlaySpeechSequence::speaksCurrentLanguage() const
{
    const LocalizationManager& languages = *LocalizationManager::Instance();
    const std::string current = languages.GetCurrentLanguageCode();
    return OnlyPlayLanguage.empty() || EqualIgnoringCase(OnlyPlayLanguage, current) ||
           (!SpeechAudioManager::Instance()->HasSpokenLanguageOverride(current) &&
            EqualIgnoringCase(OnlyPlayLanguage, languages.GetDefaultLanguageID()));
}

void PlaySpeechSequence::PlaySentenceFromKeyframeData(const std::string& speechText,
                                                      const std::string& upcomingSpeechText,
                                                      LevelEditorAnimation& animation)
{
    if (!speaksCurrentLanguage())
        return;
    const std::vector<std::string> parts = Split(speechText, '|');
    if (parts.size() != 2)
        return;
    const int index = ToInt(parts[1]).value_or(-1);
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    const auto sequence = speech.GetSequence(parts[0]);
    if (!sequence || !sequence->GetSentence(index)) // levels may contain anything
        return;
    if (RequireLivingSpeaker && !speech.HasSpeakerFor(parts[0], index))
        return;
    const std::vector<std::string> next = Split(upcomingSpeechText, '|');
    speech.PlaySequenceFromAnimation(parts[0], index, next.size() != 2 || next[0] != parts[0], animation);
}

} // namespace tarnwick
