#include "engine/base/Files.h"
#include "tools/sounds/Mix.h"
#include "tools/sounds/Program.h"
#include "tools/sounds/Recipe.h"
#include "tools/sounds/Sox.h"
#include "tools/sounds/Tune.h"
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <iostream>

using namespace tarnwick;

namespace
{
constexpr float UsualLoudness = -16, LoudnessOfMusic = -23; // music stays behind the action

size_t samples(float seconds) { return static_cast<size_t>(std::max(0.0f, seconds) * MixRate); }

/// Random number from -1 to 1 that is the same in every bake.
float wobble(uint32_t seed)
{
    seed = (seed ^ seed >> 15) * 0x2C1B3C6Du;
    seed = (seed ^ seed >> 12) * 0x297A2D39u;
    return static_cast<float>((seed ^ seed >> 15) & 0xFFFF) / 0x7FFF - 1;
}

/// Sox always starts with the same noise, so every layer of every take gets a different section of it.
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

/// Take 0 is the recipe as written. The others vary it slightly.
Mix render(Sox& sox, const Recipe& recipe, uint32_t take, uint32_t seed)
{
    Mix mix;
    for (const Recipe::Layer& layer : recipe.Layers)
    {
        seed = seed * 31 + 17;
        std::vector<std::string> effects = layer.Effects;
        Mix part;
        if (layer.Part)
        {
            part = render(sox, *layer.Part, take, seed);
            SetPeak(part, -6);
        }
        else
            effects = withOwnNoise(effects, seed);
        const float stray = take > 0 ? 1.0f : 0.0f;
        if (take > 0)
            for (const std::string& word : {std::string("speed"), std::to_string(1 + 0.07f * wobble(seed + 1))})
                effects.push_back(word);
        if (!effects.empty())
            part = sox.Shape(part, effects);
        Add(mix, part, samples(layer.At * (1 + 0.15f * stray * wobble(seed + 2))),
            layer.Volume * (1 + 0.25f * stray * wobble(seed + 3)));
    }
    if (!recipe.Whole.empty())
    {
        SetPeak(mix, -6); // headroom for the next steps
        mix = sox.Shape(mix, recipe.Whole);
    }
    CrossFold(mix, samples(recipe.Fold));
    return mix;
}

void bakeSound(Sox& sox, const std::filesystem::path& source, const std::filesystem::path& result,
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
    for (const char* word : {"highpass", "30"}) // lower frequencies are inaudible, and use up headroom
        recipe.Whole.push_back(word);
    for (int take = 0; take < recipe.Takes; ++take)
    {
        Mix mix = render(sox, recipe, static_cast<uint32_t>(take), static_cast<uint32_t>(take) * 7919);
        if (recipe.Fold <= 0)
            EndWhereSilent(mix);
        if (mix.empty())
            throw std::runtime_error("the sound is silent");
        SetLoudness(mix, 1, UsualLoudness + recipe.Level);
        std::string name = result.stem().string() + (take > 0 ? "-" + std::to_string(take + 1) : "");
        sox.Write(result.parent_path() / (name + ".flac"), mix);
    }
}

void bakeMusic(Sox& sox, const std::string& source, const std::string& result, const std::string& font)
{
    const std::string tune = result + ".abc", midi = result + ".mid", wave = result + ".wav";
    const std::string text = ExpandTune(Files::ReadText(source));
    Files::WriteText(tune, text);
    RunProgram({"abc2midi", tune, "-o", midi, "-silent"});
    // The sound font is packed. With this option, only the instruments of this tune are unpacked, which saves time.
    RunProgram({"fluidsynth", "-ni", "-q", "-o", "synth.dynamic-sample-loading=1", "-r", std::to_string(MixRate), "-g",
                "0.6", "-F", wave, font, midi});
    Mix mix = sox.Read(wave);
    const size_t length = static_cast<size_t>(LengthOfTune(Files::ReadBytes(midi)) * MixRate) * 2;
    if (length == 0 || mix.size() < length) // these programs do not notice a full disk
        throw std::runtime_error("cannot write " + wave);
    if (text.find("\n%once") == std::string::npos)
        Fold(mix, length);
    SetLoudness(mix, 2, LoudnessOfMusic);
    sox.Write(result, mix, 2);
    for (const std::string& rest : {tune, midi, wave})
        Files::Delete(rest);
}

/// The name of a file in a list of dependencies, where a space ends a name.
std::string escaped(const std::string& file)
{
    std::string name;
    for (const char letter : file)
    {
        if (letter == ' ' || letter == '#')
            name += '\\';
        else if (letter == '$')
            name += '$';
        name += letter;
    }
    return name;
}
} // namespace

/// For the leak sanitiser: sox does not free the state of its Vorbis encoder when it closes a file.
extern "C" const char* __lsan_default_suppressions() { return "leak:lsx_realloc"; }

int main(int count, char** values)
{
    if (count < 4)
    {
        std::cerr << "bake_sounds RECIPE.sound RESULT.flac DEPENDENCIES\n"
                     "bake_sounds TUNE.abc RESULT.ogg DEPENDENCIES SOUNDFONT\n";
        return 2;
    }
    const std::string source = values[1], result = values[2];
    try
    {
        Files::CreateFolder(std::filesystem::path(result).parent_path());
        Sox sox;
        std::vector<std::string> read{source};
        if (count > 4)
            bakeMusic(sox, source, result, values[4]);
        else
            bakeSound(sox, source, result, read);
        std::string list = escaped(result) + ":";
        for (const std::string& file : read)
            list += " " + escaped(file);
        Files::WriteText(values[3], list + "\n");
    }
    catch (const std::exception& error)
    {
        std::cerr << source << ": " << error.what() << "\n";
        return 1;
    }
    return 0;
}
