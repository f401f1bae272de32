#include "tests/support/game/pilot/PilotEars.h"
#include "engine/audio/Audio.h"
#include "engine/base/Text.h"
#include "engine/world/App.h"
#include <cmath>

namespace tarnwick
{

namespace
{
constexpr const char *speech = "Speech", *music = "Music";
/// How long the echo of a voice lasts after its last word.
constexpr double echo = 0.35;
/// At lower volumes, speech cannot be understood.
constexpr float understood = 0.1f;
constexpr float enoughAbove = 6, fadedOut = 0.5f;

void writeHead(std::ofstream& file, uint32_t bytes)
{
    const auto number = [&](uint32_t value, int size) { file.write(reinterpret_cast<const char*>(&value), size); };
    file.seekp(0);
    file << "RIFF";
    number(36 + bytes, 4);
    file << "WAVEfmt ";
    number(16, 4), number(1, 2), number(2, 2), number(Output::MixRate, 4), number(Output::MixRate * 4, 4);
    number(4, 2), number(16, 2);
    file << "data";
    number(bytes, 4);
}

float peakOf(std::span<const float> samples)
{
    float peak = 0;
    for (float sample : samples)
        peak = std::max(peak, std::abs(sample));
    return peak;
}

std::string rounded(double value) { return ToText(std::round(value * 10) / 10); }
std::string loudestOf(const std::map<std::string, float>& sounds)
{
    const auto loudest = std::ranges::max_element(sounds, {}, [](const auto& sound) { return sound.second; });
    return loudest == sounds.end() ? "" : ", the loudest of which is " + loudest->first;
}

std::string decibels(float peak) { return rounded(20 * std::log10(std::max(peak, 1e-6f))); }
} // namespace

PilotEars::PilotEars(const std::string& file)
    : _output(App::Current().Get<Audio>().MixIntoMemory({speech, music, "Effects", ""})), _file(file, std::ios::binary),
      _begun(App::Current().Get<Audio>().Now())
{
    if (!_file)
        throw std::runtime_error(file + " cannot be written");
    writeHead(_file, 0);
}

PilotEars::~PilotEars() { writeHead(_file, static_cast<uint32_t>(_heard * 4)); }

void PilotEars::OnDraw()
{
    listen();
    const double seconds = App::Current().Get<Audio>().Now() - _begun;
    if (const auto due = static_cast<size_t>(std::max(0.0, std::round(seconds * Output::MixRate))); due > _heard)
        hear(due - _heard);
}

void PilotEars::hear(size_t samples)
{
    std::vector<float> whole(samples * 2), rest(samples * 2), alone(samples * 2), unlimited;
    _output.Mix(whole);
    for (const char* group : {"Effects", ""})
    {
        _output.Alone(group).Mix(alone);
        std::ranges::transform(rest, alone, rest.begin(), std::plus());
    }
    _effects.Hear(rest);
    _output.Alone(music).Mix(alone);
    _music.Hear(alone);
    std::ranges::transform(rest, alone, rest.begin(), std::plus());
    _rest.Hear(rest);
    _output.Alone(speech).Mix(alone);
    _speech.Hear(alone);
    std::ranges::transform(rest, alone, rest.begin(), std::plus());
    _whole.Hear(whole);
    _peak = std::max(_peak, peakOf(whole));
    _unlimitedPeak = std::max(_unlimitedPeak, peakOf(rest));

    std::vector<int16_t> written(whole.size());
    std::ranges::transform(whole, written.begin(),
                           [](float sample)
                           { return static_cast<int16_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)); });
    _file.write(reinterpret_cast<const char*>(written.data()), static_cast<std::streamsize>(written.size() * 2));
    _heard += samples;
}

