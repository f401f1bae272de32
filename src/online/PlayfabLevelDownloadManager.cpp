#include "online/PlayfabLevelDownloadManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/DataRepository.h"
#include "engine/base/Files.h"
#include "engine/base/Secret.h"
#include "engine/base/Text.h"
#include "engine/render/Texture.h"
#include "engine/web/Web.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "online/Backend.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "twitch/VersionNumberManager.h"
#include "ui/AnalyticsManager.h"

namespace tarnwick
{

namespace
{
std::string platformVersionKey()
{
    return "ServerVersionOverride_" + Replace(GameVersionManager::GetPlatformName(), " ", "");
}
std::string platformAndVersionKey()
{
    return platformVersionKey() + VersionNumberManager::Instance()->GetVersionString();
}

std::optional<std::string> titleValueOf(const BackendAnswer& answer, std::string_view key)
{
    return answer.Text({"Data", key});
}

/// A blank value deletes the record. An invalid one is ignored and does not affect the other values.
template <class T>
void readTitleRecord(const BackendAnswer& answer, const char* key, const char* complaint, std::optional<T>& into)
{
    const std::optional<std::string> text = titleValueOf(answer, key);
    if (!text)
        return;
    if (Trim(*text).empty())
        return into.reset();
    T record;
    try
    {
        ReadRecord(App::Current().Types, *text, record);
    }
    catch (const std::exception& error)
    {
        return TheLog().Warning(std::string(complaint) + " " + error.what());
    }
    into = std::move(record);
}

/// In a list, only the invalid entries are skipped.
template <class T>
void readTitleRecord(const BackendAnswer& answer, const char* key, const char* complaint,
                     std::optional<std::vector<T>>& into)
{
    const std::optional<std::string> text = titleValueOf(answer, key);
    if (!text)
        return;
    if (Trim(*text).empty())
        return into.reset();
    const auto complain = [&](const std::exception& error)
    { TheLog().Warning(std::string(complaint) + " " + error.what()); };
    try
    {
        const Node entries = ParseJson(*text, key);
        if (!entries.Is(Node::Kind::List))
            throw DataError(key, entries.Line, std::string("expected a list, found ") + entries.KindName());
        std::vector<T> list;
        for (const Node& entry : entries.Items())
            try
            {
                T record;
                Reader reader(App::Current().Types, key);
                ValueOps<T>::Read(reader, entry, record);
                list.push_back(std::move(record));
            }
            catch (const std::exception& error)
            {
                complain(error);
            }
        into = std::move(list);
    }
    catch (const std::exception& error)
    {
        complain(error);
    }
}

/// Returns the URL of a file that the backend hosts. All special characters in the path are escaped.
std::string addressOfHosted(const std::string& path)
{
    std::vector<std::string> parts = Split(path, '/');
    for (std::string& part : parts)
        part = Web::Escaped(part);
    return Backend::Address() + "/Levels/" + Join(parts, "/");
}
} // namespace

void PlayfabLevelDownloadManager::Describe(TypeOf<PlayfabLevelDownloadManager>& type)
{
    type.Field("LocalLevelSaveFolder", &PlayfabLevelDownloadManager::LocalLevelSaveFolder);
}

void PlayfabLevelDownloadManager::Initialize()
{
    titleValues().NextPlaytestTimeTicks = -1;
    _hasDownloadedTitleData = false;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::PlayfabLoginSuccess, this,
                                                     &PlayfabLevelDownloadManager::onLoggedIn);
}

void PlayfabLevelDownloadManager::onLoggedIn()
{
    TheLog().Message("[PlayfabLevelDownloadManager] onPlayfabLoginSuccess");
    RefreshLevelsAndDownloadThem();
}

void PlayfabLevelDownloadManager::RefreshLevelsAndDownloadThem()
{
    _isDownloading = true;
    Backend::Call(
        "GetTitleData",
        Backend::Fields(
            {{"Keys", Backend::Texts({"LBSOverrideLevel", "LBSStandardRotationLevels", "LBSIncludeStandardLevels",
                                      "LBSNextPlaytestTime", "LivePlaytestStreamURL", "TwitchAppToken",
                                      "ServerVersionOverrideGlobal", "TitleScreenMessageData", "TwitchDevVideos",
                                      "TwitchDevStreams", "TwitchGameStreams", "TikTokVideos", platformVersionKey(),
                                      platformAndVersionKey()})}}),
        Callback<const BackendAnswer&>([self = Ref(this)](const BackendAnswer& answer) { onTitleData(self, answer); }));
}

void PlayfabLevelDownloadManager::FetchLevelsAgain()
{
    for (const auto& [path, download] : titleValues().Downloads)
        download->IsCurrent = false;
    RefreshLevelsAndDownloadThem();
}

