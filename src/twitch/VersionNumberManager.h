#pragma once
#include "core/foundation/Singleton.h"
#include <optional>

namespace tarnwick
{

struct WebAnswer;

/// Knows the version of the game and compares it with others. A version consists of numbers separated by dots, the
/// first two of which are the major version. Parts that are not numbers are ignored.
class VersionNumberManager : public Singleton<VersionNumberManager>
{
public:
    /// The store that provides the latest version: "https://host", and "account/project" for the game.
    std::string StorefrontAddress, StorefrontTarget;

    static void Describe(TypeOf<VersionNumberManager>& type);

    static std::string LoadVersionStringFromFile();
    const std::string& GetVersionString() const;
    void SetVersionString(const std::string& version) { _versionString = version; }
    /// The backend can override it.
    std::string GetVersionStringForServerConnect() const;
    std::string GetUserFacingVersionDescription() const;

    // Both are false if either version has only one part.
    bool IsCurrentVersionNewerThan(const std::string& otherVersionString) const;
    bool IsCurrentVersionOlderThan(const std::string& otherVersionString) const;

    /// Requests the version from the store. "RemoteVersionLoaded" is sent afterwards, even if the request failed.
    void LoadRemoteVersion();
    /// Empty until then.
    const std::string& GetRemoteVersion() const { return _remoteVersionString; }
    bool HasNewerMajorVersion() const { return _hasNewerMajorVersion; }
    bool HasNewerMinorVersion() const { return _hasNewerMinorVersion; }

private:
    void onStoreAnswered(const WebAnswer& answer);

    mutable std::optional<std::string> _versionString;
    std::string _remoteVersionString;
    bool _hasNewerMajorVersion = false, _hasNewerMinorVersion = false;
};

} // namespace tarnwick
