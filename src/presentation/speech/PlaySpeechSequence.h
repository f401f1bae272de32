#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class LevelEditorAnimation;

/// A level object that lets animations make the commentators speak, sentence by sentence. A keyframe contains the name
/// of the sequence and the index of the sentence: "LevelIntro-3|1".
class PlaySpeechSequence : public Component
{
public:
    /// If true, sentences are skipped if the speaker's robot is gone.
    bool RequireLivingSpeaker = false;
    /// If empty, it speaks in all languages. The default language includes all languages without recorded lines of
    /// their own.
    std::string OnlyPlayLanguage;

    static void Describe(TypeOf<PlaySpeechSequence>& type);

    /// For the editor: asks for a sequence, and creates keyframes for its sentences.
    void TryAddSequence();
    /// `upcomingSpeechText` is the text of the next keyframe, or empty. Text in any other format is ignored.
    void PlaySentenceFromKeyframeData(const std::string& speechText, const std::string& upcomingSpeechText,
                                      LevelEditorAnimation& animation);

private:
    void addSequence(const std::string& sequenceID);
    bool speaksCurrentLanguage() const;
};

} // namespace tarnwick
