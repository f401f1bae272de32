#pragma once
#include <functional>
#include <string>
#include <sys/types.h>
#include <vector>

namespace tarnwick
{

/// The token that a test's chat server requires for logging in.
inline constexpr const char* RightToken = "oauth:right";

/// A real chat server, ngIRCd, on this machine. Stopped by the destructor.
class ChatServer
{
public:
    /// Throws if it cannot be started.
    explicit ChatServer(bool isEncrypted = false);
    ~ChatServer();
    ChatServer(const ChatServer&) = delete;

    /// "127.0.0.1:PORT".
    std::string Address;
    /// "irc://127.0.0.1:PORT".
    std::string Url() const { return "irc://" + Address; }
    /// A file with the server's self-signed certificate.
    std::string Certificate() const { return _folder + "/cert.pem"; }

private:
    void begin(bool isEncrypted);

    const std::string _folder;
    pid_t _process = -1;
};

/// A connection that reads and writes lines without blocking. It answers pings by itself.
class ChatSocket
{
public:
    explicit ChatSocket(int socket) : _socket(socket) {}
    ~ChatSocket();
    ChatSocket(ChatSocket&& other) noexcept;
    ChatSocket& operator=(ChatSocket&& other) noexcept;

    bool IsOpen() const { return _socket >= 0; }
    void Close();
    void Send(const std::string& line) { SendRaw(line + "\r\n"); }
    void SendRaw(const std::string& bytes);
    /// Returns the lines received since the last call.
    std::vector<std::string> Take();

private:
    void flush();
    int _socket;
    std::string _heard, _toSend;
};

/// A viewer of the chat, with a connection of their own.
class ChatViewer
{
public:
    ChatViewer(const std::string& address, std::string name, const std::string& channel);

    const std::string Name;
    /// Everything that others have said, oldest first.
    std::vector<std::string> Heard;

    void Say(const std::string& text);
    /// Call it regularly. Anything said before the viewer has joined the channel is sent afterwards.
    void Serve();
    bool IsIn() const { return _isIn; }
    /// True if these words are in anything the viewer has heard.
    bool HasHeard(const std::string& words) const;

private:
    const std::string _channel;
    ChatSocket _socket;
    bool _isIn = false;
    std::vector<std::string> _toSay;
};

/// A chat server that speaks the service's dialect and says what a test tells it to. It lets in anyone with the right
/// token, and only works while it is called.
class ChatServerByHand
{
public:
    ChatServerByHand();
    ~ChatServerByHand();
    ChatServerByHand(const ChatServerByHand&) = delete;

    /// "irc://127.0.0.1:PORT".
    std::string Url;
    /// All lines received.
    std::vector<std::string> Heard;
    int Logins = 0;
    /// The token it requires for logging in.
    std::string Token = RightToken;

    void Serve();
    /// Sends a line to everybody who is connected.
    void Say(const std::string& line);
    void SayRaw(const std::string& bytes);
    void HangUp() { _guests.clear(); }
    bool HasGuest() const { return !_guests.empty(); }

private:
    struct Guest
    {
        ChatSocket Socket;
        std::string Password, Name;
    };
    void answer(Guest& guest, const std::string& line);
    const int _socket;
    std::vector<Guest> _guests;
};

} // namespace tarnwick
