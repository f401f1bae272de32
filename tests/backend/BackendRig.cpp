#include "tests/backend/BackendRig.h"
#include "backend/GameCommand.h"
#include "engine/base/Files.h"
#include "net/schema/LoginTicket.h"
#include <csignal>
#include <curl/curl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
size_t appendToAnswer(char* bytes, size_t, size_t count, void* body)
{
    static_cast<std::string*>(body)->append(bytes, count);
    return count;
}

std::string newFolderForBackend()
{
    std::string path = testing::TempDir() + "tarnwick-backend-XXXXXX";
    if (!mkdtemp(path.data()))
        throw std::runtime_error("Cannot create a folder in " + testing::TempDir());
    return path;
}
} // namespace

std::string RigAnswer::Text(const char* name) const
{
    const Node* found = Body.Find(name);
    return found ? found->Text() : "";
}

RigAnswer AskBackend(const std::string& url, const std::string& operation, const std::string& ticket,
                     const std::string& fields)
{
    const std::unique_ptr<CURL, void (*)(CURL*)> request(curl_easy_init(), curl_easy_cleanup);
    const std::string address = url + "/" + operation, ticketLine = "Authorization: Bearer " + ticket;
    const std::unique_ptr<curl_slist, void (*)(curl_slist*)> headers(curl_slist_append(nullptr, ticketLine.c_str()),
                                                                     curl_slist_free_all);
    std::string body;
    curl_easy_setopt(request.get(), CURLOPT_URL, address.c_str());
    curl_easy_setopt(request.get(), CURLOPT_HTTPHEADER, headers.get());
    curl_easy_setopt(request.get(), CURLOPT_POSTFIELDSIZE, static_cast<long>(fields.size()));
    curl_easy_setopt(request.get(), CURLOPT_POSTFIELDS, fields.data());
    curl_easy_setopt(request.get(), CURLOPT_NOPROXY, "*");
    curl_easy_setopt(request.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(request.get(), CURLOPT_TIMEOUT, 20L);
    curl_easy_setopt(request.get(), CURLOPT_SSL_VERIFYPEER, 0L); // tests use self-signed certificates
    curl_easy_setopt(request.get(), CURLOPT_SSL_VERIFYHOST, 0L);
    curl_easy_setopt(request.get(), CURLOPT_WRITEFUNCTION, appendToAnswer);
    curl_easy_setopt(request.get(), CURLOPT_WRITEDATA, &body);
    if (const CURLcode result = curl_easy_perform(request.get()); result != CURLE_OK)
        return {0, ParseJson("{\"Error\": \"" + std::string(curl_easy_strerror(result)) + "\"}")};
    long status = 0;
    curl_easy_getinfo(request.get(), CURLINFO_RESPONSE_CODE, &status);
    return {static_cast<int>(status), body.starts_with("{") ? ParseJson(body) : Node::Of(body)};
}

std::string SecretOf(const std::string& name) { return Secret::Hash(name); }

RigAnswer LogInAt(const std::string& url, const std::string& name, bool createsAccount)
{
    const std::string challenge = AskBackend(url, "GetLoginChallenge", "", "{}").Text("Challenge");
    const std::string ticket = LoginTicket::For(challenge, SecretOf(name), SecretOf("old " + name)).Text();
    return AskBackend(url, "LoginWithSteam", "",
                      R"({"SteamTicket":")" + ticket + R"(","DisplayName":")" + name + R"(","CreateAccount":)" +
                          (createsAccount ? "true}" : "false}"));
}

BackendRig::BackendRig(BackendSettings settings) : Folder(newFolderForBackend())
{
    settings.Folder = Folder;
    settings.Listen = "127.0.0.1:0";
    settings.AccountsPerHour = 1000; // all players of a test have the same address
    settings.ConnectionsPerAddress = 1000;
    Service = std::make_unique<BackendService>(settings);
    Service->Now = Service->Uptime = [this] { return Time; };
    Server = std::make_unique<BackendServer>(*Service, settings);
}

BackendRig::~BackendRig()
{
    Server.reset();
    Service.reset();
    Files::Delete(Folder);
}

BackendRig::Player BackendRig::Login(const std::string& name) const
{
    const RigAnswer answer = TryToLogIn(name);
    return {answer.Text("PlayFabId"), answer.Text("SessionTicket")};
}

std::string BackendRig::ServersSecret() const { return Files::ReadText(Service->SecretFile()); }

std::string BuiltProgram(const std::string& path)
{
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / path;
}

BackendProcess::BackendProcess(const std::vector<std::string>& options, const std::vector<std::string>& start)
{
    std::vector<std::string> words = start;
    words.push_back(BuiltProgram("backend/tarnwick-backend"));
    words.insert(words.end(), options.begin(), options.end());
    _process = StartGameCommand(words);
}

void BackendProcess::Reload() const { kill(_process, SIGHUP); }

void BackendProcess::Kill()
{
    if (const int process = std::exchange(_process, 0))
    {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }
}

} // namespace tarnwick
