#include "twitch/TwitchAddresses.h"
#include "core/settings/KeptOption.h"
#include "engine/world/App.h"

namespace tarnwick::TwitchAddresses
{

std::string Chat()
{
    const std::string address = KeptAddress("chat", "twitch.chat");
    return App::Current().Preferences.Has("twitch.chat") ? address : "ircs://irc.chat.twitch.tv:6697";
}

std::string Chatters() { return KeptAddress("chatters", "twitch.chatters"); }
std::string EmotePictures() { return KeptAddress("emote-pictures", "twitch.emotePictures"); }
std::string Extension() { return KeptAddress("extension", "twitch.extension"); }
std::string WebSite() { return "https://www.twitch.tv"; }

void KeepOptions() { Chat(), Chatters(), EmotePictures(), Extension(); }

} // namespace tarnwick::TwitchAddresses
