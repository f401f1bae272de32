#include "engine/web/Web.h"
#include "engine/world/App.h"
#include <curl/curl.h>

namespace tarnwick
{

struct Web::Request
{
    CURLM* Transfers;
    Callback<const WebAnswer&> WhenDone;
    CURL* Handle = curl_easy_init();
    WebAnswer Answer;

    ~Request()
    {
        curl_multi_remove_handle(Transfers, Handle);
        curl_easy_cleanup(Handle);
    }
};

namespace
{
size_t takeBytesOfAnswer(char* bytes, size_t, size_t count, void* body)
{
    std::string& text = *static_cast<std::string*>(body);
    if (text.size() + count > Web::LargestAnswer)
        return 0;
    text.append(bytes, count);
    return count;
}
} // namespace

Web::Web() = default;

Web::~Web()
{
    _requests.clear();
    curl_multi_cleanup(_transfers);
}

void Web::Get(const std::string& url, Callback<const WebAnswer&> whenDone)
{
    if (!_transfers)
        _transfers = curl_multi_init();
    Request& request = *_requests.emplace_back(new Request{_transfers, std::move(whenDone)});
    curl_easy_setopt(request.Handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(request.Handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request.Handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(request.Handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(request.Handle, CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(request.Handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(request.Handle, CURLOPT_TIMEOUT, SecondsToWait);
    curl_easy_setopt(request.Handle, CURLOPT_WRITEFUNCTION, takeBytesOfAnswer);
    curl_easy_setopt(request.Handle, CURLOPT_WRITEDATA, &request.Answer.Body);
    curl_multi_add_handle(_transfers, request.Handle);
}

std::string Web::Escaped(std::string_view text)
{
    if (text.empty())
        return {};
    const std::unique_ptr<char, void (*)(void*)> escaped(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
    return escaped.get();
}

void Web::OnAnswers()
{
    if (_requests.empty())
        return;
    int count;
    curl_multi_perform(_transfers, &count);
    while (const CURLMsg* message = curl_multi_info_read(_transfers, &count))
    {
        const auto place = std::ranges::find(_requests, message->easy_handle, &Request::Handle);
        const std::unique_ptr<Request> done = std::move(*place);
        _requests.erase(place);
        if (message->data.result != CURLE_OK)
            done->Answer = {.Error = curl_easy_strerror(message->data.result)};
        if (done->WhenDone)
            App::Current().Guard("Web", "WhenDone", [&] { done->WhenDone(done->Answer); });
    }
}

} // namespace tarnwick
