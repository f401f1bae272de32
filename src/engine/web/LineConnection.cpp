#include "engine/web/LineConnection.h"
#include "engine/web/Web.h"
#include <algorithm>
#include <curl/curl.h>
#include <deque>
#include <iterator>
#include <mutex>
#include <thread>
#include <utility>

namespace tarnwick
{

/// The thread, and the data that it shares with the frames.
class LineConnection::Speaker
{
public:
    explicit Speaker(Peer peer) : _peer(std::move(peer)), _multi(curl_multi_init()), _thread([this] { run(); }) {}
    ~Speaker()
    {
        {
            const std::lock_guard lock(_guard);
            _isEnding = true;
        }
        curl_multi_wakeup(_multi);
        _thread.join();
        curl_multi_cleanup(_multi);
    }

    void Send(std::string_view line)
    {
        {
            const std::lock_guard lock(_guard);
            if (_ending || _toSend.size() > mostToSend)
                return;
            _toSend.append(line).append("\r\n");
        }
        curl_multi_wakeup(_multi);
    }
    std::vector<std::string> Take(size_t most)
    {
        std::vector<std::string> taken;
        bool wasFull = false;
        {
            const std::lock_guard lock(_guard);
            wasFull = _lines.size() >= MostWaiting;
            const auto end = _lines.begin() + static_cast<ptrdiff_t>(std::min(most, _lines.size()));
            taken.assign(std::make_move_iterator(_lines.begin()), std::make_move_iterator(end));
            _lines.erase(_lines.begin(), end);
        }
        if (wasFull)
            curl_multi_wakeup(_multi);
        return taken;
    }
    std::optional<std::string> Ending() const
    {
        const std::lock_guard lock(_guard);
        return _lines.empty() ? _ending : std::nullopt;
    }

private:
    using Clock = std::chrono::steady_clock;
    static constexpr size_t mostToSend = 1 << 20;

    void run();
    /// Returns an empty text if it succeeds, otherwise the reason.
    std::string connect(CURL* handle);
    /// Returns when the connection has ended, with the reason.
    std::string talk(CURL* handle);
    bool isEnding() const
    {
        const std::lock_guard lock(_guard);
        return _isEnding;
    }
    CURLcode send(CURL* handle);
    CURLcode receive(CURL* handle);
    void awaitWords()
    {
        _isAwaitingReply = false;
        _endOfPatience = Clock::now() + _peer.Patience;
    }
    void cutIntoLines(std::string_view bytes);

    const Peer _peer;
    CURLM* const _multi;
    mutable std::mutex _guard;
    std::deque<std::string> _lines;
    std::string _toSend;
    std::optional<std::string> _ending;
    bool _isEnding = false;
    // Used only by the thread.
    std::string _leaving, _begun;
    bool _isTooLong = false, _isAwaitingReply = false;
    Clock::time_point _endOfPatience;
    std::thread _thread;
};

void LineConnection::Speaker::run()
{
    CURL* handle = curl_easy_init();
    // Only the web library's way of connecting is used: host names, proxies, certificates.
    curl_easy_setopt(handle, CURLOPT_URL, ((_peer.IsEncrypted ? "https://" : "http://") + _peer.Address).c_str());
    curl_easy_setopt(handle, CURLOPT_CONNECT_ONLY, 1L);
    curl_easy_setopt(handle, CURLOPT_HTTPPROXYTUNNEL, 1L);
    curl_easy_setopt(handle, CURLOPT_NOPROXY, Web::HostsWithoutProxy().c_str());
    curl_easy_setopt(handle, CURLOPT_SSL_ENABLE_ALPN, 0L);
    if (!_peer.Certificates.empty())
        curl_easy_setopt(handle, CURLOPT_CAINFO, _peer.Certificates.c_str());
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // otherwise it would wait for a name server that does not respond
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, 15L);
    curl_multi_add_handle(_multi, handle);
    std::string why = connect(handle);
    if (why.empty())
        why = talk(handle);
    curl_multi_remove_handle(_multi, handle);
    curl_easy_cleanup(handle);
    const std::lock_guard lock(_guard);
    _ending = why;
}

