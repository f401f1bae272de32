#pragma once
#include "engine/world/Callback.h"
#include "engine/world/System.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace tarnwick
{

struct WebAnswer
{
    std::string Body;
    /// The reason why there is no usable response. Empty if all went well.
    std::string Error;
    /// The server's status code: 200, 404… 0 if it has not responded.
    int Status = 0;
    /// Real time from the request to the end of the response, however long the frames took meanwhile.
    double Seconds = 0;
};

struct WebRequest
{
    std::string Url;
    std::string Body;
    /// "Name: value".
    std::vector<std::string> Headers;
    /// How long the whole response may take. For Get, whose files can be large: how long less than 1 KB a second may
    /// arrive.
    long SecondsToWait = 30;
    /// A longer response counts as an error.
    size_t LargestAnswer = 16 << 20;
    /// If true, the program waits for this request when it ends, though not for long. For data that would be lost
    /// otherwise.
    bool IsAwaitedAtEnd = false;
};

/// Sends requests to web servers while the game keeps running. It has its own thread, so no frame waits for name
/// look-ups, key exchanges or long responses. The thread starts with the first request.
class Web : public System
{
public:
    static constexpr double SecondsToWaitAtEnd = 2;

    Web();
    ~Web() override;

    // Only http and https. The callback is called exactly once, whatever happens to the request: never inside these
    // calls, and also in pause.
    /// Follows redirects. An error status counts as an error.
    void Get(const std::string& url, Callback<const WebAnswer&> whenDone);
    void Get(WebRequest request, Callback<const WebAnswer&> whenDone);
    /// An error status is a normal response here, with its status and body, and does not set Error.
    void Post(WebRequest request, Callback<const WebAnswer&> whenDone);
    /// Escapes a value for the query part of a URL.
    static std::string Escaped(std::string_view text);
    /// Returns the host that a request to that URL would reach, without the port. Empty if the URL is invalid.
    static std::string HostOf(const std::string& url);
    /// Returns a list for the library: this machine, because a proxy would look for its programs on the proxy's own
    /// machine, and the hosts that the player excludes with the variable `no_proxy`.
    static std::string HostsWithoutProxy();

    /// From now on, requests to the server of this URL connect to `address` ("HOST:PORT") instead of looking up its
    /// name. The server's certificate must still fit the name.
    void Redirect(const std::string& url, const std::string& address);

    void OnAnswers() override;

private:
    struct Transfer;
    class Courier;
    void ask(WebRequest request, bool isPost, Callback<const WebAnswer&> whenDone);

    std::unique_ptr<Courier> _courier;
    /// The callbacks of unfinished transfers, by their numbers.
    std::map<int, Callback<const WebAnswer&>> _waiting;
    int _lastNumber = 0;
    /// In the library's form: "HOST:PORT:HOST:PORT".
    std::string _detour;
};

} // namespace tarnwick
