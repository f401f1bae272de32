#pragma once
#include "core/foundation/Singleton.h"
#include <array>

namespace tarnwick
{

struct ChatMessage;

/// Tells viewers which commands they can type, and asks them to wait if the game has not started.
class TwitchCommandDocsManager : public Singleton<TwitchCommandDocsManager>
{
public:
    /// "https://host" of a website that lists all enemies under "/twitch/". If empty, they are listed in the chat.
    std::string SiteAddress;
    /// The same help is not repeated within this time, whoever asks. It can still be read in the chat, and other
    /// viewers are waiting for answers.
    static constexpr double SecondsBetweenSameHelp = 60;

    static void Describe(TypeOf<TwitchCommandDocsManager>& type);
    void Initialize();

    std::string GetCommandsString() const;
    std::string GetAdminCommandsString() const;
    void SendEnemyCostList();

private:
    /// The kinds of help, and the earliest unscaled time at which each may be repeated.
    enum class Help
    {
        Commands,
        AdminCommands,
        Enemies,
        Count
    };

    void onTwitchChatMessage(const ChatMessage& message);
    bool isDue(Help help);

    bool _hasAddedChatListener = false;
    std::array<double, static_cast<size_t>(Help::Count)> _nextHelp{};
};

} // namespace tarnwick
