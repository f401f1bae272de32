#include "twitch/TwitchStreamInfo.h"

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

void TwitchVideoInfo::Describe(TypeOf<TwitchVideoInfo>& type)
{
    using T = TwitchVideoInfo;
    type.Field("title", &T::title);
    type.Field("created_at", &T::created_at);
    type.Field("url", &T::url);
    type.Field("thumbnail_url", &T::thumbnail_url);
}

} // namespace tarnwick
