#pragma once
#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

/// A text connection to a server, line by line, over TLS or unencrypted. It has its own thread, so no frame waits for
/// it. Destroying the object closes the connection at once.
class LineConnection
{
public:
    struct Peer
    {
        /// "host:port".
        std::string Address;
        bool IsEncrypted = true;
        /// A file of trusted certificates. If empty, those of the machine are used.
        std::string Certificates;
        /// A line that the server replies to. It is sent after `Patience` without a word from the server. If there is
        /// no reply for as long again, the connection ends. Otherwise nothing would notice a server that hangs or is
        /// gone.
        std::string Question;
        std::chrono::milliseconds Patience = std::chrono::seconds(30);
    };
    /// Longer lines are dropped.
    static constexpr size_t LongestLine = 16'384;
    /// If this many lines are waiting, nothing more is read from the server until some have been taken.
    static constexpr size_t MostWaiting = 10'000;

    explicit LineConnection(Peer peer);
    ~LineConnection();
    LineConnection(const LineConnection&) = delete;

    /// Sends a line, given without its line ending. It is sent as soon as there is a connection, and dropped if the
    /// connection is over.
    void Send(std::string_view line);
    /// Returns received lines without their line endings, oldest first. Takes at most `most` lines.
    std::vector<std::string> Take(size_t most);
    /// The reason why the connection has ended, once all lines have been taken. Null before that.
    std::optional<std::string> Ending() const;

private:
    class Speaker;
    std::unique_ptr<Speaker> _speaker;
};

} // namespace tarnwick
