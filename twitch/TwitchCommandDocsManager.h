#pragma once
#include "core/foundation/Singleton.h"
#include <array>

namespace tarnwick
{

struct ChatMessage;

/// Tells viewers what they can type, and asks them to wait before the game has begun.
class TwitchCommandDocsManager : public Singleton<TwitchCommandDocsManager>
{
public:
    /// "https://host" of a site that lists all enemies below "/twitch/"; without one they are listed in the chat.
    std::string SiteAddress;
    /// The same help comes no sooner again, whoever asks: it still stands in the chat, and others wait for answers.
    static constexpr double SecondsBetweenSameHelp = 60;

    static void Describe(TypeOf<TwitchCommandDocsManager>& type);
    void Initialize();

    std::string GetCommandsString() const;
    std::string GetAdminCommandsString() const;
    void SendEnemyCostList();

private:
    /// Each kind of help, and when it may come again in unscaled time.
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
