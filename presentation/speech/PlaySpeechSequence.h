#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// An object of a level by which its animation lets the commentators speak, sentence by sentence. A keyframe holds the
/// sequence and the number of the sentence: "LevelIntro-3|1".
class PlaySpeechSequence : public Component
{
public:
    /// Nothing is said for a speaker whose robot is gone.
    bool RequireLivingSpeaker = false;
    /// Empty for all. With the default language it speaks in all that have no spoken lines of their own, too.
    std::string OnlyPlayLanguage;

    static void Describe(TypeOf<PlaySpeechSequence>& type);

    /// In the editor: asks for a sequence, and lays its sentences out as keyframes.
    void TryAddSequence();
    /// `upcomingSpeechText` is the keyframe that follows, or empty. What is no keyframe of this kind is ignored.
    void PlaySentenceFromKeyframeData(const std::string& speechText, const std::string& upcomingSpeechText);

private:
    void addSequence(const std::string& sequenceID);
    bool speaksCurrentLanguage() const;
};

} // namespace tarnwick
