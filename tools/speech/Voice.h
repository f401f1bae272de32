#pragma once
#include "tools/sounds/Recipe.h"
#include "tools/sounds/Sox.h"

namespace tarnwick
{

/// How a speaker sounds: a voice of espeak-ng, and the effects on it. docs/speech.md describes the format.
struct Voice
{
    /// One of espeak's variants, such as "m3". It can speak any language.
    std::string Variant;
    /// 0 to 100. With a range of 0 the voice is monotonous.
    int Pitch = 50, Range = 50;
    /// Effects on the spoken words, which its layers start with.
    Recipe Shape;
};

/// Throws std::runtime_error with the line for anything that the format does not allow. `other` returns the text of a
/// recipe named in it.
Voice ReadVoice(const std::string& text, const std::function<std::string(const std::string& name)>& other);

/// Sample rate of recorded voices. Synthetic voices have no frequencies that need a higher one.
inline constexpr int RateOfVoices = 22050;

/// Speaks the text in the language with that code. Throws std::runtime_error if there is no such voice, or if the
/// result is silent.
Mix Record(Sox& sox, const Voice& voice, const std::string& languageCode, const std::string& text, int wordsPerMinute);

} // namespace tarnwick
