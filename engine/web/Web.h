#pragma once
#include "engine/world/Callback.h"
#include "engine/world/System.h"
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
};

/// Asks web servers while the game goes on. Nothing is set up before the first request.
class Web : public System
{
public:
    static constexpr size_t LargestAnswer = 16 << 20;
    static constexpr long SecondsToWait = 30;

    Web();
    ~Web() override;

    /// Only http and https. Exactly one call follows, in a later frame, whatever becomes of the request; in pause too.
    void Get(const std::string& url, Callback<const WebAnswer&> whenDone);
    /// For a value in the query of an address.
    static std::string Escaped(std::string_view text);

    void OnAnswers() override;

private:
    struct Request;

    void* _transfers = nullptr;
    std::vector<std::unique_ptr<Request>> _requests;
};

} // namespace tarnwick
