#include "game/Options.h"
#include <algorithm>
#include <stdexcept>

namespace tarnwick
{

namespace
{
constexpr std::array<std::string_view, 2> chatAddress{"ircs://", "irc://"}, webAddress{"https://", "http://"};
constexpr ProgramOption gameOptions[] = {
    {"scene", "NAME", "another scene than the first"},
    {"saves", "FOLDER", "keeps saves there, not in ~/.local/share/tarnwick"},
    {"backend", "URL", "where online games are found, from now on; \"none\" for nowhere"},
    {"name", "TEXT", "how other players see you, from now on"},
    {"chat", "URL", "the chat of the streamer's mode, from now on; ircs://HOST:PORT, or irc:// without encryption",
     chatAddress},
    {"chatters", "URL", "where that mode finds a channel's viewers listed, from now on; \"none\" for nowhere",
     webAddress},
    {"emote-pictures", "URL", "where it finds the picture of an emote, with {0} for the emote's id, from now on",
     webAddress},
    {"extension", "URL", "where its extension keeps what viewers do there, from now on", webAddress},
    {"shop", "URL", "where the demo sells the whole game, from now on; \"none\" for nowhere", webAddress},
    {"gles2", "", "draws as a phone does, with OpenGL ES 2"},
    {"touch", "", "the mouse is a finger on the controls of a phone"},
    {"debug", "", "F1 opens a menu for developers"},
    {"server", "HOST:PORT", "begins with the match of that server, without a backend"},
    {"request", "KIND", "what it is asked for: RandomDuel, DuelInviteCodeCreate and so on"},
    {"help", "", "shows this text"},
};
constexpr ProgramOption serverOptions[] = {
    {"listen", "HOST:PORT", "where clients reach it; 127.0.0.1:7777 unless said otherwise"},
    {"name", "TEXT", "by which clients tell it from others"},
    {"backend", "URL", "which sends players here, and says who they are; docs/hosting.md"},
    {"secret", "FILE", "by which it knows this server"},
    {"lobby", "ID", "by which it knows this match"},
    {"region", "NAME", "where this server stands; EUWest unless said otherwise"},
    {"address", "HOST:PORT", "by which clients reach it, where it listens at another"},
    {"challenge", "ID", "of the challenge that is played"},
    {"administrators", "IDS", "players whose commands it obeys, with commas between them"},
    {"newcomers", "COUNT", "who may be about to join from one address at the same time; 32 unless said otherwise"},
    {"guests", "", "lets in whoever comes, under the name that he gives: for trying things out at home"},
    {"saves", "FOLDER", "keeps its files there, not in ~/.local/share/tarnwick-server"},
    {"help", "", "shows this text"},
};
} // namespace

std::span<const ProgramOption> GameOptions() { return gameOptions; }
std::span<const ProgramOption> ServerOptions() { return serverOptions; }

std::map<std::string, std::string> ReadOptions(const std::vector<std::string>& words,
                                               std::span<const ProgramOption> options)
{
    const auto optionNamed = [&](std::string_view name)
    {
        const auto found = std::ranges::find(options, name, &ProgramOption::Name);
        return found == options.end() ? nullptr : &*found;
    };
    std::map<std::string, std::string> given;
    for (size_t i = 0; i < words.size(); ++i)
    {
        const std::string word = words[i] == "-h" ? "--help" : words[i];
        const size_t dashes = std::min(word.find_first_not_of('-'), word.size()), equals = word.find('=');
        const bool hasEquals = equals != std::string::npos;
        const std::string name = word.substr(dashes, equals - dashes);
        const ProgramOption* option = optionNamed(name);
        // Words like "-game_mode=duel" are skipped here. But "-saves=A" is a typing mistake, and skipping it would
        // write to the real saves.
        if (dashes == 1 && hasEquals && !option)
            continue;
        if (dashes != 2 || !option)
            throw std::invalid_argument("There is no option '" + word + "'.");

        std::string value = hasEquals ? word.substr(equals + 1) : "";
        if (option->Value.empty() && hasEquals)
            throw std::invalid_argument("--" + name + " takes no value.");
        if (!option->Value.empty() && !hasEquals && i + 1 < words.size() && !words[i + 1].starts_with('-'))
            value = words[++i];
        if (!option->Value.empty() && value.empty())
            throw std::invalid_argument("--" + name + " needs a value.");
        const auto& [usual, other] = option->Schemes;
        if (!usual.empty() && value != "none" && !value.starts_with(usual) && !value.starts_with(other))
            throw std::invalid_argument("--" + name + " needs an address that begins with " + std::string(usual) +
                                        " or " + std::string(other) + ", not '" + value + "'.");
        given[name] = value;
    }
    return given;
}

std::string Usage(std::string_view program, std::span<const ProgramOption> options)
{
    std::string text = "Usage: " + std::string(program) + " [OPTION …]\n";
    for (const ProgramOption& option : options)
    {
        std::string line = "  --" + std::string(option.Name) + " " + std::string(option.Value);
        line.resize(std::max<size_t>(line.size() + 1, 20), ' ');
        text += line + std::string(option.Meaning) + "\n";
    }
    return text;
}

} // namespace tarnwick
