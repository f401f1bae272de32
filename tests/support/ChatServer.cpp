#include "tests/support/ChatServer.h"
#include <algorithm>
#include <arpa/inet.h>
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace tarnwick
{

namespace
{
sockaddr_in here(int port)
{
    return {
        .sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
}

/// Listens on a free port. Returns the socket and the port.
std::pair<int, int> listenAnywhere()
{
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    sockaddr_in address = here(0);
    socklen_t size = sizeof address;
    auto* any = reinterpret_cast<sockaddr*>(&address);
    if (bind(listener, any, size) || listen(listener, 8) || getsockname(listener, any, &size))
        throw std::runtime_error("no port is free");
    return {listener, ntohs(address.sin_port)};
}

/// Returns a negative number if nobody listens there.
int callTo(int port)
{
    const int caller = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const sockaddr_in address = here(port);
    if (connect(caller, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
    {
        close(caller);
        return -1;
    }
    fcntl(caller, F_SETFL, O_NONBLOCK);
    return caller;
}

int portOf(const std::string& address) { return std::stoi(address.substr(address.rfind(':') + 1)); }

std::string newFolder()
{
    static std::atomic<int> count = 0;
    const std::string folder = std::filesystem::temp_directory_path() /
                               ("tarnwick-chat-" + std::to_string(getpid()) + "-" + std::to_string(++count));
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms(0755));
    return folder;
}
} // namespace

ChatServer::ChatServer(bool isEncrypted) : _folder(newFolder())
{
    if (isEncrypted &&
        std::system(("openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 "
                     "-subj /CN=127.0.0.1 -addext subjectAltName=IP:127.0.0.1 -keyout " +
                     _folder + "/key.pem -out " + Certificate() + " 2>/dev/null && chmod 644 " + _folder + "/key.pem")
                        .c_str()) != 0)
        throw std::runtime_error("openssl cannot create a certificate");
    // Another program may take the port before the server does.
    for (int attempt = 0; attempt < 5; ++attempt)
    {
        begin(isEncrypted);
        for (int wait = 0; wait < 500; ++wait)
        {
            if (const int caller = callTo(portOf(Address)); caller >= 0)
            {
                close(caller);
                if (waitpid(_process, nullptr, WNOHANG) == 0)
                    return;
            }
            if (waitpid(_process, nullptr, WNOHANG) != 0)
                break;
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }
    throw std::runtime_error("ngircd does not start");
}

void ChatServer::begin(bool isEncrypted)
{
    const auto [listener, port] = listenAnywhere();
    close(listener);
    Address = "127.0.0.1:" + std::to_string(port);
    const std::string configuration = _folder + "/ngircd.conf";
    std::ofstream file(configuration);
    file << "[Global]\nName = chat.test\nInfo = Tests\nListen = 127.0.0.1\nMotdPhrase = Hello\nPassword = "
         << RightToken << "\n";
    if (!isEncrypted)
        file << "Ports = " << port << "\n";
    if (geteuid() == 0)
        file << "ServerUID = nobody\nServerGID = nogroup\n";
    // A test has many fast viewers, all from the same address.
    file << "[Limits]\nMaxConnections = 0\nMaxConnectionsIP = 0\nMaxNickLength = 31\nMaxPenaltyTime = 0\n"
            "[Options]\nDNS = no\nIdent = no\nPAM = no\n";
    if (isEncrypted)
        file << "[SSL]\nCertFile = " << Certificate() << "\nKeyFile = " << _folder << "/key.pem\nPorts = " << port
             << "\n";
    file.close();
    _process = fork();
    if (_process == 0)
    {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        if (freopen("/dev/null", "w", stdout) && freopen("/dev/null", "w", stderr))
            // only root's PATH contains it
            execl("/usr/sbin/ngircd", "ngircd", "-n", "-f", configuration.c_str(), nullptr);
        _exit(127);
    }
}

ChatServer::~ChatServer()
{
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
    std::error_code error;
    std::filesystem::remove_all(_folder, error);
}

ChatSocket::ChatSocket(ChatSocket&& other) noexcept
    : _socket(std::exchange(other._socket, -1)), _heard(std::move(other._heard)), _toSend(std::move(other._toSend))
{
}
ChatSocket& ChatSocket::operator=(ChatSocket&& other) noexcept
{
    std::swap(_socket, other._socket);
    _heard = std::move(other._heard);
    _toSend = std::move(other._toSend);
    return *this;
}
ChatSocket::~ChatSocket() { Close(); }

void ChatSocket::Close()
{
    if (_socket >= 0)
        close(std::exchange(_socket, -1));
}

void ChatSocket::SendRaw(const std::string& bytes)
{
    _toSend += bytes;
    flush();
}

void ChatSocket::flush()
{
    if (_socket < 0 || _toSend.empty())
        return;
    const ssize_t count = send(_socket, _toSend.data(), _toSend.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
    if (count > 0)
        _toSend.erase(0, static_cast<size_t>(count));
}

std::vector<std::string> ChatSocket::Take()
{
    flush();
    char bytes[16'384];
    ssize_t count = 0;
    while (_socket >= 0 && (count = recv(_socket, bytes, sizeof bytes, MSG_DONTWAIT)) > 0)
        _heard.append(bytes, static_cast<size_t>(count));
    if (_socket >= 0 && count == 0)
        Close();
    std::vector<std::string> lines;
    for (size_t end = _heard.find('\n'); end != std::string::npos; end = _heard.find('\n'))
    {
        std::string line = _heard.substr(0, end);
        _heard.erase(0, end + 1);
        if (line.ends_with('\r'))
            line.pop_back();
        if (line.starts_with("PING "))
            Send("PONG " + line.substr(5));
        else
            lines.push_back(std::move(line));
    }
    return lines;
}

ChatViewer::ChatViewer(const std::string& address, std::string name, const std::string& channel)
    : Name(std::move(name)), _channel("#" + channel), _socket(callTo(portOf(address)))
{
    _socket.Send(std::string("PASS ") + RightToken);
    _socket.Send("NICK " + Name);
    _socket.Send("USER " + Name + " 0 * :" + Name);
    _socket.Send("JOIN " + _channel);
}

void ChatViewer::Say(const std::string& text)
{
    _toSay.push_back(text);
    Serve();
}

void ChatViewer::Serve()
{
    for (const std::string& line : _socket.Take())
    {
        _isIn = _isIn || line.find(" 366 ") != std::string::npos;
        if (const size_t said = line.find(" PRIVMSG "); said != std::string::npos)
            Heard.push_back(line.substr(line.find(" :", said) + 2));
    }
    if (_isIn)
        for (const std::string& text : std::exchange(_toSay, {}))
            _socket.Send("PRIVMSG " + _channel + " :" + text);
}

bool ChatViewer::HasHeard(const std::string& words) const
{
    return std::ranges::any_of(Heard, [&](const std::string& text) { return text.find(words) != std::string::npos; });
}

namespace
{
int listenFor(std::string& url)
{
    const auto [listener, port] = listenAnywhere();
    url = "irc://127.0.0.1:" + std::to_string(port);
    return listener;
}
} // namespace

ChatServerByHand::ChatServerByHand() : _socket(listenFor(Url)) {}
ChatServerByHand::~ChatServerByHand() { close(_socket); }

void ChatServerByHand::Serve()
{
    for (int guest = 0; (guest = accept4(_socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;)
        _guests.push_back({ChatSocket(guest)});
    for (Guest& guest : _guests)
        for (const std::string& line : guest.Socket.Take())
        {
            Heard.push_back(line);
            answer(guest, line);
        }
    std::erase_if(_guests, [](const Guest& guest) { return !guest.Socket.IsOpen(); });
}

void ChatServerByHand::answer(Guest& guest, const std::string& line)
{
    const std::string server = ":tmi.test ", rest = line.substr(std::min(line.find(' ') + 1, line.size()));
    if (line.starts_with("PASS "))
        guest.Password = rest;
    else if (line.starts_with("NICK "))
    {
        guest.Name = rest;
        if (guest.Password != Token)
            return guest.Socket.Send(server + "NOTICE * :Login authentication failed");
        ++Logins;
        guest.Socket.Send(server + "001 " + guest.Name + " :Welcome, GLHF!");
    }
    else if (line.starts_with("JOIN "))
    {
        guest.Socket.Send(":" + guest.Name + "!" + guest.Name + "@test JOIN " + rest);
        guest.Socket.Send(server + "366 " + guest.Name + " " + rest + " :End of /NAMES list");
    }
}

void ChatServerByHand::Say(const std::string& line) { SayRaw(line + "\r\n"); }

void ChatServerByHand::SayRaw(const std::string& bytes)
{
    for (Guest& guest : _guests)
        guest.Socket.SendRaw(bytes);
}

} // namespace tarnwick
