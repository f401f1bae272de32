/*
 * Turns text into a finished mono recording with espeak-ng and sox. ReadVoice splits a voice file
 * into the settings for espeak and a recipe of effects; Record speaks the words, runs them through
 * the layers, mixes these, processes the whole and sets the loudness. espeak's voice, parameters
 * and callback are global, so recordings must not overlap.
 */
#include "tools/speech/Voice.h"
#include "engine/audio/EspeakLanguage.h"
#include <algorithm>
#include <espeak-ng/speak_lib.h>
#include <sstream>
#include <stdexcept>

namespace tarnwick
{

namespace
{
constexpr float LoudnessOfVoices = -16;

// espeak calls this with one block after another, and with null samples at the end. user_data is
// the mix that Record passed to espeak_Synth. Returning 0 lets the speech go on.
int hear(short* samples, int count, espeak_EVENT* events)
{
    Mix& heard = *static_cast<Mix*>(events->user_data);
    for (int i = 0; samples && i < count; ++i)
        heard.push_back(static_cast<float>(samples[i]) / 32768);
    return 0;
}

// The static variable makes espeak start once, at the first recording; a failure is remembered and
// throws again on later calls. Synchronous output makes espeak_Synth return after the last block,
// so Record can use the words at once. DONT_EXIT keeps espeak from ending the program if its data
// is missing.
void prepare()
{
    static const int rate = espeak_Initialize(AUDIO_OUTPUT_SYNCHRONOUS, 0, nullptr, espeakINITIALIZE_DONT_EXIT);
    if (rate != RateOfVoices)
        throw std::runtime_error("espeak-ng has no voices");
    espeak_SetSynthCallback(hear);
}
} // namespace

// A line such as "voice m3 pitch 40 range 20" is read here, and the rest goes to ReadRecipe. Pitch
// and range may come in either order, and what is left out keeps its default.
Voice ReadVoice(const std::string& text, const std::function<std::string(const std::string&)>& other)
{
    Voice voice;
    std::istringstream lines(text);
    std::string line, rest;
    while (std::getline(lines, line))
    {
        std::istringstream words(line);
        std::string word;
        if (!(words >> word) || word != "voice")
        {
            rest += line + "\n";
            continue;
        }
        rest += "\n"; // keeps the line numbers
        if (!(words >> voice.Variant))
            throw std::runtime_error("'voice' needs the name of a variant");
        while (words >> word)
            if ((word != "pitch" && word != "range") || !(words >> (word == "pitch" ? voice.Pitch : voice.Range)))
                throw std::runtime_error("a voice can have 'pitch' and 'range', but not '" + word + "'");
    }
    if (voice.Variant.empty())
        throw std::runtime_error("it needs a line with 'voice'");
    voice.Shape = ReadRecipe(rest, other);
    return voice;
}

Mix Record(Sox& sox, const Voice& voice, const std::string& languageCode, const std::string& text, int wordsPerMinute)
{
    prepare();
    const std::string name = EspeakLanguage(languageCode) + "+" + voice.Variant;
    if (espeak_SetVoiceByName(name.c_str()) != EE_OK)
        throw std::runtime_error("espeak-ng has no voice '" + name + "'");
    espeak_SetParameter(espeakRATE, wordsPerMinute, 0);
    espeak_SetParameter(espeakPITCH, voice.Pitch, 0);
    espeak_SetParameter(espeakRANGE, voice.Range, 0);
    Mix words;
    // The size includes the terminating zero.
    espeak_Synth(text.c_str(), text.size() + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8, nullptr, &words);
    EndWhereSilent(words);
    if (words.empty())
        throw std::runtime_error("'" + text + "' has no audible speech");

    // Shape clips what exceeds full scale, so the effects get some headroom.
    SetPeak(words, -6);
    Mix mix;
    // Every layer starts from the same words, not from the result of the layer before. At is in
    // seconds: 0.5 becomes sample 11025.
    for (const Recipe::Layer& layer : voice.Shape.Layers)
        Add(mix, layer.Effects.empty() ? words : sox.Shape(words, layer.Effects, 1, RateOfVoices),
            static_cast<size_t>(layer.At * RateOfVoices), layer.Volume);
    if (!voice.Shape.Whole.empty())
    {
        // Layers add up and may exceed full scale, so the peak is set again before sox sees the
        // sum.
        SetPeak(mix, -6);
        mix = sox.Shape(mix, voice.Shape.Whole, 1, RateOfVoices);
    }
    EndWhereSilent(mix);
    // 110 samples, about 5 milliseconds: the first sample becomes 0 and sample 55 is halved.
    constexpr size_t rise = RateOfVoices / 200; // a sudden start would click
    for (size_t i = 0; i < std::min(rise, mix.size()); ++i)
        mix[i] *= static_cast<float>(i) / rise;
    // Comes last because effects change the loudness. A Level of 3 gives -13.
    SetLoudness(mix, 1, LoudnessOfVoices + voice.Shape.Level, RateOfVoices);
    return mix;
}

} // namespace tarnwick
