#include "engine/base/Files.h"
#include "tools/sounds/Mix.h"
#include "tools/sounds/Program.h"
#include "tools/sounds/Recipe.h"
#include "tools/sounds/Tune.h"
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <iostream>

using namespace tarnwick;

namespace
{
std::vector<std::string> raw(int channels)
{
    return {"-t", "f32", "-r", std::to_string(MixRate), "-c", std::to_string(channels)};
}

/// Sox with a fixed seed and without dither: the same recipe gives the same bytes.
void sox(std::vector<std::string> from, const std::vector<std::string>& to, const std::vector<std::string>& effects)
{
    from.insert(from.begin(), {"sox", "-R", "-D", "-V1"});
    from.insert(from.end(), to.begin(), to.end());
    from.insert(from.end(), effects.begin(), effects.end());
    RunProgram(from);
}

std::vector<std::string> with(std::vector<std::string> words, const std::string& last)
{
    words.push_back(last);
    return words;
}

constexpr float UsualLoudness = -16, LoudnessOfMusic = -19; // music stands behind what happens

size_t samples(float seconds) { return static_cast<size_t>(std::max(0.0f, seconds) * MixRate); }

/// Chance that is the same in every bake: -1 to 1.
float wobble(uint32_t seed)
{
    seed = (seed ^ seed >> 15) * 0x2C1B3C6Du;
    seed = (seed ^ seed >> 12) * 0x297A2D39u;
    return static_cast<float>((seed ^ seed >> 15) & 0xFFFF) / 0x7FFF - 1;
}

/// Sox begins its noise alike each time; every layer of every take gets a piece of its own.
std::vector<std::string> withOwnNoise(std::vector<std::string> effects, uint32_t seed)
{
    size_t end = 2;
    bool isNoise = false;
    for (; end < effects.size() && !IsEffect(effects[end]); ++end)
        isNoise |= effects[end].ends_with("noise");
    if (!isNoise || effects[0] != "synth")
        return effects;
    const float later = std::round((wobble(seed) + 1) * 40) / 20;
    effects[1] = std::to_string(std::stof(effects[1]) + later);
    const std::vector<std::string> cut{"trim", std::to_string(later)};
    effects.insert(effects.begin() + static_cast<ptrdiff_t>(end), cut.begin(), cut.end());
    return effects;
}

/// `seed` is 0 for the recipe as it is written; other takes stray from it a little.
Mix render(const Recipe& recipe, const std::string& scratch, uint32_t take, uint32_t seed)
{
    Mix mix;
    for (const Recipe::Layer& layer : recipe.Layers)
    {
        seed = seed * 31 + 17;
        std::vector<std::string> effects = layer.Effects;
        Mix part;
        if (layer.Part)
        {
            part = render(*layer.Part, scratch, take, seed);
            SetPeak(part, -6);
            WriteMix(scratch, part);
        }
        else
            effects = withOwnNoise(effects, seed);
        const float stray = take > 0 ? 1.0f : 0.0f;
        if (take > 0)
            for (const std::string& word : {std::string("speed"), std::to_string(1 + 0.07f * wobble(seed + 1))})
                effects.push_back(word);
        if (!layer.Part)
            sox({"-r", std::to_string(MixRate), "-c", "1", "-n"}, with(raw(1), scratch + "2"), effects);
        else if (!effects.empty())
            sox(with(raw(1), scratch), with(raw(1), scratch + "2"), effects);
        if (!layer.Part || !effects.empty())
            part = ReadMix(scratch + "2");
        Add(mix, part, samples(layer.At * (1 + 0.15f * stray * wobble(seed + 2))),
            layer.Volume * (1 + 0.25f * stray * wobble(seed + 3)));
    }
    if (!recipe.Whole.empty())
    {
        SetPeak(mix, -6); // room for what comes
        WriteMix(scratch, mix);
        sox(with(raw(1), scratch), with(raw(1), scratch + "2"), recipe.Whole);
        mix = ReadMix(scratch + "2");
    }
    CrossFold(mix, samples(recipe.Fold));
    return mix;
}

void bakeSound(const std::filesystem::path& source, const std::filesystem::path& result, const std::string& scratch,
               std::vector<std::string>& read)
{
    Recipe recipe = ReadRecipe(Files::ReadText(source),
                               [&](const std::string& name)
                               {
                                   for (const char* folder : {"", "parts/"})
                                   {
                                       auto file = Files::Within(source.parent_path(), folder + name + ".sound");
                                       if (!file || !Files::FileExists(*file))
                                           continue;
                                       read.push_back(*file);
                                       return Files::ReadText(*file);
                                   }
                                   throw std::runtime_error("there is no recipe '" + name + "'");
                               });
    for (int take = 0; take < recipe.Takes; ++take)
    {
        Mix mix = render(recipe, scratch, static_cast<uint32_t>(take), static_cast<uint32_t>(take) * 7919);
        SetLoudness(mix, 1, UsualLoudness + recipe.Level);
        WriteMix(scratch, mix);
        std::string name = result.stem().string() + (take > 0 ? "-" + std::to_string(take + 1) : "");
        sox(with(raw(1), scratch), {"-b", "16", "-t", "flac", result.parent_path() / (name + ".flac")}, {});
    }
}

void bakeMusic(const std::string& source, const std::string& result, const std::string& scratch,
               const std::string& font)
{
    std::string tune = scratch + ".abc", midi = scratch + ".mid", wave = scratch + ".wav";
    const std::string text = ExpandTune(Files::ReadText(source));
    Files::WriteText(tune, text);
    RunProgram({"abc2midi", tune, "-o", midi, "-silent"});
    RunProgram({"fluidsynth", "-ni", "-q", "-r", std::to_string(MixRate), "-g", "0.6", "-F", wave, font, midi});
    sox({wave}, with(raw(2), scratch), {"gain", "-6", "treble", "6", "5000"}); // the font is a little dull
    Mix mix = ReadMix(scratch);
    if (text.find("\n%once") == std::string::npos)
        Fold(mix, static_cast<size_t>(LengthOfTune(Files::ReadBytes(midi)) * MixRate) * 2);
    SetLoudness(mix, 2, LoudnessOfMusic);
    WriteMix(scratch, mix);
    sox(with(raw(2), scratch), {"-t", "ogg", "-C", "3", result}, {});
}
} // namespace

int main(int count, char** values)
{
    if (count < 4)
    {
        std::cerr << "bake_sounds RECIPE.sound RESULT.flac DEPENDENCIES\n"
                     "bake_sounds TUNE.abc RESULT.ogg DEPENDENCIES SOUNDFONT\n";
        return 2;
    }
    std::string source = values[1], result = values[2], scratch = result + ".work";
    int status = 0;
    try
    {
        Files::CreateFolder(std::filesystem::path(result).parent_path());
        std::vector<std::string> read{source};
        if (count > 4)
            bakeMusic(source, result, scratch, values[4]);
        else
            bakeSound(source, result, scratch, read);
        std::string list = result + ":";
        for (const std::string& file : read)
            list += " " + file;
        Files::WriteText(values[3], list + "\n");
    }
    catch (const std::exception& error)
    {
        std::cerr << source << ": " << error.what() << "\n";
        status = 1;
    }
    for (const char* rest : {"", "2", ".abc", ".mid", ".wav"})
        Files::Delete(scratch + rest);
    return status;
}
