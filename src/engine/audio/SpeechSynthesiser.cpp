#include "engine/audio/SpeechSynthesiser.h"
#include "engine/audio/EspeakLanguage.h"
#include "engine/audio/SoundSource.h"
#include "engine/base/Maths.h"
#include "engine/base/Worker.h"
#include <array>
#include <espeak-ng/speak_lib.h>
#include <numeric>

namespace tarnwick
{

namespace
{
constexpr size_t MostPrepared = 16;
/// The same loudness as recorded lines.
constexpr float LoudnessOfLines = 0.2f;
constexpr int LongestLine = 120; // in seconds; limited because the text may come from anyone

int hear(short* samples, int count, espeak_EVENT* events)
{
    auto& heard = *static_cast<std::vector<int16_t>*>(events->user_data);
    if (samples)
        heard.insert(heard.end(), samples, samples + count);
    return heard.size() > static_cast<size_t>(LongestLine) * 22050;
}

/// Measures only the loud parts, because pauses do not count.
float loudnessOf(const std::vector<float>& samples, size_t moment)
{
    std::vector<float> powers;
    for (size_t i = 0; i < samples.size(); ++i)
    {
        if (i % moment == 0)
            powers.push_back(0);
        powers.back() += samples[i] * samples[i] / static_cast<float>(moment);
    }
    const float loudest = *std::max_element(powers.begin(), powers.end());
    std::erase_if(powers, [&](float power) { return power < loudest / 10; });
    return std::sqrt(std::accumulate(powers.begin(), powers.end(), 0.0f) / static_cast<float>(powers.size()));
}

/// Returns the samples per second, or 0 if the voices are missing. The library is initialised only once per process.
int sampleRate()
{
    static const int rate = []
    {
        int found = espeak_Initialize(AUDIO_OUTPUT_SYNCHRONOUS, 0, nullptr, espeakINITIALIZE_DONT_EXIT);
        espeak_SetSynthCallback(hear);
        return std::max(0, found);
    }();
    return rate;
}

/// Variants of a voice, and their measured pitches in Hz at the settings 0, 25, 50, 75 and 100.
struct Register
{
    const char* Natural;
    const char* Whisper;
    std::array<float, 5> Pitches;
};
constexpr Register Low{"", "+whisper", {54, 69, 89, 119, 160}};
constexpr Register High{"+f2", "+whisperf", {104, 132, 171, 225, 304}};

float settingFor(const Register& voice, float pitch)
{
    for (size_t i = 1; i < voice.Pitches.size(); ++i)
        if (pitch < voice.Pitches[i])
            return 25 * (static_cast<float>(i - 1) + InverseLerp(voice.Pitches[i - 1], voice.Pitches[i], pitch));
    return 100;
}
} // namespace

void SpeechSynthesiser::LoadVoicesSoon()
{
    Worker::Helper().DoSoon([] { sampleRate(); });
}

void SpeechSynthesiser::SetUp(int frameMilliseconds, int flutter, float flutterSpeed)
{
    _frameLength = frameMilliseconds;
    _flutter = flutter;
    _flutterSpeed = flutterSpeed;
}

bool SpeechSynthesiser::Speak(const std::string& text, int pitch, Voicing voicing)
{
    SoundSource* source = Find<SoundSource>();
    if (!source)
        return false;
    source->Stop();
    source->Clip = Prepare(text, pitch, voicing);
    return source->Play();
}

bool SpeechSynthesiser::IsTalking() const
{
    const SoundSource* source = Find<SoundSource>();
    return source && source->IsPlaying();
}

std::shared_ptr<Sound> SpeechSynthesiser::Prepare(const std::string& text, int pitch, Voicing voicing)
{
    Line line{text, Language, pitch, _frameLength, _flutter, _flutterSpeed, voicing};
    for (const auto& [known, sound] : _prepared)
        if (known == line)
            return sound;
    std::shared_ptr<Sound> sound = synthesise(line);
    if (_prepared.size() == MostPrepared)
        _prepared.erase(_prepared.begin());
    _prepared.emplace_back(line, sound);
    return sound;
}

std::shared_ptr<Sound> SpeechSynthesiser::synthesise(const Line& line)
{
    int rate = sampleRate();
    if (rate == 0)
        return nullptr;
    float pitch = std::clamp(static_cast<float>(line.Pitch), 40.0f, 600.0f);
    const Register& voice = pitch < 130 ? Low : High;
    // If the pitch is outside the range of the voice, the samples are read faster or slower. The voice speaks slower or
    // faster to compensate.
    float reading = pitch / std::clamp(pitch, voice.Pitches.front(), voice.Pitches.back());
    float wordsAMinute = 175 * 10 / (static_cast<float>(std::clamp(line.FrameLength, 2, 40)) * reading);
    const std::string variant = line.Voice == Voicing::Whisper ? voice.Whisper : voice.Natural;
    if (espeak_SetVoiceByName((EspeakLanguage(line.Language) + variant).c_str()) != EE_OK &&
        espeak_SetVoiceByName(("en" + variant).c_str()) != EE_OK)
        return nullptr;
    espeak_SetParameter(espeakPITCH, RoundToInt(settingFor(voice, pitch)), 0);
    // Robots speak without intonation, but Chinese words differ by their tones.
    espeak_SetParameter(espeakRANGE, line.Language.starts_with("zh") ? 50 : 0, 0);
    espeak_SetParameter(espeakRATE, std::clamp(RoundToInt(wordsAMinute), espeakRATE_MINIMUM, espeakRATE_MAXIMUM), 0);
    std::vector<int16_t> said;
    espeak_Synth(line.Text.c_str(), line.Text.size() + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8, nullptr, &said);
    if (std::all_of(said.begin(), said.end(), [](int16_t sample) { return sample == 0; }))
        return nullptr;

    // The pitch wavers as the sum of three slow waves that never align. A short echo makes the voice sound as if it
    // came through a tube.
    float depth = static_cast<float>(std::clamp(line.Flutter, 0, 1000)) / 5000;
    auto tube = static_cast<size_t>(rate / 180);
    std::vector<float> voiced;
    for (double at = 0; at + 1 < static_cast<double>(said.size());)
    {
        auto before = static_cast<size_t>(at);
        float sample =
            LerpUnclamped(said[before], said[before + 1], static_cast<float>(at - static_cast<double>(before)));
        voiced.push_back(sample + (voiced.size() >= tube ? 0.45f * voiced[voiced.size() - tube] : 0));
        double time = static_cast<double>(voiced.size()) / rate * line.FlutterSpeed * 2 * Pi;
        at += reading *
              std::max(0.1, 1 + depth * (std::sin(12.7 * time) + std::sin(7.1 * time) + std::sin(4.7 * time)) / 3);
    }
    const float gain = LoudnessOfLines / loudnessOf(voiced, static_cast<size_t>(rate / 20));
    std::vector<int16_t> samples(voiced.size());
    std::transform(voiced.begin(), voiced.end(), samples.begin(),
                   [&](float sample) { return static_cast<int16_t>(29000 * std::tanh(sample * gain)); });
    return Sound::Make(1, rate, std::move(samples));
}

} // namespace tarnwick
