#pragma once
#include "engine/session/Transport.h"
#include <memory>
#include <optional>

namespace tarnwick
{

/// Packets over UDP.
class EnetTransport : public Transport
{
public:
    /// Waits for peers at a port of this machine; 0 takes a free one.
    static std::unique_ptr<EnetTransport> Server(int port, int mostPeers = 64);
    /// Reaches servers named "host:port".
    static std::unique_ptr<EnetTransport> Client(std::vector<std::string> servers);
    ~EnetTransport() override;

    /// Known once it is open.
    int Port() const;

    void Open() override;
    bool Next(Notice& notice) override;
    void Send(int peer, std::span<const uint8_t> bytes, bool reliable) override;
    void Drop(int peer) override;
    int Ping(int peer) const override;

private:
    struct Inside;
    EnetTransport();
    std::unique_ptr<Inside> _inside;
};

} // namespace tarnwick
