#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/TwitchStreamInfo.h"
#include <optional>

namespace tarnwick
{

class TwitchDevLivePanel;

/// Who streams the game, and whether its makers do, as the backend tells in its title data. Three events say that there
/// is something new: "TwitchLiveStreamsRefreshed", "TwitchDevLiveStreamsRefreshed" and "TwitchDevVideosRefreshed".
class TwitchWhoIsLiveManager : public Singleton<TwitchWhoIsLiveManager>
{
public:
    /// One for each of the makers; the first who is live counts.
    std::vector<Ref<TwitchDevLivePanel>> DeveloperLiveTemplates;
    /// Real seconds.
    float WaitBetweenRefreshes = 60;
    // What streams of the makers may be about: this game, their other one, or making some.
    std::string BrassmothGameId, OrvanelGameId;
    static constexpr std::string_view CreativeGameId = "488191", GameDevelopmentGameId = "509670";
    /// A channel that is never shown; 0 for none.
    int ExcludedUserID = 0;

    static void Describe(TypeOf<TwitchWhoIsLiveManager>& type);

    void RefreshLiveTwitchStreams();
    void TriggerRefreshNextUpdate();
    void UpdateDevVideos();

    /// All of them, each channel once.
    std::vector<TwitchStreamInfo> GetStreamAndDevInfos() const;
    bool IsUserIDLive(int twitchUserID) const;
    bool IsDeveloperUserIDLive(int twitchUserID) const;
    /// None when nobody is.
    Found<TwitchDevLivePanel> GetActiveDeveloperLiveTemplate() const;
    bool IsAnyDeveloperLive() const { return GetActiveDeveloperLiveTemplate(); }
    const TwitchStreamInfo* GetActiveDevStreamInfo() const;
    /// Until the program starts anew.
    void SetDevLiveDismissed() { dismissed() = true; }
    bool HasDismissedDevLiveNotificationsThisSession() const { return dismissed(); }
    bool HasRetrievedLiveUsers() const { return _hasEverRetirevedLiveUsers; }
    bool HasRetrievedLiveDevelopers() const { return _hasEverRetirevedLiveDevelopers; }
    /// None before they were asked for.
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