void PlayfabLevelDownloadManager::onTitleData(const Ref<PlayfabLevelDownloadManager>& self, const BackendAnswer& answer)
{
    if (answer.HasFailed())
    {
        if (self)
            self->_isDownloading = false;
        TheLog().Warning("LevelDownloadManager Playfab error! " + answer.ErrorText());
        if (AnalyticsManager* analytics = AnalyticsManager::Instance())
            analytics->LogNonCrashingError("PlayfabLevelDownloadManagerPlayFabError", answer.ErrorText());
        return DispatchEvent(GlobalEvents::PlayfabTitleDataFail);
    }
    if (const std::string time = titleValueOf(answer, "LBSNextPlaytestTime").value_or(""); !time.empty())
        titleValues().NextPlaytestTimeTicks = ToInt64(time).value_or(0);
    readServerVersions(answer);
    if (self)
        self->readTitleData(answer);
    DispatchEvent(GlobalEvents::PlayfabTitleDataDownloaded);
}

void PlayfabLevelDownloadManager::readServerVersions(const BackendAnswer& answer)
{
    TitleValues& values = titleValues();
    std::string found = "[ServerVersionOverride]GetData results:";
    for (const auto& [key, into] :
         {std::pair{std::string("ServerVersionOverrideGlobal"), &values.ServerVersionOverrideGlobal},
          {platformVersionKey(), &values.ServerVersionOverridePlatformSpecific},
          {platformAndVersionKey(), &values.ServerVersionOverridePlatformAndVersionSpecific}})
    {
        const std::optional<std::string> version = titleValueOf(answer, key);
        if (version)
            *into = *version;
        found += " " + key + ": " + *into + (version ? " (present)" : " (absent)");
    }
    TheLog().Message(found);
}

void PlayfabLevelDownloadManager::readTitleData(const BackendAnswer& answer)
{
    const auto keep = [&](std::string_view key, std::string& into) { into = titleValueOf(answer, key).value_or(into); };
    _shouldIncludeStandardLBSLevels = titleValueOf(answer, "LBSIncludeStandardLevels") == "true";
    keep("LivePlaytestStreamURL", _livePlaytestStreamURL);
    keep("TwitchAppToken", _twitchQueryAppToken);
    std::optional<std::vector<TwitchVideoInfo>> videos;
    if (_twitchDevVideos)
        videos = _twitchDevVideos->data;
    readTitleRecord(answer, "TwitchDevVideos", "Invalid developer videos!", videos);
    _twitchDevVideos.reset();
    if (videos)
        _twitchDevVideos = {std::move(*videos)};
    readTitleRecord(answer, "TwitchDevStreams", "Invalid developer streams!", _twitchDevStreams);
    readTitleRecord(answer, "TwitchGameStreams", "Invalid game streams!", _twitchGameStreams);
    readTitleRecord(answer, "TitleScreenMessageData", "Invalid title screen message data!", _titleScreenMessageData);
    readTitleRecord(answer, "TikTokVideos", "Invalid tiktok video data!", _tikTokVideos);
    _hasDownloadedTitleData = true;

    const std::string rotation = titleValueOf(answer, "LBSStandardRotationLevels").value_or("");
    _downloads.Stop();
    _downloads = Start(downloadLevels(rotation.empty() ? std::vector<std::string>() : Split(rotation, ','),
                                      titleValueOf(answer, "LBSOverrideLevel").value_or("")));
}

std::string PlayfabLevelDownloadManager::GetServerVersionOverride() const
{
    const TitleValues& values = titleValues();
    for (const std::string* version :
         {&values.ServerVersionOverridePlatformAndVersionSpecific, &values.ServerVersionOverridePlatformSpecific})
        if (!Trim(*version).empty())
            return *version;
    return values.ServerVersionOverrideGlobal;
}

// --- Levels ---

bool PlayfabLevelDownloadManager::ShouldIncludeStandardLBSLevels() const
{
    return _shouldIncludeStandardLBSLevels || Backend::Address().empty();
}

bool PlayfabLevelDownloadManager::HasDownloadedRequiredLevels() const
{
    if (Backend::Address().empty())
        return true;
    if (GameVersionManager::IsMultiplayerServerBuild())
        return titleValues().HasDownloadedAllRequiredLevels;
    return !_isDownloading || (_hasDownloadedTitleData && !GameModeManager::IsBattleRoyale());
}

/// Not part of the routine, because this compiler destroys the captures of a lambda inside a routine twice.
std::shared_ptr<PlayfabLevelDownloadManager::Download>
PlayfabLevelDownloadManager::beginDownload(const std::string& path)
{
    std::shared_ptr<Download>& latest = titleValues().Downloads[path];
    if (latest && !latest->IsOver)
        return latest;
    if (latest && latest->IsGood && latest->IsCurrent)
    {
        createAndAddLevelDescriptionForDownloadedLevel(path, placeOfLevel(path));
        return latest;
    }
    const auto download = std::make_shared<Download>();
    TryDownloadLevelWithPathAndAddToLevelManager(
        path, [download] { download->IsOver = download->IsGood = true; },
        [download](const std::string& which, const std::string& why)
        {
            TheLog().Warning("The level '" + which + "' could not be downloaded: " + why);
            download->IsOver = true;
        });
    return latest = download;
}

