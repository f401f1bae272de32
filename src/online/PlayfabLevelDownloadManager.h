#pragma once
#include "core/foundation/Singleton.h"
#include "online/TitleScreenMessageData.h"
#include "twitch/TwitchStreamInfo.h"
#include <functional>
#include <map>
#include <optional>

namespace tarnwick
{

struct BackendAnswer;
struct LevelDescription;
class Texture;

/// Downloads the data that the backend sends to all players, and the levels that it hosts for Last Bot Standing. It
/// does so at every login and replaces the previous data. Without a backend there is nothing to download, and only the
/// built-in levels exist.
class PlayfabLevelDownloadManager : public Singleton<PlayfabLevelDownloadManager>
{
public:
    /// Relative to the save folder.
    std::string LocalLevelSaveFolder;

    static void Describe(TypeOf<PlayfabLevelDownloadManager>& type);

    /// To be called before the first login of the scene.
    void Initialize();
    /// Dispatches "PlayfabTitleDataDownloaded" or "PlayfabTitleDataFail" later. Clients call it after each login. A
    /// server does not log in, so it must be called there.
    void RefreshLevelsAndDownloadThem();
    /// The same, but also downloads levels that are already here if the host has changed them. Game servers use them as
    /// they are when the match begins.
    void FetchLevelsAgain();
    bool HasDownloadedTitleData() const { return _hasDownloadedTitleData; }

    // The data that has arrived. Null or empty before that.
    const std::string& GetLivePlaytestStreamURL() const { return _livePlaytestStreamURL; }
    /// -1 if no playtest is planned.
    int64_t GetNextPlaytestTimeTicks() const { return titleValues().NextPlaytestTimeTicks; }
    const std::string& GetTwitchQueryAppToken() const { return _twitchQueryAppToken; }
    const TitleScreenMessageData* GetTitleScreenMessageData() const { return found(_titleScreenMessageData); }
    const std::vector<ImageAndURLData>* GetTikTokVideoData() const { return found(_tikTokVideos); }
    const TwitchVideoInfoList* GetTwitchDevVideos() const { return found(_twitchDevVideos); }
    const std::vector<TwitchStreamInfo>* GetTwitchDevStreams() const { return found(_twitchDevStreams); }
    const std::vector<TwitchStreamInfo>* GetTwitchGameStreams() const { return found(_twitchGameStreams); }
    /// The version of the servers to connect to. Empty for the game's own version.
    std::string GetServerVersionOverride() const;

    // Levels.
    /// True if Last Bot Standing also uses the built-in levels.
    bool ShouldIncludeStandardLBSLevels() const;
    /// True if all levels that a match of the current mode may need are there. On clients, only last bot standing waits
    /// for them, and only after a login, since no levels are known before. The other modes wait for the title data,
    /// which can name the version of the servers. A server must wait for the backend's list.
    bool HasDownloadedRequiredLevels() const;
    /// The level that all public matches of Last Bot Standing use, or null.
    const LevelDescription* GetLastBotStandingOverrideLevelDescription() const
    {
        return _lastBotStandingOverrideLevel.get();
    }
    /// Calls exactly one of the callbacks, immediately or later, even if the scene has ended by then. `failedCallback`
    /// gets the path and the reason.
    void TryDownloadLevelWithPathAndAddToLevelManager(
        const std::string& onlineFileLevelPath, const std::function<void()>& completeCallback,
        const std::function<void(const std::string&, const std::string&)>& failedCallback);
    /// Downloads a match's level unless this player's search has done it. That download can have failed, and the host
    /// can change the list while the match runs. Ends without the level if there is no such file.
    Routine FetchLevel(std::string onlineFileLevelPath);
    /// Downloads the level's picture. Calls exactly one of the callbacks, immediately or later.
    void TryDownloadLevelThumbnail(const std::string& onlineFileLevelPath,
                                   const Callback<std::shared_ptr<Texture>>& completeCallback,
                                   const Callback<>& downloadFailedCallback);

private:
    /// Shared, because the answer can arrive when nothing waits for it any more.
    struct Download
    {
        bool IsOver = false, IsGood = false;
        /// False if a search has begun since the request. The host may have changed the level in between.
        bool IsCurrent = true;
    };
    /// Values that outlive the scene.
    struct TitleValues
    {
        bool HasDownloadedAllRequiredLevels = false;
        int64_t NextPlaytestTimeTicks = -1;
        std::string ServerVersionOverrideGlobal, ServerVersionOverridePlatformSpecific,
            ServerVersionOverridePlatformAndVersionSpecific;
        /// The latest download of each level, by its path on the backend. It goes on when its search or scene ends, and
        /// the next search waits for it.
        std::map<std::string, std::shared_ptr<Download>> Downloads;
    };
    static TitleValues& titleValues() { return App::Current().Kept<TitleValues>(); }
    template <class T>
    static const T* found(const std::optional<T>& value)
    {
        return value ? &*value : nullptr;
    }

    void onLoggedIn();
    /// If the manager has been destroyed in the meantime, `self` is null.
    static void onTitleData(const Ref<PlayfabLevelDownloadManager>& self, const BackendAnswer& answer);
    static void readServerVersions(const BackendAnswer& answer);
    void readTitleData(const BackendAnswer& answer);
    /// Returns the level's path in the save folder. Throws if the path leads out of the folder for levels.
    std::string placeOfLevel(const std::string& onlineFileLevelPath) const;
    std::shared_ptr<Download> beginDownload(const std::string& path);
    Routine downloadLevels(std::vector<std::string> paths, std::string overridePath);
    void createAndAddLevelDescriptionForDownloadedLevel(const std::string& onlineFileLevelPath,
                                                        const std::string& localPath);

    bool _hasDownloadedTitleData = false, _shouldIncludeStandardLBSLevels = false, _isDownloading = false;
    std::shared_ptr<LevelDescription> _lastBotStandingOverrideLevel, _lastLevelDownloaded;
    Running _downloads;
    std::string _livePlaytestStreamURL, _twitchQueryAppToken;
    std::optional<TitleScreenMessageData> _titleScreenMessageData;
    std::optional<std::vector<ImageAndURLData>> _tikTokVideos;
    std::optional<TwitchVideoInfoList> _twitchDevVideos;
    std::optional<std::vector<TwitchStreamInfo>> _twitchDevStreams, _twitchGameStreams;
};

} // namespace tarnwick
