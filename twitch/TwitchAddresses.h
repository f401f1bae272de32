#pragma once
#include <string>

namespace tarnwick
{

/// Where the service is found that a streamer's viewers use. Each but the web site is an option of the command line,
/// which is kept for the next start; nothing is asked of one that is empty.
namespace TwitchAddresses
{

/// "ircs://host:port", or "irc://host:port" for one without encryption.
std::string Chat();
/// Below it, "/group/user/CHANNEL/chatters" lists who is there.
std::string Chatters();
/// Of an emote's picture, with "{0}" in place of its id.
std::string EmotePictures();
/// Of what viewers do in the extension.
std::string Extension();
std::string WebSite();
/// Keeps what the command line says at once: the game may be killed before anybody asks.
void KeepOptions();

} // namespace TwitchAddresses

} // namespace tarnwick
