#include "backend/BackendServer.h"
#include "backend/BackendService.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cctype>
#include <httplib.h>

namespace tarnwick
{

namespace
{
constexpr size_t longestQuestion = 512 * 1024;
constexpr int waitingConnections = 1024;
/// Each serves one connection, and mostly waits for the other end.
constexpr size_t connectionThreads = 128;

template <class Base>
class Listener : public Base
{
public:
    using Base::Base;
    /// The library lets only five wait; the others would come again a second later.
    void LetMoreWait() { ::listen(this->svr_sock_, waitingConnections); }
};

std::string ticketIn(const httplib::Request& request)
{
    constexpr std::string_view scheme = "Bearer ";
    const std::string value = request.get_header_value("Authorization");
    return value.starts_with(scheme) ? value.substr(scheme.size()) : "";
}

/// Who asks, also where a web server of this machine has passed the question on: it names him last.
std::string addressOf(const httplib::Request& request)
{
    const size_t lines = request.get_header_value_count("X-Forwarded-For");
    if (lines == 0 || request.remote_addr != "127.0.0.1")
        return request.remote_addr;
    const std::string names = request.get_header_value("X-Forwarded-For", lines - 1);
    return Trim(names.substr(names.rfind(',') + 1)).substr(0, 50);
}

/// For all other questions the library would read a body of any length before it says that there is nothing.
bool isOurs(const httplib::Request& request)
{
    if (request.method != "POST")
        return request.method == "GET" || request.method == "HEAD";
    return request.path.size() > 1 && request.path[0] == '/' &&
           std::all_of(request.path.begin() + 1, request.path.end(),
                       [](unsigned char letter) { return std::isalpha(letter) != 0; });
}
} // namespace

struct BackendServer::Inside
{
    std::unique_ptr<httplib::Server> Http;
    std::thread Thread;

    /// Returns the port.
    template <class Kind, class... Files>
    int Open(const std::string& host, int port, const Files&... files)
    {
        auto http = std::make_unique<Listener<Kind>>(files...);
        if (!http->is_valid())
            throw std::runtime_error("The certificate or its key cannot be used");
        // Not the library's own, which let two programs share a port.
        http->set_socket_options(
            [](socket_t socket)
            {
                const int yes = 1;
                setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
            });
        const int bound = port == 0 ? http->bind_to_any_port(host) : http->bind_to_port(host, port) ? port : -1;
        if (bound <= 0)
            throw std::runtime_error("Nobody can listen at " + host + ":" + ToText(port));
        http->LetMoreWait();
        Http = std::move(http);
        return bound;
    }
};

BackendServer::BackendServer(BackendService& service, const BackendSettings& settings)
    : _inside(std::make_unique<Inside>())
{
    const std::string address = settings.Listen.empty() ? settings.AddressFor(8085) : settings.Listen;
    const size_t colon = address.rfind(':');
    const std::optional<int> port = colon == std::string::npos ? std::nullopt : ToInt(address.substr(colon + 1));
    if (!port || *port < 0 || *port > 65535)
        throw std::runtime_error("'" + address + "' is no HOST:PORT");
    const std::string host = address.substr(0, colon);
    const bool isSecure = !settings.CertificateFile.empty();
    if (isSecure == settings.KeyFile.empty())
        throw std::runtime_error("TLS needs a certificate and its key: one of them is missing");
    const int bound = isSecure ? _inside->Open<httplib::SSLServer>(host, *port, settings.CertificateFile.c_str(),
                                                                   settings.KeyFile.c_str())
                               : _inside->Open<httplib::Server>(host, *port);
    _url = (isSecure ? "https://" : "http://") + settings.Host + ":" + ToText(bound);

    httplib::Server& http = *_inside->Http;
    http.new_task_queue = [] { return new httplib::ThreadPool(connectionThreads); };
    http.set_keep_alive_max_count(1);
    http.set_read_timeout(5);
    http.set_write_timeout(5);
    http.set_tcp_nodelay(true);
    http.set_pre_routing_handler(
        [](const httplib::Request& request, httplib::Response& response)
        {
            // Nothing of ours needs these, and the library takes them without any limit.
            if (request.path.size() < 500 && request.ranges.empty() && !request.is_multipart_form_data() &&
                isOurs(request))
                return httplib::Server::HandlerResponse::Unhandled;
            response.status = 400;
            return httplib::Server::HandlerResponse::Handled;
        });
    http.Get("/", [](const httplib::Request&, httplib::Response& response)
             { response.set_content("Tarnwick", "text/plain"); });
    http.Get("/Levels/(.+)",
             [&service](const httplib::Request& request, httplib::Response& response)
             {
                 if (const auto file = service.FindLevelFile(request.matches[1], addressOf(request)))
                     response.set_content(Files::ReadText(*file), "application/octet-stream");
                 else
                     response.status = 404;
             });
    http.Post(
        "/([A-Za-z]+)",
        [&service](const httplib::Request& request, httplib::Response& response, const httplib::ContentReader& read)
        {
            std::string fields;
            const bool isWhole = read(
                [&](const char* bytes, size_t count)
                {
                    fields.append(bytes, std::min(count, longestQuestion + 1 - fields.size()));
                    return fields.size() <= longestQuestion;
                });
            if (!isWhole)
            {
                response.status = 413;
                return;
            }
            const BackendService::Reply reply =
                service.Answer(request.matches[1], ticketIn(request), addressOf(request), fields);
            response.status = reply.Status;
            response.set_content(reply.Json, "application/json");
        });
    _inside->Thread = std::thread([&http] { http.listen_after_bind(); });
    while (!http.is_running())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

BackendServer::~BackendServer()
{
    _inside->Http->stop();
    _inside->Thread.join();
}

} // namespace tarnwick
