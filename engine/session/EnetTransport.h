#pragma once
#include "engine/session/Transport.h"
#include <memory>

namespace tarnwick
{

/// Packets over UDP.
class EnetTransport : public Transport
{
public:
    static constexpr int MostNewcomers = 32;
    /// Waits for peers at "host:port" of this machine. The host 0.0.0.0 is all of its addresses, the port 0 a free one.
    /// Of those who have not joined, `mostNewcomers` may come from one address: the latest. They have some seconds.
    static std::unique_ptr<EnetTransport> Server(std::string address, int mostNewcomers = MostNewcomers);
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
