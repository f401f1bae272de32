#pragma once
#include "core/foundation/Singleton.h"
#include <optional>

namespace tarnwick
{

/// Knows which version of the game this is, and compares it with others: numbers parted by dots, of which the first two
/// are the major ones. A part that is no number is passed over.
class VersionNumberManager : public Singleton<VersionNumberManager>
{
public:
    static std::string LoadVersionStringFromFile();
    const std::string& GetVersionString() const;
    void SetVersionString(const std::string& version) { _versionString = version; }
    /// The backend may name another one.
    std::string GetVersionStringForServerConnect() const;
    std::string GetUserFacingVersionDescription() const;

    // Both are false where either has a single part.
    bool IsCurrentVersionNewerThan(const std::string& otherVersionString) const;
    bool IsCurrentVersionOlderThan(const std::string& otherVersionString) const;

private:
    mutable std::optional<std::string> _versionString;
};

} // namespace tarnwick
