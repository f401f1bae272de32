#pragma once
#include <functional>
#include <string>
#include <sys/types.h>
#include <vector>

namespace tarnwick
{

/// What the chat servers of tests want of whoever logs in.
inline constexpr const char* RightToken = "oauth:right";

/// A real chat server, ngIRCd, on this machine. It ends with this.
class ChatServer
{
public:
    /// Throws where it cannot be started.
    explicit ChatServer(bool isEncrypted = false);
    ~ChatServer();
    ChatServer(const ChatServer&) = delete;

    /// "127.0.0.1:PORT".
    std::string Address;
    /// "irc://127.0.0.1:PORT".
    std::string Url() const { return "irc://" + Address; }
    /// A file with the certificate that it made for itself.
    std::string Certificate() const { return _folder + "/cert.pem"; }

private:
    void begin(bool isEncrypted);

    const std::string _folder;
    pid_t _process = -1;
};

/// A connection that reads and writes lines without ever waiting. Pings are answered.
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
    /// What has come since.
    std::vector<std::string> Take();

private:
    void flush();
    int _socket;
    std::string _heard, _toSend;
};

/// Somebody who watches, on a connection of his own.
class ChatViewer
{
public:
    ChatViewer(const std::string& address, std::string name, const std::string& channel);

    const std::string Name;
    /// All that others have said, oldest first.
    std::vector<std::string> Heard;

    void Say(const std::string& text);
    /// To be called now and then. What he says before he is in the channel waits until he is.
    void Serve();
    bool IsIn() const { return _isIn; }
    /// Whether such words are among what he has heard.
    bool HasHeard(const std::string& words) const;

private:
    const std::string _channel;
    ChatSocket _socket;
    bool _isIn = false;
    std::vector<std::string> _toSay;
};

/// A chat server that says what a test tells it to, in the service's dialect. It lets in whoever has the right token,
/// and works only while it is asked to.
class ChatServerByHand
{
public:
    ChatServerByHand();
    ~ChatServerByHand();
    ChatServerByHand(const ChatServerByHand&) = delete;

    /// "irc://127.0.0.1:PORT".
    std::string Url;
    /// All lines that have come.
    std::vector<std::string> Heard;
    int Logins = 0;
    /// What it wants of whoever logs in.
    std::string Token = RightToken;

    void Serve();
    /// To everybody who is connected.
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
