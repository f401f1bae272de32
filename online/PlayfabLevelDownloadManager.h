#pragma once
#include "core/foundation/Singleton.h"
#include "online/TitleScreenMessageData.h"
#include "twitch/TwitchStreamInfo.h"
#include <functional>
#include <optional>
#include <set>

namespace tarnwick
{

struct BackendAnswer;
struct LevelDescription;
class Texture;

/// Fetches what the backend says to all players, and the levels of last bot standing that it hosts: at every login,
/// over what was there before. Without a backend nothing is to be fetched, and the built-in levels are all there are.
class PlayfabLevelDownloadManager : public Singleton<PlayfabLevelDownloadManager>
{
public:
    static constexpr double SecondsBetweenTries = 2;
    static constexpr int MostTries = 3;

    /// Of the save folder.
    std::string LocalLevelSaveFolder;

    static void Describe(TypeOf<PlayfabLevelDownloadManager>& type);

    /// Before the first login of the scene.
    void Initialize();
    /// "PlayfabTitleDataDownloaded" or "PlayfabTitleDataFail" follows. A server, which does not log in, asks by itself.
    void RefreshLevelsAndDownloadThem();
    bool HasDownloadedTitleData() const { return _hasDownloadedTitleData; }

    // What has arrived; until then none, or empty.
    const std::string& GetLivePlaytestStreamURL() const { return _livePlaytestStreamURL; }
    /// -1 for none.
    int64_t GetNextPlaytestTimeTicks() const { return titleValues().NextPlaytestTimeTicks; }
    const std::string& GetTwitchQueryAppToken() const { return _twitchQueryAppToken; }
    const TitleScreenMessageData* GetTitleScreenMessageData() const { return found(_titleScreenMessageData); }
    const std::vector<ImageAndURLData>* GetTikTokVideoData() const { return found(_tikTokVideos); }
    const TwitchVideoInfoList* GetTwitchDevVideos() const { return found(_twitchDevVideos); }
    const std::vector<TwitchStreamInfo>* GetTwitchDevStreams() const { return found(_twitchDevStreams); }
    const std::vector<TwitchStreamInfo>* GetTwitchGameStreams() const { return found(_twitchGameStreams); }
    /// Which version the servers are asked for; empty for the game's own.
    std::string GetServerVersionOverride() const;

    // Levels.
    /// Last bot standing draws from the built-in levels as well.
    bool ShouldIncludeStandardLBSLevels() const;
    /// Those that a match may need. Who is not logged in knows of none; a server waits until it has been told.
    bool HasDownloadedRequiredLevels() const;
    /// The one that all public matches of last bot standing play; or none.
    const LevelDescription* GetLastBotStandingOverrideLevelDescription() const
    {
        return _lastBotStandingOverrideLevel.get();
    }
    /// The second callback is told the path and what went wrong.
    void TryDownloadLevelWithPathAndAddToLevelManager(
        const std::string& onlineFileLevelPath, const std::function<void()>& completeCallback,
        const std::function<void(const std::string&, const std::string&)>& failedCallback);
    /// Its picture. Only one of the two is called, at once or later.
    void TryDownloadLevelThumbnail(const std::string& onlineFileLevelPath,
                                   const Callback<std::shared_ptr<Texture>>& completeCallback,
                                   const Callback<>& downloadFailedCallback);

private:
    /// What outlives the scene.
    struct TitleValues
    {
        bool HasDownloadedAllRequiredLevels = false;
        int64_t NextPlaytestTimeTicks = -1;
        std::string ServerVersionOverrideGlobal, ServerVersionOverridePlatformSpecific,
            ServerVersionOverridePlatformAndVersionSpecific;
        /// Levels that have been fetched since the program began, by their paths there.
        std::set<std::string> Levels;
    };
    static TitleValues& titleValues() { return App::Current().Kept<TitleValues>(); }
    template <class T>
    static const T* found(const std::optional<T>& value)
    {
        return value ? &*value : nullptr;
    }

    void onLoggedIn();
    /// The manager that has asked may be gone: then `self` is none.
    static void onTitleData(const Ref<PlayfabLevelDownloadManager>& self, const BackendAnswer& answer);
    static void readServerVersions(const BackendAnswer& answer);
    void readTitleData(const BackendAnswer& answer);
    /// Where a level lies in the save folder; throws for a path that leads out of the folder for them.
    std::string placeOfLevel(const std::string& onlineFileLevelPath) const;
    /// Shared, because an answer may come when nobody waits for it any more.
    struct Download
    {
        bool IsOver = false, IsGood = false;
    };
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