std::string LineConnection::Speaker::connect(CURL* handle)
{
    while (!isEnding())
    {
        int count = 0;
        curl_multi_perform(_multi, &count);
        while (const CURLMsg* message = curl_multi_info_read(_multi, &count))
            if (message->msg == CURLMSG_DONE && message->easy_handle == handle)
                return message->data.result == CURLE_OK ? "" : curl_easy_strerror(message->data.result);
        curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
    }
    return "the connection was cancelled";
}

std::string LineConnection::Speaker::talk(CURL* handle)
{
    curl_socket_t socket = CURL_SOCKET_BAD;
    curl_easy_getinfo(handle, CURLINFO_ACTIVESOCKET, &socket);
    awaitWords();
    while (!isEnding())
    {
        for (const CURLcode result : {receive(handle), send(handle)})
            if (result != CURLE_AGAIN)
                return result == CURLE_OK ? "the server closed the connection" : curl_easy_strerror(result);
        if (Clock::now() >= _endOfPatience)
        {
            if (_isAwaitingReply)
                return "the server no longer replies";
            awaitWords();
            if (!_peer.Question.empty())
            {
                _leaving += _peer.Question + "\r\n";
                _isAwaitingReply = true;
                continue;
            }
        }
        curl_waitfd waited{.fd = socket, .events = 0, .revents = 0};
        {
            const std::lock_guard lock(_guard);
            if (_lines.size() < MostWaiting)
                waited.events |= CURL_WAIT_POLLIN;
        }
        if (!_leaving.empty())
            waited.events |= CURL_WAIT_POLLOUT;
        const auto rest = std::chrono::ceil<std::chrono::milliseconds>(_endOfPatience - Clock::now()).count();
        curl_multi_poll(_multi, &waited, 1, std::max(0, static_cast<int>(rest)), nullptr);
    }
    return "the connection was cancelled";
}

/// Returns CURLE_AGAIN when nothing more can be sent at the moment.
CURLcode LineConnection::Speaker::send(CURL* handle)
{
    {
        const std::lock_guard lock(_guard);
        _leaving += std::exchange(_toSend, {});
    }
    while (!_leaving.empty())
    {
        size_t count = 0;
        if (const CURLcode result = curl_easy_send(handle, _leaving.data(), _leaving.size(), &count);
            result != CURLE_OK)
            return result;
        _leaving.erase(0, count);
    }
    return CURLE_AGAIN;
}

/// Returns CURLE_AGAIN when nothing more has arrived or too many lines are waiting, and CURLE_OK when the server has
/// closed the connection.
CURLcode LineConnection::Speaker::receive(CURL* handle)
{
    char bytes[16'384];
    while (true)
    {
        {
            const std::lock_guard lock(_guard);
            if (_isEnding || _lines.size() >= MostWaiting)
            {
                awaitWords(); // the server is not to blame
                return CURLE_AGAIN;
            }
        }
        size_t count = 0;
        const CURLcode result = curl_easy_recv(handle, bytes, sizeof bytes, &count);
        if (result != CURLE_OK || count == 0)
            return result;
        awaitWords();
        cutIntoLines({bytes, count});
    }
}

void LineConnection::Speaker::cutIntoLines(std::string_view bytes)
{
    std::vector<std::string> whole;
    while (!bytes.empty())
    {
        const size_t end = bytes.find('\n');
        const std::string_view part = bytes.substr(0, end);
        _isTooLong = _isTooLong || _begun.size() + part.size() > LongestLine;
        if (_isTooLong)
            _begun.clear();
        else
            _begun += part;
        if (end == std::string_view::npos)
            break;
        bytes.remove_prefix(end + 1);
        if (_begun.ends_with('\r'))
            _begun.pop_back();
        if (!std::exchange(_isTooLong, false) && !_begun.empty())
            whole.push_back(std::move(_begun));
        _begun.clear();
    }
    const std::lock_guard lock(_guard);
    std::ranges::move(whole, std::back_inserter(_lines));
}

LineConnection::LineConnection(Peer peer) : _speaker(std::make_unique<Speaker>(std::move(peer))) {}
LineConnection::~LineConnection() = default;
void LineConnection::Send(std::string_view line) { _speaker->Send(line); }
std::vector<std::string> LineConnection::Take(size_t most) { return _speaker->Take(most); }
std::optional<std::string> LineConnection::Ending() const { return _speaker->Ending(); }

} // namespace tarnwick
