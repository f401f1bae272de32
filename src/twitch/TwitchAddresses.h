#pragma once
#include <string>

namespace tarnwick
{

/// The addresses of the service that the streamer's viewers use. Each except the website can be set on the command
/// line, and is then saved for later starts. If an address is empty, no requests are sent to it.
namespace TwitchAddresses
{

/// "ircs://host:port", or "irc://host:port" for an unencrypted connection.
std::string Chat();
/// The path "/group/user/CHANNEL/chatters" below it lists who is in the chat.
std::string Chatters();
/// Address of an emote's picture, with "{0}" in place of the emote's id.
std::string EmotePictures();
/// Address of the extension's backend, which receives what viewers do.
std::string Extension();
std::string WebSite();
/// Saves the addresses from the command line at once, because the game might be killed before they are first used.
void KeepOptions();

} // namespace TwitchAddresses

} // namespace tarnwick
