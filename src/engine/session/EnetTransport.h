#pragma once
#include "engine/session/Transport.h"
#include <memory>

namespace tarnwick
{

/// Sends packets over UDP.
class EnetTransport : public Transport
{
public:
    static constexpr int MostNewcomers = 32;
    /// Waits for peers at "host:port" of this machine. The host 0.0.0.0 means all of its addresses, and the port 0 any
    /// free port. Peers have 20 seconds to join. Of those that have not joined yet, only the latest `mostNewcomers`
    /// from one address are kept. If there are too many from all addresses, the most common address loses its oldest.
    static std::unique_ptr<EnetTransport> Server(std::string address, int mostNewcomers = MostNewcomers);
    /// Connects to servers given as "host:port".
    static std::unique_ptr<EnetTransport> Client(std::vector<std::string> servers);
    ~EnetTransport() override;

    /// Known once the transport is open.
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
