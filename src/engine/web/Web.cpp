#include "engine/web/Web.h"
#include "engine/world/App.h"
#include <cstdlib>
#include <curl/curl.h>
#include <mutex>
#include <thread>

namespace tarnwick
{

struct Web::Transfer
{
    int Number;
    WebRequest Request;
    bool IsPost;
    std::string Detour;
    WebAnswer Answer;
    bool IsTooLong = false;
    char Details[CURL_ERROR_SIZE] = "";
    std::unique_ptr<CURL, void (*)(CURL*)> Handle{nullptr, curl_easy_cleanup};
    std::unique_ptr<curl_slist, void (*)(curl_slist*)> Headers{nullptr, curl_slist_free_all},
        Detours{nullptr, curl_slist_free_all};

    void Begin();
    void End(CURLcode result);

private:
    static size_t take(char* bytes, size_t, size_t count, void* transfer);
};

size_t Web::Transfer::take(char* bytes, size_t, size_t count, void* transfer)
{
    auto& self = *static_cast<Transfer*>(transfer);
    self.IsTooLong = self.Answer.Body.size() + count > self.Request.LargestAnswer;
    if (self.IsTooLong)
        return 0;
    self.Answer.Body.append(bytes, count);
    return count;
}

void Web::Transfer::Begin()
{
    Handle.reset(curl_easy_init());
    CURL* handle = Handle.get();
    curl_easy_setopt(handle, CURLOPT_URL, Request.Url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, Details);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // otherwise it would wait for a name server that does not respond
    curl_easy_setopt(handle, IsPost ? CURLOPT_TIMEOUT : CURLOPT_CONNECTTIMEOUT, Request.SecondsToWait);
    curl_easy_setopt(handle, CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(Request.LargestAnswer));
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, take);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, this);
    if (!Detour.empty())
    {
        Detours.reset(curl_slist_append(nullptr, Detour.c_str()));
        curl_easy_setopt(handle, CURLOPT_CONNECT_TO, Detours.get());
    }
    // A proxy would look for the address of a detour on its own machine.
    curl_easy_setopt(handle, CURLOPT_NOPROXY, Detour.empty() ? HostsWithoutProxy().c_str() : "*");
    if (IsPost)
    {
        Request.Headers.emplace_back("Expect:"); // costs a second with servers that do not know it
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(Request.Body.size()));
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, Request.Body.c_str());
    }
    else
    {
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1000L);
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, Request.SecondsToWait);
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
    }
    for (const std::string& header : Request.Headers)
        Headers.reset(curl_slist_append(Headers.release(), header.c_str()));
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, Headers.get());
}

void Web::Transfer::End(CURLcode result)
{
    IsTooLong |= result == CURLE_FILESIZE_EXCEEDED; // the library has noticed it first
    long status = 0;
    curl_easy_getinfo(Handle.get(), CURLINFO_RESPONSE_CODE, &status);
    if (result != CURLE_OK)
        Answer = {.Error = IsTooLong ? "the answer is too long" : curl_easy_strerror(result)};
    if (result == CURLE_PEER_FAILED_VERIFICATION)
        Answer.Error += std::string(": ") + Details; // such as an expired certificate, or a clock that is wrong
    Answer.Status = static_cast<int>(status);
    curl_easy_getinfo(Handle.get(), CURLINFO_TOTAL_TIME, &Answer.Seconds);
    Handle.reset();
}

/// The thread, and all unfinished transfers.
class Web::Courier
{
public:
    Courier() : _transfers(curl_multi_init()), _thread([this] { run(); }) {}
    ~Courier()
    {
        {
            const std::lock_guard lock(_guard);
            _isEnding = true;
        }
        curl_multi_wakeup(_transfers);
        _thread.join();
        curl_multi_cleanup(_transfers);
    }

    void Take(std::unique_ptr<Transfer> transfer)
    {
        {
            const std::lock_guard lock(_guard);
            _fresh.push_back(std::move(transfer));
        }
        curl_multi_wakeup(_transfers);
    }
    std::vector<std::unique_ptr<Transfer>> Done()
    {
        const std::lock_guard lock(_guard);
        return std::exchange(_done, {});
    }

private:
    using Clock = std::chrono::steady_clock;

    void run();
    /// Returns false when the program ends and there is nothing left to wait for.
    bool takeOver();
    void finish(const CURLMsg& message);

    CURLM* const _transfers;
    std::mutex _guard;
    std::vector<std::unique_ptr<Transfer>> _fresh, _done;
    bool _isEnding = false;
    // Used only by the thread.
    std::vector<std::unique_ptr<Transfer>> _underWay;
    std::optional<Clock::time_point> _end;
    std::thread _thread;
};