void PilotEars::listen()
{
    std::vector<Sentence*> going;
    for (const Ref<SoundSource>& source : App::Current().Get<Audio>().Playing())
    {
        if (!source || source->Group != speech || !source->Clip || source->ClipTime() <= 0)
            continue;
        const std::string name = source->Clip->Path.empty() ? "a typed line" : source->Clip->Path;
        const double said = source->ClipTime();
        auto known = std::ranges::find_if(
            _sentences, [&](const Sentence& each)
            { return !each.IsOver && each.Speaker == source && each.Name == name && each.Said <= said; });
        if (known == _sentences.end())
            known = _sentences.insert(
                known, {.Name = name, .Begin = now(), .Length = source->Clip->Length(), .Speaker = source});
        known->Said = said;
        known->End = now();
        known->LastVolume = source->HeardVolume();
        known->Volume = std::max(known->Volume, known->LastVolume);
        going.push_back(&*known);
    }
    for (Sentence& sentence : _sentences)
        sentence.IsOver = std::ranges::find(going, &sentence) == going.end();
    for (const Ref<SoundSource>& source :
         going.empty() ? std::vector<Ref<SoundSource>>() : App::Current().Get<Audio>().Playing())
        if (source && source->Group != speech && source->Clip)
            for (Sentence* sentence : going)
                sentence->Others[source->Clip->Path] +=
                    source->HeardVolume() * source->HeardVolume() * powerOf(source->Clip);
}

float PilotEars::powerOf(const std::shared_ptr<Sound>& sound)
{
    const auto [known, isNew] = _powers.try_emplace(sound->Path, 0.0f);
    if (isNew)
    {
        const std::vector<float> samples = sound->Samples();
        for (const float sample : samples)
            known->second += sample * sample / static_cast<float>(samples.size());
    }
    return known->second;
}

std::vector<std::string> PilotEars::Report() const
{
    std::vector<std::string> lines{Format("Recorded {0} s at {1} LUFS: music {2}, effects {3}, speech {4}. The highest "
                                          "peak is {5} dB, or {6} dB without the limiter.",
                                          rounded(now()), rounded(_whole.Whole()), rounded(_music.Whole()),
                                          rounded(_effects.Whole()), rounded(_speech.Whole()), decibels(_peak),
                                          decibels(_unlimitedPeak))};
    std::vector<float> above;
    int cut = 0, together = 0;
    for (auto one = _sentences.begin(); one != _sentences.end(); ++one)
    {
        if (one->Volume < understood)
            continue;
        const float lead = _speech.Between(one->Begin, one->End) - _rest.Between(one->Begin, one->End);
        above.push_back(lead);
        if (lead < enoughAbove)
            lines.push_back(Format("{0} s: {1} is {2} dB above the other sounds{3}", rounded(one->Begin), one->Name,
                                   rounded(lead), loudestOf(one->Others)));
        if (one->IsOver && one->Said < one->Length - echo && one->LastVolume > one->Volume * fadedOut)
        {
            ++cut;
            const auto next = std::find_if(std::next(one), _sentences.end(),
                                           [&](const Sentence& other) { return other.Begin >= one->End; });
            lines.push_back(Format("{0} s: {1} is cut off after {2} of {3} s; the next sentence is {4}",
                                   rounded(one->Begin), one->Name, rounded(one->Said), rounded(one->Length),
                                   next == _sentences.end() ? "none" : next->Name));
        }
        for (auto other = std::next(one); other != _sentences.end(); ++other)
            if (const double both = std::min(one->End, other->End) - other->Begin;
                both > echo && other->Volume >= understood)
            {
                ++together;
                lines.push_back(Format("{0} s: {1} and {2} overlap for {3} s", rounded(other->Begin), one->Name,
                                       other->Name, rounded(both)));
            }
    }
    std::ranges::sort(above);
    const auto enough = std::ranges::count_if(above, [](float lead) { return lead >= enoughAbove; });
    if (!above.empty())
        lines.push_back(Format("{1} of {0} sentences are at least 6 dB above the other sounds; the median is {2} dB. "
                               "{3} are cut off, and {4} pairs overlap.",
                               static_cast<int>(above.size()), static_cast<int>(enough),
                               rounded(above[above.size() / 2]), cut, together));
    return lines;
}

} // namespace tarnwick
