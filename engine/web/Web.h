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
    /// Why there is none, or none that is any good; empty when all went well.
    std::string Error;
    /// What the server says of it: 200, 404… 0 when it has not answered.
    int Status = 0;
    /// Real ones from the question to its end, however long the frames took meanwhile.
    double Seconds = 0;
};

struct WebRequest
{
    std::string Url;
    std::string Body;
    /// "Name: value".
    std::vector<std::string> Headers;
    long SecondsToWait = 30;
    /// What is longer counts as an error.
    size_t LargestAnswer = 16 << 20;
    /// The end of the program waits for it, though not for long: for what would be lost otherwise.
    bool IsAwaitedAtEnd = false;
};

/// Asks web servers while the game goes on. A thread of its own does it, so that no frame waits for names, keys or long
/// answers. Nothing is set up before the first request.
class Web : public System
{
public:
    static constexpr double SecondsToWaitAtEnd = 2;

    Web();
    ~Web() override;

    // Only http and https. Exactly one call follows, never inside this one, whatever becomes of the request; in pause
    // too.
    /// Follows where the server leads. A refusal is an error.
    void Get(const std::string& url, Callback<const WebAnswer&> whenDone);
    void Get(WebRequest request, Callback<const WebAnswer&> whenDone);
    /// A server may refuse in words: that is an answer with its status and body, and no error.
    void Post(WebRequest request, Callback<const WebAnswer&> whenDone);
    /// For a value in the query of an address.
    static std::string Escaped(std::string_view text);
    /// Whom a request to that address would reach, without port; empty where it would reach nobody.
    static std::string HostOf(const std::string& url);

    void OnAnswers() override;

private:
    struct Transfer;
    class Courier;
    void ask(WebRequest request, bool isPost, Callback<const WebAnswer&> whenDone);

    std::unique_ptr<Courier> _courier;
    /// Who waits for which transfer.
    std::map<int, Callback<const WebAnswer&>> _waiting;
    int _lastNumber = 0;
};

} // namespace tarnwick