void Web::Courier::run()
{
    while (takeOver())
    {
        int count = 0;
        curl_multi_perform(_transfers, &count);
        bool hasFinishedAny = false;
        while (const CURLMsg* message = curl_multi_info_read(_transfers, &count))
            finish(*message), hasFinishedAny = true;
        if (!hasFinishedAny)
            curl_multi_poll(_transfers, nullptr, 0, _end ? 20 : 60'000, nullptr);
    }
    for (const auto& transfer : _underWay)
        curl_multi_remove_handle(_transfers, transfer->Handle.get());
    _underWay.clear();
}

bool Web::Courier::takeOver()
{
    std::vector<std::unique_ptr<Transfer>> fresh;
    {
        const std::lock_guard lock(_guard);
        fresh.swap(_fresh);
        if (_isEnding && !_end)
            _end = Clock::now() + std::chrono::milliseconds(static_cast<int>(SecondsToWaitAtEnd * 1000));
    }
    for (auto& transfer : fresh)
    {
        transfer->Begin();
        curl_multi_add_handle(_transfers, transfer->Handle.get());
        _underWay.push_back(std::move(transfer));
    }
    return !_end || (Clock::now() < *_end && std::ranges::any_of(_underWay, [](const auto& transfer)
                                                                 { return transfer->Request.IsAwaitedAtEnd; }));
}

void Web::Courier::finish(const CURLMsg& message)
{
    const auto place = std::ranges::find_if(_underWay, [&](const auto& transfer)
                                            { return transfer->Handle.get() == message.easy_handle; });
    std::unique_ptr<Transfer> done = std::move(*place);
    _underWay.erase(place);
    const CURLcode result = message.data.result; // the message becomes invalid when its handle is removed
    curl_multi_remove_handle(_transfers, done->Handle.get());
    done->End(result);
    const std::lock_guard lock(_guard);
    _done.push_back(std::move(done));
}

Web::Web() = default;
Web::~Web() = default;

void Web::Get(const std::string& url, Callback<const WebAnswer&> whenDone)
{
    Get(WebRequest{.Url = url}, std::move(whenDone));
}

void Web::Get(WebRequest request, Callback<const WebAnswer&> whenDone)
{
    ask(std::move(request), false, std::move(whenDone));
}

void Web::Post(WebRequest request, Callback<const WebAnswer&> whenDone)
{
    ask(std::move(request), true, std::move(whenDone));
}

void Web::ask(WebRequest request, bool isPost, Callback<const WebAnswer&> whenDone)
{
    if (!_courier)
        _courier = std::make_unique<Courier>();
    _waiting[++_lastNumber] = std::move(whenDone);
    _courier->Take(std::unique_ptr<Transfer>(new Transfer{_lastNumber, std::move(request), isPost, _detour}));
}

std::string Web::Escaped(std::string_view text)
{
    if (text.empty())
        return {};
    const std::unique_ptr<char, void (*)(void*)> escaped(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
    return escaped.get();
}

namespace
{
/// Returns an empty text if the URL is invalid.
std::string partOfUrl(const std::string& url, CURLUPart part)
{
    const std::unique_ptr<CURLU, void (*)(CURLU*)> parts(curl_url(), curl_url_cleanup);
    char* text = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), CURLU_GUESS_SCHEME) != CURLUE_OK ||
        curl_url_get(parts.get(), part, &text, CURLU_DEFAULT_PORT) != CURLUE_OK)
        return {};
    const std::unique_ptr<char, void (*)(void*)> owned(text, curl_free);
    return text;
}
} // namespace

std::string Web::HostOf(const std::string& url) { return partOfUrl(url, CURLUPART_HOST); }

std::string Web::HostsWithoutProxy()
{
    const char* given = std::getenv("no_proxy");
    if (!given || !*given) // as the library reads them
        given = std::getenv("NO_PROXY");
    const std::string others = given ? given : "";
    return others == "*" ? others : "localhost,127.0.0.0/8,0.0.0.0,::1," + others;
}

void Web::Redirect(const std::string& url, const std::string& address)
{
    const std::string host = HostOf(url);
    _detour = host.empty() ? "" : host + ":" + partOfUrl(url, CURLUPART_PORT) + ":" + address;
}

void Web::OnAnswers()
{
    if (_waiting.empty())
        return;
    for (const std::unique_ptr<Transfer>& done : _courier->Done())
        if (const auto waiting = _waiting.extract(done->Number); waiting.mapped())
            App::Current().Guard("Web", "WhenDone", [&] { waiting.mapped()(done->Answer); });
}

} // namespace tarnwick