Routine PlayfabLevelDownloadManager::FetchLevel(std::string onlineFileLevelPath)
{
    if (Backend::Address().empty())
        co_return;
    std::shared_ptr<Download> download;
    do
    {
        download = beginDownload(onlineFileLevelPath);
        while (!download->IsOver)
            co_await NextFrame();
    } while (!download->IsCurrent);
}

Routine PlayfabLevelDownloadManager::downloadLevels(std::vector<std::string> paths, std::string overridePath)
{
    const bool hasOverride = !Trim(overridePath).empty();
    if (hasOverride)
        paths.push_back(overridePath);
    for (const std::string& path : paths)
    {
        if (Trim(path).empty())
            continue;
        while (MultiplayerMatchmakingManager::IsConnected()) // a match needs the line for itself
            co_await NextFrame();
        co_await FetchLevel(path);
        if (hasOverride && path == overridePath && titleValues().Downloads.at(path)->IsGood)
            _lastBotStandingOverrideLevel = _lastLevelDownloaded;
    }
    if (!hasOverride)
        _lastBotStandingOverrideLevel.reset();
    if (DataRepository* store = DataRepository::Instance())
        store->SaveLevelData();
    _isDownloading = false;
    titleValues().HasDownloadedAllRequiredLevels = true;
}

std::string PlayfabLevelDownloadManager::placeOfLevel(const std::string& onlineFileLevelPath) const
{
    const std::optional<std::string> place = Files::Within(LocalLevelSaveFolder, onlineFileLevelPath);
    if (!place)
        throw std::invalid_argument("its path leads out of the level folder");
    return *place;
}

void PlayfabLevelDownloadManager::TryDownloadLevelWithPathAndAddToLevelManager(
    const std::string& onlineFileLevelPath, const std::function<void()>& completeCallback,
    const std::function<void(const std::string&, const std::string&)>& failedCallback)
{
    std::string place;
    try
    {
        place = placeOfLevel(onlineFileLevelPath);
    }
    catch (const std::invalid_argument& error)
    {
        return failedCallback(onlineFileLevelPath, error.what());
    }
    const auto onFile = [=](const WebAnswer& answer)
    {
        const bool isUnchanged = answer.Status == 304;
        if (!answer.Error.empty() || (!isUnchanged && !Trim(answer.Body.substr(0, 100)).starts_with('{')))
            return failedCallback(onlineFileLevelPath, answer.Error.empty() ? "it is not a level" : answer.Error);
        try
        {
            if (!isUnchanged)
                DataRepository::Instance()->AddLevelEditorLevelDataJsonString(answer.Body, place);
            // By now, the scene and its managers can be others, or gone.
            Instance()->createAndAddLevelDescriptionForDownloadedLevel(onlineFileLevelPath, place);
        }
        catch (const std::exception& error)
        {
            return failedCallback(onlineFileLevelPath, error.what());
        }
        completeCallback();
    };
    WebRequest request{.Url = addressOfHosted(onlineFileLevelPath)};
    // The backend sends the level only if it differs from the one in the save folder.
    DataRepository::Instance()->TryLoadWith(
        place, [&](const std::string& level, const std::string&)
        { request.Headers.push_back("If-None-Match: \"" + Secret::Hash(level) + '"'); });
    App::Current().Get<Web>().Get(std::move(request), Callback<const WebAnswer&>(onFile));
}

void PlayfabLevelDownloadManager::createAndAddLevelDescriptionForDownloadedLevel(const std::string& onlineFileLevelPath,
                                                                                 const std::string& localPath)
{
    _lastLevelDownloaded = std::make_shared<LevelDescription>(
        LevelDescription{.LevelID = onlineFileLevelPath, .LevelJSONPath = localPath, .IsPlayfabHostedLevel = true});
    LevelManager& levels = *LevelManager::Instance();
    if (!levels.HasBattleRoyaleLevelWithID(onlineFileLevelPath))
        levels.AddLevelToBattleRoyaleLevels(_lastLevelDownloaded);
}

void PlayfabLevelDownloadManager::TryDownloadLevelThumbnail(const std::string& onlineFileLevelPath,
                                                            const Callback<std::shared_ptr<Texture>>& completeCallback,
                                                            const Callback<>& downloadFailedCallback)
{
    const auto onPicture = [=](const WebAnswer& answer)
    {
        std::shared_ptr<Texture> picture;
        try
        {
            if (answer.Error.empty())
                picture = Texture::Decode({reinterpret_cast<const uint8_t*>(answer.Body.data()), answer.Body.size()});
        }
        catch (const std::exception& error)
        {
            TheLog().Warning("The picture of '" + onlineFileLevelPath + "' cannot be read: " + error.what());
        }
        picture ? completeCallback(picture) : downloadFailedCallback();
    };
    App::Current().Get<Web>().Get(addressOfHosted(onlineFileLevelPath + ".png"),
                                  Callback<const WebAnswer&>(*this, onPicture));
}

} // namespace tarnwick
