/*
 * Moves notices between ends through one box per receiver, on a clock that only Pass advances.
 * post stamps each notice with the time it is due, and Next hands out those that are. Open creates
 * an end's box, and posts to a number without a box are dropped. A client is connected only if the
 * server was opened before it.
 */
#include "engine/session/LocalNetwork.h"

namespace tarnwick
{

/// One peer's end of the line. Peers identify each other by the numbers of their ends.
class LocalNetwork::End : public Transport
{
public:
    End(std::shared_ptr<LocalNetwork> network, bool isServer)
        : _network(std::move(network)), _number(++_network->_lastEnd), _isServer(isServer)
    {
    }
    ~End() override
    {
        for (int peer : _peers)
            _network->post(_number, peer, Notice::Kind::Lost, {});
        _network->_boxes.erase(_number);
        if (_network->_server == _number)
            _network->_server = 0;
    }
    void Open() override
    {
        if (_isServer && _network->_server)
            throw std::runtime_error("there is already a server");
        _network->_boxes[_number];
        if (_isServer)
            _network->_server = _number;
        else if (int server = _network->_server)
        {
            // Each end adds the other to its peers only when Next hands it this notice, not here.
            _network->post(_number, server, Notice::Kind::Reached, {});
            _network->post(server, _number, Notice::Kind::Reached, {});
        }
    }
    bool Next(Notice& notice) override
    {
        auto& box = _network->_boxes[_number];
        // The box is not sorted by time: a packet may be due before a delayed reliable one that
        // was posted earlier. The tolerance absorbs rounding in the clock, as ten steps of 0.1 add
        // up to slightly less than 1.
        auto due =
            std::find_if(box.begin(), box.end(), [&](const Post& post) { return post.Due <= _network->_now + 1e-9; });
        if (due == box.end())
            return false;
        notice = std::move(due->Notice);
        box.erase(due);
        if (notice.What == Notice::Kind::Reached)
            _peers.push_back(notice.Peer);
        if (notice.What == Notice::Kind::Lost)
            std::erase(_peers, notice.Peer);
        return true;
    }
    void Send(int peer, std::span<const uint8_t> bytes, bool reliable) override
    {
        _network->post(_number, peer, reliable ? Notice::Kind::ReliablePacket : Notice::Kind::Packet, bytes);
    }
    void Drop(int peer) override
    {
        if (std::erase(_peers, peer))
            _network->post(_number, peer, Notice::Kind::Lost, {});
    }
    int Ping(int) const override { return static_cast<int>(_network->Delay * 2000 + 0.5); }

private:
    std::shared_ptr<LocalNetwork> _network;
    int _number;
    bool _isServer;
    std::vector<int> _peers;
};

std::shared_ptr<LocalNetwork> LocalNetwork::Make(uint64_t seed)
{
    return std::shared_ptr<LocalNetwork>(new LocalNetwork(seed));
}

std::unique_ptr<Transport> LocalNetwork::Server() { return std::make_unique<End>(shared_from_this(), true); }

std::unique_ptr<Transport> LocalNetwork::Client() { return std::make_unique<End>(shared_from_this(), false); }

void LocalNetwork::post(int from, int to, Transport::Notice::Kind what, std::span<const uint8_t> bytes)
{
    auto box = _boxes.find(to);
    if (box == _boxes.end())
        return;
    BytesSent += bytes.size();
    double due = _now + Delay;
    if (what == Transport::Notice::Kind::Packet)
    {
        if (_chance.Value() < Loss)
            return;
    }
    else
    {
        // With a Delay of 0.05, each loss adds 0.12, so a packet lost twice arrives after 0.29
        // seconds.
        while (Loss < 1 && _chance.Value() < Loss) // sent again because it was not acknowledged
            due += 2 * Delay + 0.02;
        // Never due before its predecessor on the same line: if that one arrives at 1.3, a packet
        // computed for 1.1 also waits until 1.3. Next then takes them in the order of posting.
        double& last = _lastReliable[{from, to}];
        due = last = std::max(due, last);
    }
    box->second.push_back({due, {what, from, {bytes.begin(), bytes.end()}}});
}

} // namespace tarnwick
