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
    std::string GetThumbnailURL(int width, int height) const;
    /// Of the channel, as its picture names it; empty where that is none of the service's.
    std::string GetUserName() const;
    /// The channel's page; empty without a name.
    std::string GetLiveURL() const;
};

struct TwitchVideoInfo
{
    std::string title, created_at, url;
    /// With "%{width}" and "%{height}" in it.
    std::string thumbnail_url;

    static void Describe(TypeOf<TwitchVideoInfo>& type);
    std::string GetThumbnailURL(int width, int height) const;
};

struct TwitchVideoInfoList
{
    std::vector<TwitchVideoInfo> data;
};

} // namespace tarnwick
