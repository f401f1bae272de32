#include "backend/BackendServer.h"
#include "backend/BackendConnection.h"
#include "backend/BackendService.h"
#include "engine/base/Files.h"
#include "engine/base/Secret.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cctype>
#include <cerrno>
#include <cstring>
#include <deque>

namespace tarnwick
{

namespace
{
constexpr size_t longestQuestion = 512 * 1024;
constexpr int waitingConnections = 1024;
/// Each thread serves one connection, and spends most of its time waiting for the client.
constexpr size_t connectionThreads = 1024;

using Certificate = std::shared_ptr<SSL_CTX>;

std::string whereToListen(const BackendSettings& settings)
{
    return settings.Listen.empty() ? settings.AddressFor(8085) : settings.Listen;
}

/// Returns a hash of the certificate and its key. Empty if the settings contain none. Throws std::runtime_error if a
/// file cannot be read.
std::string versionOfCertificate(const BackendSettings& settings)
{
    if (settings.CertificateFile.empty() != settings.KeyFile.empty())
        throw std::runtime_error("TLS needs both a certificate and its key, but one of them is missing");
    if (settings.CertificateFile.empty())
        return {};
    try
    {
        return Secret::Hash(Files::ReadText(settings.CertificateFile) + Files::ReadText(settings.KeyFile));
    }
    catch (const std::runtime_error& error)
    {
        throw std::runtime_error(std::string("The certificate or its key cannot be used. ") + error.what());
    }
}

/// Throws std::runtime_error if the certificate is invalid.
Certificate certificateOf(const BackendSettings& settings)
{
    const auto check = [](int result, const std::string& problem)
    {
        if (result != 1)
            throw std::runtime_error("The certificate or its key cannot be used. " + problem);
    };
    const std::string &certificate = settings.CertificateFile, &key = settings.KeyFile;
    Certificate made(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    SSL_CTX_set_min_proto_version(made.get(), TLS1_2_VERSION);
    SSL_CTX_set_mode(made.get(), SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    check(SSL_CTX_use_PrivateKey_file(made.get(), key.c_str(), SSL_FILETYPE_PEM), "There is no valid key in " + key);
    check(SSL_CTX_use_certificate_chain_file(made.get(), certificate.c_str()),
          "There is no valid certificate in " + certificate);
    check(SSL_CTX_check_private_key(made.get()), key + " does not fit " + certificate);
    return made;
}

/// Serves each connection on a thread of its own, and keeps the threads for later ones.
class ConnectionThreads : public httplib::TaskQueue
{
public:
    /// Newer versions of the library want to know whether the connection will be served. Older ones expect nothing.
    using Promise = decltype(std::declval<httplib::TaskQueue&>().enqueue(nullptr));

    explicit ConnectionThreads(WaitingConnections& waiting) : _waiting(waiting) {}
    Promise enqueue(std::function<void()> serve) override
    {
        const std::lock_guard lock(_lock);
        _connections.push_back(std::move(serve));
        size_t most = connectionThreads;
        if (_idle < _connections.size() && _threads.size() < connectionThreads)
            try
            {
                _threads.emplace_back([this] { run(); });
            }
            catch (const std::system_error&) // the system allows no more, so the connection waits for another thread
            {
                most = _threads.size();
            }
        _waiting.Enter(most);
        _news.notify_one();
        return Promise(true);
    }
    void shutdown() override
    {
        {
            const std::lock_guard lock(_lock);
            _isOver = true;
        }
        _news.notify_all();
        for (std::thread& thread : _threads)
            thread.join();
    }

private:
    void run()
    {
        std::unique_lock lock(_lock);
        while (true)
        {
            ++_idle;
            _news.wait(lock, [this] { return !_connections.empty() || _isOver; });
            --_idle;
            if (_connections.empty())
                return;
            const std::function<void()> serve = std::move(_connections.front());
            _connections.pop_front();
            lock.unlock();
            serve();
            _waiting.Leave();
            lock.lock();
        }
    }

    WaitingConnections& _waiting;
    std::mutex _lock;
    std::condition_variable _news;
    std::deque<std::function<void()>> _connections;
    std::vector<std::thread> _threads;
    size_t _idle = 0;
    bool _isOver = false;
};

class Listener : public httplib::Server
{
public:
    /// The library only lets five new connections wait. Further clients would try again after a second.
    void LetMoreWait() { ::listen(svr_sock_, waitingConnections); }
    void Use(Certificate certificate)
    {
        const std::lock_guard lock(_lock);
        _certificate = std::move(certificate);
    }
    bool IsSecure()
    {
        const std::lock_guard lock(_lock);
        return _certificate != nullptr;
    }

    WaitingConnections Waiting;

private:
    bool process_and_close_socket(socket_t socket) override
    {
        SSL* tls = nullptr;
        {
            const std::lock_guard lock(_lock);
            if (_certificate)
                tls = SSL_new(_certificate.get());
        }
        BackendConnection connection(socket, tls, Waiting);
        return connection.TakeHead() && answer(connection);
    }

    /// This is a template because newer versions of the library take the client's address as an argument.
    template <class Connection>
    bool answer(Connection& connection)
    {
        bool isClosed = false;
        // If a client asks for it, the library compresses the answer, or unpacks the request. Both can take a hundred
        // times as long as everything else.
        const auto keepPlain = [](httplib::Request& request)
        {
            request.headers.erase("Accept-Encoding");
            request.headers.erase("Content-Encoding");
        };
        if constexpr (requires { process_request(connection, true, isClosed, keepPlain); })
            return process_request(connection, true, isClosed, keepPlain);
        else
        {
            std::string address;
            int port = 0;
            connection.get_remote_ip_and_port(address, port);
            return process_request(connection, address, port, "", 0, true, isClosed, keepPlain);
        }
    }

    std::mutex _lock;
    Certificate _certificate;
};

std::string ticketIn(const httplib::Request& request)
{
    constexpr std::string_view scheme = "Bearer ";
    const std::string value = request.get_header_value("Authorization");
    return value.starts_with(scheme) ? value.substr(scheme.size()) : "";
}

/// If this is false, the request is refused at once. The library would first read its whole body, however long it is.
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
    BackendSettings Settings;
    Listener Http;
    std::string VersionOfCertificate;
    std::thread Thread;

    void UseCertificateOf(const BackendSettings& settings);
};

void BackendServer::Inside::UseCertificateOf(const BackendSettings& settings)
{
    std::string version = versionOfCertificate(settings);
    if (version == VersionOfCertificate)
        return;
    Http.Use(certificateOf(settings));
    VersionOfCertificate = std::move(version);
}

BackendServer::BackendServer(BackendService& service, const BackendSettings& settings)
    : _inside(new Inside{.Settings = settings})
{
    const std::string address = whereToListen(settings);
    const size_t colon = address.rfind(':');
    const std::optional<int> port = colon == std::string::npos ? std::nullopt : ToInt(address.substr(colon + 1));
    if (colon == 0 || !port || *port < 0 || *port > 65535)
        throw std::runtime_error("'" + address + "' does not have the form HOST:PORT");
    const std::string host = address.substr(0, colon);
    Listener& http = _inside->Http;
    _inside->UseCertificateOf(settings);
    http.Waiting.Most = settings.ConnectionsPerAddress;
    // With the library's default options, two programs could share a port.
    http.set_socket_options(
        [](socket_t socket)
        {
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
    errno = 0;
    const int bound = *port == 0 ? http.bind_to_any_port(host) : http.bind_to_port(host, *port) ? *port : -1;
    if (bound <= 0)
        throw std::runtime_error("Cannot listen at " + address +
                                 (errno == EADDRINUSE ? ". Is another ./serve running?"
                                  : errno             ? std::string(": ") + std::strerror(errno)
                                                      : ""));
    http.LetMoreWait();
    const bool isForAll = host == "0.0.0.0" || host == "::", isIPv6 = host.find(':') != std::string::npos;
    _url = (http.IsSecure() ? "https://" : "http://") +
           (isForAll ? "127.0.0.1"
            : isIPv6 ? "[" + host + "]"
                     : host) +
           ":" + ToText(bound);
    service.SetLocalUrl(_url);

    http.new_task_queue = [&http] { return new ConnectionThreads(http.Waiting); };
    http.set_tcp_nodelay(true);
    http.set_pre_routing_handler(
        [](const httplib::Request& request, httplib::Response& response)
        {
            // The backend does not need these features, and the library does not limit their size.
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
                 const auto file = service.FindLevelFile(request.matches[1], request.remote_addr);
                 const std::string known = request.get_header_value("If-None-Match");
                 if (!file)
                     response.status = 404;
                 else if (!known.empty() && known == '"' + service.HashOfLevelFile(*file) + '"')
                     response.status = 304; // the player already has it
                 else
                     response.set_content(Files::ReadText(*file), "application/octet-stream");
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
                service.Answer(request.matches[1], ticketIn(request), request.remote_addr, fields);
            response.status = reply.Status;
            response.set_content(reply.Json, "application/json");
        });
    _inside->Thread = std::thread([&http] { http.listen_after_bind(); });
    while (!http.is_running())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

BackendServer::~BackendServer()
{
    _inside->Http.Waiting.End();
    _inside->Http.stop();
    _inside->Thread.join();
}

void BackendServer::Use(const BackendSettings& settings)
{
    const BackendSettings& old = _inside->Settings;
    if (whereToListen(settings) != whereToListen(old))
        throw std::runtime_error("The backend can only listen at " + whereToListen(settings) + " after a restart");
    if (settings.CertificateFile.empty() != old.CertificateFile.empty())
        throw std::runtime_error("TLS can only be switched on or off by a restart");
    // A certificate that cannot be read at the moment must not hold up the other settings.
    if (settings.CertificateFile != old.CertificateFile || settings.KeyFile != old.KeyFile)
        _inside->UseCertificateOf(settings);
    _inside->Http.Waiting.Most = settings.ConnectionsPerAddress;
    _inside->Settings = settings;
}

void BackendServer::RenewCertificate() { _inside->UseCertificateOf(_inside->Settings); }

} // namespace tarnwick
