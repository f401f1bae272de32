#pragma once
#include "tools/sounds/Recipe.h"
#include "tools/sounds/Sox.h"

namespace tarnwick
{

/// How a speaker sounds: a voice of espeak-ng, and what is made of it. docs/speech.md describes the format.
struct Voice
{
    /// One of espeak's variants, such as "m3"; it speaks any language.
    std::string Variant;
    /// 0..100; without range it has no melody.
    int Pitch = 50, Range = 50;
    /// Its layers begin with the spoken words.
    Recipe Shape;
};

/// Throws std::runtime_error with the line for anything that is not in the format. `other` gives the text of a recipe
/// that is named in it.
Voice ReadVoice(const std::string& text, const std::function<std::string(const std::string& name)>& other);

/// Samples a second of a recorded voice. What lies higher, machines do not say.
inline constexpr int RateOfVoices = 22050;

/// Speaks in the language of that code. Throws std::runtime_error when it has nothing to say.
Mix Record(Sox& sox, const Voice& voice, const std::string& languageCode, const std::string& text, int wordsPerMinute);

} // namespace tarnwick
