#pragma once
#include "core/foundation/Singleton.h"
#include <optional>

namespace tarnwick
{

struct WebAnswer;

/// Knows which version of the game this is, and compares it with others: numbers parted by dots, of which the first two
/// are the major ones. A part that is no number is passed over.
class VersionNumberManager : public Singleton<VersionNumberManager>
{
public:
    /// The store that knows the latest version: "https://host", and "account/project" for the game there.
    std::string StorefrontAddress, StorefrontTarget;

    static void Describe(TypeOf<VersionNumberManager>& type);

    static std::string LoadVersionStringFromFile();
    const std::string& GetVersionString() const;
    void SetVersionString(const std::string& version) { _versionString = version; }
    /// The backend may name another one.
    std::string GetVersionStringForServerConnect() const;
    std::string GetUserFacingVersionDescription() const;

    // Both are false where either has a single part.
    bool IsCurrentVersionNewerThan(const std::string& otherVersionString) const;
    bool IsCurrentVersionOlderThan(const std::string& otherVersionString) const;

    /// Asks the store. "RemoteVersionLoaded" follows, whether it has told or not.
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
