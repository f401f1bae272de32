#include "engine/base/Files.h"
#include "tools/sounds/Mix.h"
#include "tools/sounds/Program.h"
#include "tools/sounds/Recipe.h"
#include "tools/sounds/Tune.h"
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

size_t samples(float seconds) { return static_cast<size_t>(std::max(0.0f, seconds) * MixRate); }

void bakeSound(const std::filesystem::path& source, const std::string& result, const std::string& scratch,
               std::vector<std::string>& read)
{
    Recipe recipe = ReadRecipe(Files::ReadText(source),
                               [&](const std::string& name)
                               {
                                   auto file = Files::Within(source.parent_path(), name + ".sound");
                                   if (!file || !Files::FileExists(*file))
                                       throw std::runtime_error("there is no recipe '" + name + "'");
                                   read.push_back(*file);
                                   return Files::ReadText(*file);
                               });
    Mix mix;
    for (const Recipe::Layer& layer : recipe.Layers)
    {
        sox({"-r", std::to_string(MixRate), "-c", "1", "-n"}, with(raw(1), scratch), layer.Effects);
        Add(mix, ReadMix(scratch), samples(layer.At), layer.Volume);
    }
    if (!recipe.Whole.empty())
    {
        SetPeak(mix, -6); // room for what comes
        WriteMix(scratch, mix);
        sox(with(raw(1), scratch), with(raw(1), scratch + "2"), recipe.Whole);
        mix = ReadMix(scratch + "2");
    }
    CrossFold(mix, samples(recipe.Fold));
    SetPeak(mix, recipe.Level);
    WriteMix(scratch, mix);
    sox(with(raw(1), scratch), {"-b", "16", "-t", "flac", result}, {});
}

void bakeMusic(const std::string& source, const std::string& result, const std::string& scratch,
               const std::string& font)
{
    std::string midi = scratch + ".mid", wave = scratch + ".wav";
    RunProgram({"abc2midi", source, "-o", midi, "-silent"});
    RunProgram({"fluidsynth", "-ni", "-q", "-r", std::to_string(MixRate), "-g", "0.6", "-F", wave, font, midi});
    sox({wave}, with(raw(2), scratch), {});
    Mix mix = ReadMix(scratch);
    if (Files::ReadText(source).find("\n%once") == std::string::npos)
        Fold(mix, static_cast<size_t>(LengthOfTune(Files::ReadBytes(midi)) * MixRate) * 2);
    SetPeak(mix, -1);
    WriteMix(scratch, mix);
    sox(with(raw(2), scratch), {"-t", "ogg", "-C", "4", result}, {});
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
    for (const char* rest : {"", "2", ".mid", ".wav"})
        Files::Delete(scratch + rest);
    return status;
}
