#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/TwitchStreamInfo.h"
#include <optional>

namespace tarnwick
{

class TwitchDevLivePanel;

/// Knows who is streaming the game, and whether its developers are, from the backend's title data. Changes are
/// announced by the events "TwitchLiveStreamsRefreshed", "TwitchDevLiveStreamsRefreshed" and
/// "TwitchDevVideosRefreshed".
class TwitchWhoIsLiveManager : public Singleton<TwitchWhoIsLiveManager>
{
public:
    /// One for each developer. The first one who is live is used.
    std::vector<Ref<TwitchDevLivePanel>> DeveloperLiveTemplates;
    /// Real seconds.
    float WaitBetweenRefreshes = 60;
    // Developers' streams may be about this game, their other one, or game development.
    std::string BrassmothGameId, OrvanelGameId;
    static constexpr std::string_view CreativeGameId = "488191", GameDevelopmentGameId = "509670";
    /// A channel that is never shown. 0 for none.
    int ExcludedUserID = 0;

    static void Describe(TypeOf<TwitchWhoIsLiveManager>& type);

    void RefreshLiveTwitchStreams();
    void TriggerRefreshNextUpdate();
    void UpdateDevVideos();

    /// All streams, without duplicate channels.
    std::vector<TwitchStreamInfo> GetStreamAndDevInfos() const;
    bool IsUserIDLive(int twitchUserID) const;
    bool IsDeveloperUserIDLive(int twitchUserID) const;
    /// Null if no developer is live.
    Found<TwitchDevLivePanel> GetActiveDeveloperLiveTemplate() const;
    bool IsAnyDeveloperLive() const { return GetActiveDeveloperLiveTemplate(); }
    const TwitchStreamInfo* GetActiveDevStreamInfo() const;
    /// Lasts until the program is restarted.
    void SetDevLiveDismissed() { dismissed() = true; }
    bool HasDismissedDevLiveNotificationsThisSession() const { return dismissed(); }
    bool HasRetrievedLiveUsers() const { return _hasEverRetirevedLiveUsers; }
    bool HasRetrievedLiveDevelopers() const { return _hasEverRetirevedLiveDevelopers; }
    /// Null until they have been loaded.
    const std::vector<TwitchVideoInfo>* GetDevVideos() const { return _devVideos ? &*_devVideos : nullptr; }

    void OnStarted() override;
    void OnFrame() override;

private:
    struct Dismissal
    {
        bool HasDismissed = false;
    };
    static bool& dismissed() { return App::Current().Kept<Dismissal>().HasDismissed; }
    void refreshGameLiveStreams();
    void refreshDevStreams();

    std::vector<TwitchStreamInfo> _streamInfos, _devStreamInfos;
    std::optional<std::vector<TwitchVideoInfo>> _devVideos;
    bool _hasEverRetirevedLiveUsers = false, _hasEverRetirevedLiveDevelopers = false;
    double _timeForNextRefresh = 0;
};

} // namespace tarnwick
