#include "tools/sounds/Recipe.h"
#include <algorithm>
#include <set>
#include <sstream>
#include <stdexcept>

namespace tarnwick
{

namespace
{
/// The effects that neither read nor write files.
const std::set<std::string> Effects{
    "allpass",   "band",  "bandpass", "bandreject", "bass",    "bend",    "chorus",  "compand",  "contrast",
    "dcshift",   "echo",  "echos",    "equalizer",  "fade",    "flanger", "gain",    "highpass", "lowpass",
    "overdrive", "pad",   "phaser",   "pitch",      "repeat",  "reverb",  "reverse", "sinc",     "speed",
    "stretch",   "synth", "tempo",    "treble",     "tremolo", "trim",    "vol"};
const std::set<std::string> Words{"sine",       "square",    "triangle",  "sawtooth",   "trapezium", "exp",    "noise",
                                  "whitenoise", "tpdfnoise", "pinknoise", "brownnoise", "pluck",     "create", "mix",
                                  "amod",       "fmod",      "q",         "h",          "t",         "l",      "p"};

/// True for a number with its unit, a list or range of numbers, a switch, or one of the known words. Never true for the
/// name of another effect or of a file.
bool isArgument(const std::string& word)
{
    constexpr std::string_view inNumbers = "0123456789.,:+-%/=";
    if (Words.contains(word) ||
        (word.size() == 2 && word[0] == '-' && std::islower(static_cast<unsigned char>(word[1]))))
        return true;
    bool hasDigit = std::any_of(word.begin(), word.end(), [](unsigned char letter) { return std::isdigit(letter); });
    size_t unit = word.find_last_not_of("abcdefghijklmnopqrstuvwxyz");
    return hasDigit && word.substr(0, unit + 1).find_first_not_of(inNumbers) == std::string::npos;
}

void read(Recipe& recipe, const std::string& text, const std::function<std::string(const std::string&)>& other,
          int depth)
{
    std::istringstream lines(text);
    std::string line;
    Recipe::Words* effects = nullptr;
    for (int number = 1; std::getline(lines, line); ++number)
    {
        auto fail = [&](const std::string& what)
        { throw std::runtime_error("line " + std::to_string(number) + ": " + what); };
        std::istringstream words(line.substr(0, line.find('#')));
        auto value = [&]
        {
            float number = 0;
            if (!(words >> number))
                fail("a number is missing");
            return number;
        };
        std::string word;
        if (!(words >> word))
            continue;
        if (word == "like")
        {
            if (!(words >> word) || depth > 8)
                fail("'like' needs the name of another recipe");
            read(recipe, other(word), other, depth + 1);
        }
        else if (word == "layer" || word == "part")
        {
            Recipe::Layer& layer = recipe.Layers.emplace_back();
            effects = &layer.Effects;
            if (word == "part")
            {
                if (!(words >> word) || depth > 8)
                    fail("'part' needs the name of another recipe");
                auto part = std::make_shared<Recipe>();
                read(*part, other(word), other, depth + 1);
                layer.Part = part;
            }
            while (words >> word)
            {
                if (word != "volume" && word != "at")
                    fail("a layer can have 'volume' and 'at', but not '" + word + "'");
                (word == "at" ? recipe.Layers.back().At : recipe.Layers.back().Volume) = value();
            }
        }
        else if (word == "whole")
            effects = &recipe.Whole;
        else if (word == "level")
            recipe.Level = value();
        else if (word == "fold")
            recipe.Fold = value();
        else if (word == "takes")
            recipe.Takes = static_cast<int>(value());
        else if (!Effects.contains(word))
            fail("unknown word '" + word + "'");
        else if (!effects)
            fail("'" + word + "' must come after a 'layer'");
        else
        {
            effects->push_back(word);
            while (words >> word)
            {
                if (!isArgument(word))
                    fail("'" + word + "' is not a setting of an effect");
                effects->push_back(word);
            }
        }
    }
}
} // namespace

bool IsEffect(const std::string& word) { return Effects.contains(word); }

Recipe ReadRecipe(const std::string& text, const std::function<std::string(const std::string&)>& other)
{
    Recipe recipe;
    read(recipe, text, other, 0);
    if (recipe.Layers.empty())
        throw std::runtime_error("the recipe has no layer");
    return recipe;
}

} // namespace tarnwick
