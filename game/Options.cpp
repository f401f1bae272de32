#include "game/Options.h"
#include <algorithm>
#include <stdexcept>

namespace tarnwick
{

namespace
{
constexpr std::array<std::string_view, 2> chatAddress{"ircs://", "irc://"}, webAddress{"https://", "http://"};
constexpr ProgramOption gameOptions[] = {
    {"scene", "NAME", "starts with this scene instead of the first one"},
    {"saves", "FOLDER", "stores saves in this folder instead of ~/.local/share/tarnwick"},
    {"backend", "URL", "finds online games at this address from now on; \"none\" turns them off"},
    {"name", "TEXT", "sets the name that other players see from now on"},
    {"chat", "URL",
     "uses this chat in streamer mode from now on: ircs://HOST:PORT, or irc://HOST:PORT without encryption",
     chatAddress},
    {"chatters", "URL", "finds the list of a channel's viewers at this address from now on; \"none\" turns it off",
     webAddress},
    {"emote-pictures", "URL", "finds pictures of emotes at this address from now on; {0} stands for the emote's id",
     webAddress},
    {"extension", "URL", "finds the backend of the viewers' extension at this address from now on", webAddress},
    {"shop", "URL", "in the demo, offers the full game on this page from now on; \"none\" hides the offer", webAddress},
    {"gles2", "", "renders with OpenGL ES 2, as on a phone"},
    {"touch", "", "shows the phone controls, and the mouse acts as a finger"},
    {"debug", "", "F1 opens the developer menu"},
    {"server", "HOST:PORT", "joins the match on this server directly, without a backend"},
    {"request", "KIND", "the kind of match to request there, such as RandomDuel or DuelInviteCodeCreate"},
    {"help", "", "shows this text"},
};
constexpr ProgramOption serverOptions[] = {
    {"listen", "HOST:PORT", "listens for clients at this address (default: 127.0.0.1:7777)"},
    {"name", "TEXT", "the name by which clients find this server among others"},
    {"backend", "URL", "the backend that sends players here and confirms who they are; see docs/hosting.md"},
    {"secret", "FILE", "contains the secret that identifies this server to the backend"},
    {"lobby", "ID", "the backend's id for this match"},
    {"region", "NAME", "the region of this server (default: EUWest)"},
    {"address", "HOST:PORT", "the address that clients connect to, if it is not the one of --listen"},
    {"challenge", "ID", "the challenge to play"},
    {"administrators", "IDS", "the ids of players who can give commands, separated by commas"},
    {"newcomers", "COUNT", "the number of clients that can be joining from one address at the same time (default: 32)"},
    {"guests", "", "admits everybody under any name, for trying things out at home"},
    {"saves", "FOLDER", "stores files in this folder instead of ~/.local/share/tarnwick-server"},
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
        const auto isAddress = [&](std::string_view scheme)
        {
            return value.starts_with(scheme) && value.find_first_of(":/?#", scheme.size()) != scheme.size() &&
                   value.size() > scheme.size();
        };
        if (!usual.empty() && value != "none" && !isAddress(usual) && !isAddress(other))
            throw std::invalid_argument("--" + name + " needs an address such as " + std::string(usual) + "HOST or " +
                                        std::string(other) + "HOST, not '" + value + "'.");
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
        line.resize(std::max<size_t>(line.size() + 1, 25), ' ');
        text += line + std::string(option.Meaning) + "\n";
    }
    return text;
}

} // namespace tarnwick
