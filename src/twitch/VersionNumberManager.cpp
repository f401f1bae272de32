#include "twitch/VersionNumberManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/base/Text.h"
#include "engine/web/Web.h"
#include "online/PlayfabLevelDownloadManager.h"

namespace tarnwick
{

namespace
{
struct VersionDifference
{
    size_t Part = 0;
    /// Positive if the other version is higher, negative if it is lower, 0 if they are equal.
    int Sign = 0;
};

VersionDifference firstDifference(const std::string& local, const std::string& other)
{
    const std::vector<std::string> ours = Split(local, '.'), theirs = Split(other, '.');
    const size_t shared = std::min(ours.size(), theirs.size());
    for (size_t i = 0; shared >= 2 && i < shared; ++i)
        if (const std::optional<int> our = ToInt(ours[i]), their = ToInt(theirs[i]); our && their && *our != *their)
            return {i, *their > *our ? 1 : -1};
    return {};
}

std::string versionLabel()
{
    using Build = GameVersionManager;
    if (Build::IsEditorBuild())
        for (const auto& [isIt, platform] : {std::pair{Build::IsItchBuild(), "Itch"},
                                             {Build::IsSteamBuild(), "Steam"},
                                             {Build::IsSwitchBuild(), "Switch"},
                                             {Build::IsXboxOneBuild(), "XboxOne"},
                                             {Build::IsPS4Build(), "PS4"}})
            if (isIt)
                return Format("Editor ({0}) Version", platform);
    const bool isPreview = !Build::IsEditorBuild() && Build::IsDevelopmentPreviewBuild();
    return LocalizationManager::Instance()->GetTranslatedString(isPreview ? "Development Version" : "Version");
}
} // namespace

void VersionNumberManager::Describe(TypeOf<VersionNumberManager>& type)
{
    type.Field("StorefrontAddress", &VersionNumberManager::StorefrontAddress);
    type.Field("StorefrontTarget", &VersionNumberManager::StorefrontTarget);
}

std::string VersionNumberManager::LoadVersionStringFromFile()
{
    constexpr std::u32string_view blanks = U"\r\n \uFEFF\u200B";
    std::u32string text = ToCodePoints(App::Current().Resources.Text("version").value());
    text.erase(text.find_last_not_of(blanks) + 1);
    text.erase(0, text.find_first_not_of(blanks));
    return FromCodePoints(text);
}

const std::string& VersionNumberManager::GetVersionString() const
{
    if (!_versionString)
        _versionString = LoadVersionStringFromFile();
    return *_versionString;
}

std::string VersionNumberManager::GetVersionStringForServerConnect() const
{
    const std::string named = PlayfabLevelDownloadManager::Instance()->GetServerVersionOverride();
    return Trim(named).empty() ? GetVersionString() : named;
}

std::string VersionNumberManager::GetUserFacingVersionDescription() const
{
    return versionLabel() + ": " + GetVersionString();
}

bool VersionNumberManager::IsCurrentVersionNewerThan(const std::string& otherVersionString) const
{
    return firstDifference(GetVersionString(), otherVersionString).Sign < 0;
}

bool VersionNumberManager::IsCurrentVersionOlderThan(const std::string& otherVersionString) const
{
    return firstDifference(GetVersionString(), otherVersionString).Sign > 0;
}

void VersionNumberManager::LoadRemoteVersion()
{
    App::Current().Get<Web>().Get(StorefrontAddress + "/api/1/x/wharf/latest?target=" + Web::Escaped(StorefrontTarget) +
                                      "&channel_name=osx-universal",
                                  Callback<const WebAnswer&>(this, &VersionNumberManager::onStoreAnswered));
}

void VersionNumberManager::onStoreAnswered(const WebAnswer& answer)
{
    constexpr std::string_view opening = R"({"latest":")";
    const size_t found = answer.Body.find(opening), from = found + opening.size();
    if (const size_t end = answer.Body.find('"', from); found != std::string::npos && end != std::string::npos)
    {
        _remoteVersionString = answer.Body.substr(from, end - from);
        const VersionDifference difference = firstDifference(GetVersionString(), _remoteVersionString);
        const bool isNewer = difference.Sign > 0 && std::ranges::count(GetVersionString(), '.') ==
                                                        std::ranges::count(_remoteVersionString, '.');
        _hasNewerMajorVersion = isNewer && difference.Part < 2;
        _hasNewerMinorVersion = isNewer && difference.Part >= 2;
    }
    DispatchEvent(GlobalEvents::RemoteVersionLoaded);
}

} // namespace tarnwick
