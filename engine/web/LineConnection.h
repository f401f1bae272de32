#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

/// A conversation with a server in lines of text, over TLS or in the clear. A thread of its own leads it, so no frame
/// waits for it. It ends with this, without another word.
class LineConnection
{
public:
    struct Peer
    {
        /// "host:port".
        std::string Address;
        bool IsEncrypted = true;
        /// A file of certificates to trust; empty for those of the machine.
        std::string Certificates;
    };
    /// Longer lines are left out.
    static constexpr size_t LongestLine = 16'384;
    /// With so many waiting, the rest stays with the server until some are taken.
    static constexpr size_t MostWaiting = 10'000;

    explicit LineConnection(Peer peer);
    ~LineConnection();
    LineConnection(const LineConnection&) = delete;

    /// Without its end. It leaves as soon as there is a connection; nothing does once that is over.
    void Send(std::string_view line);
    /// What has come, oldest first and without ends; no more than so many at once.
    std::vector<std::string> Take(size_t most);
    /// Why it is over, once all lines are taken; none while it is not.
    std::optional<std::string> Ending() const;

private:
    class Speaker;
    std::unique_ptr<Speaker> _speaker;
};

} // namespace tarnwick
