#include "backend/GamePort.h"
#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
template <class A>
bool isBound(int socket, const A& address, size_t size = sizeof(A))
{
    return bind(socket, reinterpret_cast<const sockaddr*>(&address), static_cast<socklen_t>(size)) == 0;
}

bool isSomebodyListening(int port)
{
    const int probe = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    const bool isFree = probe < 0 || isBound(probe, address);
    close(probe);
    return !isFree;
}
} // namespace

std::shared_ptr<const GamePort> GamePort::TryHold(int port)
{
    // This name does not create a file. The system releases it when its process ends.
    const std::string name = "tarnwick-game-port-" + std::to_string(port);
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    name.copy(address.sun_path + 1, sizeof address.sun_path - 1);
    const std::shared_ptr<const GamePort> held(new GamePort(socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0)));
    const bool isHeld = isBound(held->_claim, address, offsetof(sockaddr_un, sun_path) + 1 + name.size());
    return isHeld && !isSomebodyListening(port) ? held : nullptr;
}

std::string GamePort::HostToListenAt(const std::string& host)
{
    const int probe = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    const bool isHere = inet_pton(AF_INET, host.c_str(), &address.sin_addr) == 1 && isBound(probe, address);
    close(probe);
    return isHere ? host : "0.0.0.0";
}

GamePort::~GamePort() { close(_claim); }

} // namespace tarnwick
