/*
 * Defines the command lines of the game and of the match server, and turns their words into a map.
 * Each program has one table, which drives both ReadOptions, where the words are checked against
 * it, and Usage, where it is printed. A mistake leaves ReadOptions as std::invalid_argument, which
 * both programs catch to print the message and the usage. KeyringName works apart from the tables
 * and derives a name from the save folder.
 */
#include "game/Options.h"
#include "engine/base/Files.h"
#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace tarnwick
{

namespace
{
constexpr std::array<std::string_view, 2> chatAddress{"ircs://", "irc://"}, webAddress{"https://", "http://"};
// Names are written without dashes and must be unique within a table, because the search stops at
// the first match. An empty second field makes the option a switch.
constexpr ProgramOption gameOptions[] = {
    {"scene", "NAME", "starts with this scene instead of the first one"},
    {"saves", "FOLDER", "stores saves in this folder instead of ~/.local/share/tarnwick"},
    {"backend", "URL", "the backend for online games (remembered); \"none\" turns them off"},
    {"name", "TEXT", "the name that other players see (remembered)"},
    {"chat", "URL", "the chat for streamer mode (remembered): ircs://HOST:PORT, or irc://HOST:PORT without encryption",
     chatAddress},
    {"chatters", "URL", "the server with the list of a channel's viewers (remembered); \"none\" turns it off",
     webAddress},
    {"emote-pictures", "URL", "the address of the pictures of emotes (remembered); {0} stands for the emote's id",
     webAddress},
    {"extension", "URL", "the backend of the viewers' extension (remembered)", webAddress},
    {"shop", "URL", "in the demo, the page that sells the full game (remembered); \"none\" hides the offer",
     webAddress},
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
    {"backend-at", "HOST:PORT", "where this server reaches the backend if both run on the same machine"},
    {"secret", "FILE", "contains the secret that identifies this server to the backend"},
    {"lobby", "ID", "the backend's id for this match"},
    {"region", "NAME", "the region of this server (default: EUWest)"},
    {"address", "HOST:PORT", "the address that clients connect to, if it is not the one of --listen"},
    {"challenge", "ID", "the challenge to play"},
    {"administrators", "IDS", "the ids of players who can give commands, separated by commas"},
    {"newcomers", "COUNT", "how many clients from one IP address can be joining at the same time (default: 32)"},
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
        // For "--saves=A", dashes is 2, equals is 7 and the name is "saves". Without "=", equals
        // is npos and substr stops at the end of the word. The min is for words that are empty or
        // all dashes: there the search returns npos, and substr would throw std::out_of_range,
        // which the callers do not catch.
        const size_t dashes = std::min(word.find_first_not_of('-'), word.size()), equals = word.find('=');
        const bool hasEquals = equals != std::string::npos;
        const std::string name = word.substr(dashes, equals - dashes);
        const ProgramOption* option = optionNamed(name);
        // Unknown names with one dash, such as "-game_mode=duel", are skipped here. A known one, such as "-saves=A", is
        // a typing mistake. If it were skipped, the game would write to the real saves.
        if (dashes == 1 && hasEquals && !option)
            continue;
        // Stray words end here too: in "--touch yes", the switch takes no value, so "yes" is read
        // as an option of its own.
        if (dashes != 2 || !option)
            throw std::invalid_argument("There is no option '" + word + "'.");

        std::string value = hasEquals ? word.substr(equals + 1) : "";
        if (option->Value.empty() && hasEquals)
            throw std::invalid_argument("--" + name + " takes no value.");
        // A next word with a leading dash is not taken, so "--name --touch" fails for lack of a
        // value instead of swallowing the switch. A value that begins with a dash must be written
        // as "--name=-x".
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
        // Options without schemes have an empty `usual` and skip this check.
        if (!usual.empty() && value != "none" && !isAddress(usual) && !isAddress(other))
            throw std::invalid_argument("--" + name + " needs an address such as " + std::string(usual) + "HOST or " +
                                        std::string(other) + "HOST, not '" + value + "'.");
        // A repeated option keeps its last value. Switches are stored with an empty value, so test
        // for them with contains().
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
        // Aligns the meanings at column 25, with at least one space before them: "  --backend-at
        // HOST:PORT" has 24 characters and gets exactly one.
        line.resize(std::max<size_t>(line.size() + 1, 25), ' ');
        text += line + std::string(option.Meaning) + "\n";
    }
    return text;
}

std::string KeyringName(const std::string& saves)
{
    // Gives different spellings of one folder the same text. weakly_canonical resolves links and
    // ".." and accepts a folder that does not exist yet.
    const auto whole = [](const std::string& folder)
    {
        std::error_code error;
        const auto path = std::filesystem::weakly_canonical(std::filesystem::absolute(folder), error);
        // A trailing slash leaves the path without a file name. Its parent is then the folder
        // itself, so "A/" and "A" match.
        return (path.has_filename() ? path : path.parent_path()).string();
    };
    const std::string folder = whole(saves), usual = whole(Folders::Of("tarnwick", {}).PlayerData);
    // The path is part of the name, so secrets stored for a folder are no longer found after it is
    // moved or renamed.
    return folder == usual ? "Tarnwick" : "Tarnwick in " + folder;
}

} // namespace tarnwick
