#include "twitch/TwitchChatClient.h"
#include "engine/base/Text.h"
#include "engine/web/LineConnection.h"
#include "twitch/ChatLine.h"
#include "twitch/TwitchAddresses.h"

namespace tarnwick
{

namespace
{
/// The texts that the service sends. Other servers use a numeric reply.
constexpr std::string_view refusals[] = {"Login authentication failed", "Login unsuccessful",
                                         "Improperly formatted auth", "Invalid NICK"};
constexpr std::string_view wrongPassword = "464", unfitName = "432", nameInUse = "433", welcome = "001",
                           endOfNames = "366";

/// Parses "ircs://host:port". Empty if the text is not the address of a chat server.
std::optional<LineConnection::Peer> peerAt(std::string_view address)
{
    LineConnection::Peer peer{.Question = "PING :tarnwick"};
    if (address.starts_with("irc://"))
        peer.IsEncrypted = false;
    else if (!address.starts_with("ircs://"))
        return {};
    peer.Address = address.substr(address.find("//") + 2);
    if (peer.Address.empty() || peer.Address.find_first_of("/@?# ") != std::string::npos)
        return {};
    if (peer.Address.find(':', peer.Address.rfind(']') + 1) == std::string::npos)
        peer.Address += peer.IsEncrypted ? ":6697" : ":6667";
    return peer;
}

std::string inOneLine(std::string text)
{
    std::erase_if(text, [](char c) { return c == '\r' || c == '\n' || c == '\0'; });
    return text;
}

std::string_view withoutHash(std::string_view channel) { return channel.substr(channel.starts_with('#') ? 1 : 0); }
} // namespace

TwitchChatClient::TwitchChatClient() = default;
TwitchChatClient::~TwitchChatClient() = default;

void TwitchChatClient::SetLogin(const std::string& userName, const std::string& accessToken)
{
    hangUp();
    _channels.clear();
    _hasBeenIn = false;
    _userName = userName;
    _accessToken = accessToken;
}

void TwitchChatClient::JoinChannel(const std::string& channel)
{
    const std::string name = LowerCase(channel);
    if (!_channels.insert(name).second)
        return;
    if (!_connection)
        call();
    else if (_isWelcome)
        say("JOIN #" + name);
}

bool TwitchChatClient::HasJoined(const std::string& channel) const
{
    return _joinedChannels.contains(LowerCase(channel));
}

void TwitchChatClient::Send(const std::string& channel, const std::string& text)
{
    // The service treats messages that begin with a slash or a dot as commands by the streamer.
    const std::string line = inOneLine(text);
    const size_t begin = line.find_first_not_of("/. ");
    if (HasJoined(channel) && begin != std::string::npos)
        say("PRIVMSG #" + LowerCase(channel) + " :" + line.substr(begin));
}

void TwitchChatClient::OnFrame()
{
    if (!_connection)
    {
        if (_nextCall >= 0 && Time().UnscaledNow >= _nextCall)
            call();
        return;
    }
    const LineConnection* connection = _connection.get();
    for (const std::string& line : _connection->Take(MostLinesAFrame))
    {
        hear(line);
        if (_connection.get() != connection) // a listener has closed the connection
            return;
    }
    if (const std::optional<std::string> ending = _connection->Ending())
        lose(*ending);
}

void TwitchChatClient::call()
{
    hangUp();
    const std::optional<LineConnection::Peer> peer = peerAt(TwitchAddresses::Chat());
    if (!peer)
        return lose("no chat is set");
    _connection = std::make_unique<LineConnection>(*peer);
    say("CAP REQ :twitch.tv/tags twitch.tv/commands twitch.tv/membership");
    say("CAP END");
    say("PASS " + _accessToken);
    say("NICK " + _userName);
    // This must be sent last. A server that refuses the login then has nothing left to read, so its reason arrives.
    say("USER " + _userName + " 0 * :" + _userName);
}

void TwitchChatClient::hangUp()
{
    _connection.reset();
    _joinedChannels.clear();
    _isWelcome = false;
    _nextCall = -1;
}

/// Whatever strangers have written, the result is a single line that the server accepts.
void TwitchChatClient::say(std::string line)
{
    line = inOneLine(std::move(line));
    if (constexpr size_t most = LongestLineSent - 2; line.size() > most)
    {
        size_t end = most;
        while (end > 0 && (static_cast<unsigned char>(line[end]) & 0xC0) == 0x80) // do not cut within a character
            --end;
        line.resize(end);
    }
    _connection->Send(line);
}

void TwitchChatClient::hear(const std::string& text)
{
    const ChatLine line(text);
    if (line.Command == "PRIVMSG")
    {
        if (line.Parameter(0).starts_with('#') && HasJoined(std::string(withoutHash(line.Parameter(0)))))
            Deliver(line.Said());
    }
    else if (line.Command == "PING")
        say("PONG :" + std::string(line.Parameter(0)));
    else if (line.Command == "JOIN" && !EqualIgnoringCase(line.Sender, _userName))
        _joinListeners(std::string(line.Sender), std::string(withoutHash(line.Parameter(0))));
    else if (line.Command != "PART" && line.Command != "QUIT" && line.Command != "PONG")
        hearServer(line, text);
}

void TwitchChatClient::hearServer(const ChatLine& line, const std::string& text)
{
    const std::string_view said = line.Parameter(1);
    const bool isRefusal =
        line.Command == wrongPassword ||
        (line.Command == "ERROR" && line.Parameter(0).find("Bad password") != std::string_view::npos) ||
        (line.Command == "NOTICE" &&
         std::ranges::any_of(refusals, [&](std::string_view words) { return said.starts_with(words); }));
    if (isRefusal && !_isWelcome)
        return refuse(text);
    if (line.Command == "RECONNECT")
    {
        lose(text);
        _nextCall = Time().UnscaledNow;
        return;
    }
    if ((line.Command == unfitName || line.Command == nameInUse) && !_isWelcome)
        return lose(text);
    if (line.Command == welcome)
    {
        _isWelcome = true;
        for (const std::string& channel : _channels)
            say("JOIN #" + channel);
    }
    const bool isOwnJoin = line.Command == "JOIN", isEndOfNames = line.Command == endOfNames;
    if (isOwnJoin || isEndOfNames)
    {
        _joinedChannels.insert(LowerCase(withoutHash(line.Parameter(isOwnJoin ? 0 : 1))));
        _hasBeenIn = true;
        _secondsBeforeNextCall = FirstSecondsBeforeNextCall;
    }
    tell(ChatServerMessage::Kind::Text, text);
}

void TwitchChatClient::lose(const std::string& why)
{
    hangUp();
    if (_hasBeenIn)
    {
        _nextCall = Time().UnscaledNow + _secondsBeforeNextCall;
        _secondsBeforeNextCall = std::min(_secondsBeforeNextCall * 2, MostSecondsBeforeNextCall);
    }
    else
        _channels.clear();
    tell(ChatServerMessage::Kind::ConnectionError, why);
}

void TwitchChatClient::refuse(const std::string& text)
{
    hangUp();
    _channels.clear();
    _hasBeenIn = false;
    tell(ChatServerMessage::Kind::InvalidToken, text);
}

void TwitchChatClient::tell(ChatServerMessage::Kind kind, const std::string& text)
{
    // A server may send back what it has received, including the token.
    _serverListeners({kind, _accessToken.empty() ? text : Replace(text, _accessToken, "…")});
}

} // namespace tarnwick
