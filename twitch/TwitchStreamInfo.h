#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

// What the backend tells of streams, in the words of the service that shows them.

struct TwitchStreamInfo
{
    int user_id = 0;
    std::string game_id, title;
    int viewer_count = 0;
    /// With "{width}" and "{height}" in it.
    std::string thumbnail_url;

    static void Describe(TypeOf<TwitchStreamInfo>& type);
};

struct TwitchVideoInfo
{
    std::string title, created_at, url;
    /// With "%{width}" and "%{height}" in it.
    std::string thumbnail_url;

    static void Describe(TypeOf<TwitchVideoInfo>& type);
};

struct TwitchVideoInfoList
{
    std::vector<TwitchVideoInfo> data;
};

} // namespace tarnwick
