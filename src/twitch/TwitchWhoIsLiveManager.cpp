#include "twitch/TwitchWhoIsLiveManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/base/Calendar.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "ui/community/TwitchDevLivePanel.h"

namespace tarnwick
{

namespace
{
bool isIn(const std::vector<TwitchStreamInfo>& streams, int userID)
{
    return std::ranges::find(streams, userID, &TwitchStreamInfo::user_id) != streams.end();
}

/// If a stream was interrupted, the service keeps it as several videos.
std::vector<TwitchVideoInfo> removeVideosWithSameTitleAndDay(const std::vector<TwitchVideoInfo>& videos)
{
    std::vector<TwitchVideoInfo> kept;
    std::string lastTitle;
    int lastDay = -1;
    for (const TwitchVideoInfo& video : videos)
    {
        const std::optional<int64_t> created = ReadTime(video.created_at);
        if (!created)
            continue;
        const int day = ToLocalTime(*created).Day;
        if (video.title != lastTitle || day != lastDay)
            kept.push_back(video);
        lastTitle = video.title, lastDay = day;
    }
    return kept;
}
} // namespace

void TwitchWhoIsLiveManager::Describe(TypeOf<TwitchWhoIsLiveManager>& type)
{
    using T = TwitchWhoIsLiveManager;
    type.Field("DeveloperLiveTemplates", &T::DeveloperLiveTemplates);
    type.Field("WaitBetweenRefreshes", &T::WaitBetweenRefreshes).AtLeast(1);
    type.Field("BrassmothGameId", &T::BrassmothGameId);
    type.Field("OrvanelGameId", &T::OrvanelGameId);
    type.Field("ExcludedUserID", &T::ExcludedUserID);
}

void TwitchWhoIsLiveManager::OnStarted()
{
    if (GameVersionManager::IsConsoleBuild())
        return;
    _timeForNextRefresh = App::Current().Time.RealNow() + WaitBetweenRefreshes;
    for (Event<> event : {GlobalEvents::GamePaused, GlobalEvents::PlayfabTitleDataDownloaded})
        GlobalEventManager::Instance()->AddEventListener(event, this,
                                                         &TwitchWhoIsLiveManager::TriggerRefreshNextUpdate);
}

void TwitchWhoIsLiveManager::OnFrame()
{
    const double now = App::Current().Time.RealNow();
    if (GameVersionManager::IsConsoleBuild() || now <= _timeForNextRefresh)
        return;
    const GameFlowManager* flow = GameFlowManager::Instance();
    if (flow && (!flow->IsInCombat() || TimeManager::Instance()->IsGamePaused()))
        RefreshLiveTwitchStreams();
    _timeForNextRefresh = now + WaitBetweenRefreshes;
}

void TwitchWhoIsLiveManager::TriggerRefreshNextUpdate() { _timeForNextRefresh = App::Current().Time.RealNow(); }

void TwitchWhoIsLiveManager::RefreshLiveTwitchStreams()
{
    refreshGameLiveStreams();
    refreshDevStreams();
    _timeForNextRefresh = App::Current().Time.RealNow() + WaitBetweenRefreshes;
}

void TwitchWhoIsLiveManager::refreshGameLiveStreams()
{
    _streamInfos.clear();
    const auto* streams = PlayfabLevelDownloadManager::Instance()->GetTwitchGameStreams();
    if (!streams)
        return;
    std::ranges::copy_if(*streams, std::back_inserter(_streamInfos),
                         [&](const TwitchStreamInfo& stream)
                         {
                             const bool isExcluded = ExcludedUserID != 0 && stream.user_id == ExcludedUserID;
                             return !isExcluded && !stream.GetUserName().empty(); // there would be no page to open
                         });
    _hasEverRetirevedLiveUsers = true;
    DispatchEvent(GlobalEvents::TwitchLiveStreamsRefreshed);
}

void TwitchWhoIsLiveManager::refreshDevStreams()
{
    _devStreamInfos.clear();
    const auto isWanted = [&](const TwitchStreamInfo& stream)
    {
        const std::string_view game = stream.game_id;
        const bool isRelevant =
            game == BrassmothGameId || game == OrvanelGameId || game == CreativeGameId || game == GameDevelopmentGameId;
        return isRelevant && stream.title.find("#lol") == std::string::npos && !stream.GetUserName().empty();
    };
    if (const auto* streams = PlayfabLevelDownloadManager::Instance()->GetTwitchDevStreams())
        std::ranges::copy_if(*streams, std::back_inserter(_devStreamInfos), isWanted);
    if (_devStreamInfos.empty() && !_devVideos && GameModeManager::IsOnTitleScreen())
        UpdateDevVideos();
    _hasEverRetirevedLiveDevelopers = true;
    DispatchEvent(GlobalEvents::TwitchDevLiveStreamsRefreshed);
}

void TwitchWhoIsLiveManager::UpdateDevVideos()
{
    const TwitchVideoInfoList* videos = PlayfabLevelDownloadManager::Instance()->GetTwitchDevVideos();
    if (!videos)
        return;
    _devVideos = removeVideosWithSameTitleAndDay(videos->data);
    DispatchEvent(GlobalEvents::TwitchDevVideosRefreshed);
}

std::vector<TwitchStreamInfo> TwitchWhoIsLiveManager::GetStreamAndDevInfos() const
{
    std::vector<TwitchStreamInfo> all;
    for (const auto* streams : {&_streamInfos, &_devStreamInfos})
        for (const TwitchStreamInfo& stream : *streams)
            if (!isIn(all, stream.user_id))
                all.push_back(stream);
    return all;
}

bool TwitchWhoIsLiveManager::IsUserIDLive(int twitchUserID) const
{
    return _hasEverRetirevedLiveUsers && (isIn(_streamInfos, twitchUserID) || IsDeveloperUserIDLive(twitchUserID));
}

bool TwitchWhoIsLiveManager::IsDeveloperUserIDLive(int twitchUserID) const
{
    return isIn(_devStreamInfos, twitchUserID);
}

Found<TwitchDevLivePanel> TwitchWhoIsLiveManager::GetActiveDeveloperLiveTemplate() const
{
    for (const Ref<TwitchDevLivePanel>& badge : DeveloperLiveTemplates)
        if (IsDeveloperUserIDLive(badge->DeveloperUserID))
            return badge.Get();
    return {};
}

const TwitchStreamInfo* TwitchWhoIsLiveManager::GetActiveDevStreamInfo() const
{
    const TwitchDevLivePanel* badge = GetActiveDeveloperLiveTemplate();
    return badge ? &*std::ranges::find(_devStreamInfos, badge->DeveloperUserID, &TwitchStreamInfo::user_id) : nullptr;
}

} // namespace tarnwick
