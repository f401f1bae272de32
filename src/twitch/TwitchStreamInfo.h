#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

// Data about streams from the backend, with the field names of the streaming service.

struct TwitchStreamInfo
{
    int user_id = 0;
    std::string game_id, title;
    int viewer_count = 0;
    /// Contains "{width}" and "{height}".
    std::string thumbnail_url;

    static void Describe(TypeOf<TwitchStreamInfo>& type);
    std::string GetThumbnailURL(int width, int height) const;
    /// The channel's name, taken from the address of its picture. Empty if that is not an address of the service.
    std::string GetUserName() const;
    /// The address of the channel. Empty if it has no name.
    std::string GetLiveURL() const;
};

struct TwitchVideoInfo
{
    std::string title, created_at, url;
    /// Contains "%{width}" and "%{height}".
    std::string thumbnail_url;

    static void Describe(TypeOf<TwitchVideoInfo>& type);
    std::string GetThumbnailURL(int width, int height) const;
};

struct TwitchVideoInfoList
{
    std::vector<TwitchVideoInfo> data;
};

} // namespace tarnwick
