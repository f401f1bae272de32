#pragma once
#include "engine/world/App.h"
#include "net/schema/OnlineModes.h"
#include <map>
#include <string>

namespace tarnwick
{

/// The codes of the private games that the player was in since the program started. So nobody has to type a code again
/// after losing the connection.
struct KnownCodes
{
    /// The latest code for each request with which friends join.
    std::map<GameRequestType, std::string> ByRequest;

    static std::string& For(GameRequestType joinRequest)
    {
        return App::Current().Kept<KnownCodes>().ByRequest[joinRequest];
    }
};

} // namespace tarnwick
