#include "twitch/TwitchStreamInfo.h"
#include "engine/base/Text.h"
#include "twitch/TwitchAddresses.h"

namespace tarnwick
{

void TwitchStreamInfo::Describe(TypeOf<TwitchStreamInfo>& type)
{
    using T = TwitchStreamInfo;
    type.Field("user_id", &T::user_id);
    type.Field("game_id", &T::game_id);
    type.Field("title", &T::title);
    type.Field("viewer_count", &T::viewer_count);
    type.Field("thumbnail_url", &T::thumbnail_url);
}

std::string TwitchStreamInfo::GetThumbnailURL(int width, int height) const
{
    return Replace(Replace(thumbnail_url, "{width}", ToText(width)), "{height}", ToText(height));
}

std::string TwitchStreamInfo::GetUserName() const
{
    constexpr std::string_view before = "previews-ttv/live_user_", after = "-320x180.jpg";
    const std::string picture = GetThumbnailURL(320, 180);
    const size_t start = picture.find(before), end = picture.find(after, start == picture.npos ? 0 : start);
    if (start == picture.npos || end == picture.npos)
        return {};
    const std::string name = picture.substr(start + before.size(), end - start - before.size());
    const bool isName = std::ranges::all_of(name, [](char c) { return (c > 0 && std::isalnum(c)) || c == '_'; });
    return isName ? name : "";
}

std::string TwitchStreamInfo::GetLiveURL() const
{
    const std::string name = GetUserName();
    return name.empty() ? "" : TwitchAddresses::WebSite() + "/" + name;
}

void TwitchVideoInfo::Describe(TypeOf<TwitchVideoInfo>& type)
{
    using T = TwitchVideoInfo;
    type.Field("title", &T::title);
    type.Field("created_at", &T::created_at);
    type.Field("url", &T::url);
    type.Field("thumbnail_url", &T::thumbnail_url);
}

std::string TwitchVideoInfo::GetThumbnailURL(int width, int height) const
{
    return Replace(Replace(thumbnail_url, "%{width}", ToText(width)), "%{height}", ToText(height));
}

} // namespace tarnwick
