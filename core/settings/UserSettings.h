#pragma once
#include <string>

namespace tarnwick
{

/// What is read of the player's settings where there may be no settings manager, as in tests and tools: ask through
/// Neighbour<UserSettings>(), and the values here hold then.
class UserSettings
{
public:
    virtual ~UserSettings() = default;
    virtual float GetSoundVolume() const { return 1; }
    virtual float GetMusicVolume() const { return 1; }
    virtual float GetCommentatorVolume() const { return 1; }

    virtual std::string GetCurrentLanguageID() const { return {}; }
    virtual void SetCurrentLanguageID(const std::string& /*languageID*/) {}
    virtual std::string GetLastLanguageID() const { return {}; }

    virtual float GetMouseSensitivity() const { return 0.4f; }
    virtual float GetControllerSensitivity() const { return 0.8f; }
    virtual float GetGyroSensitivity() const { return 1; }
    virtual bool GetInvertMouse() const { return false; }
    virtual bool GetInvertController() const { return false; }
    virtual bool IsGyroInverted() const { return false; }

    /// His robot clears a way through what lies about.
    virtual bool GetPlayerPushesGarbage() const { return true; }
};

} // namespace tarnwick
