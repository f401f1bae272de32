#pragma once
#include <string>

namespace tarnwick
{

/// What the rest of core/ reads of the player's settings. Ask through Neighbour<UserSettings>(); the values here hold
/// while no settings manager is there.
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

    virtual float GetMouseSensitivity() const { return 1; }
    virtual float GetControllerSensitivity() const { return 1; }
    virtual float GetGyroSensitivity() const { return 1; }
    virtual bool GetInvertMouse() const { return false; }
    virtual bool GetInvertController() const { return false; }
    virtual bool IsGyroInverted() const { return false; }
};

} // namespace tarnwick
