#include "engine/web/HostLookup.h"
#include <arpa/inet.h>
#include <atomic>
#include <netdb.h>
#include <thread>

namespace tarnwick
{

struct HostLookup::State
{
    std::atomic<bool> IsDone = false;
    std::string Address;
};

HostLookup::HostLookup(std::string host) : _state(std::make_shared<State>())
{
    std::thread(
        [state = _state, host = std::move(host)]
        {
            addrinfo wanted{}, *found = nullptr;
            wanted.ai_family = AF_INET;
            wanted.ai_socktype = SOCK_STREAM;
            char address[INET_ADDRSTRLEN] = {};
            if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) == 0 && found)
            {
                const sockaddr_in* first = reinterpret_cast<const sockaddr_in*>(found->ai_addr);
                inet_ntop(AF_INET, &first->sin_addr, address, sizeof(address));
            }
            if (found)
                freeaddrinfo(found);
            state->Address = address;
            state->IsDone = true;
        })
        .detach();
}

bool HostLookup::IsDone() const { return _state->IsDone; }

const std::string& HostLookup::Address() const { return _state->Address; }

} // namespace tarnwick
