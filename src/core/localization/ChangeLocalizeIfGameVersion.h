#pragma once
#include "core/localization/LocalizedTextField.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// Changes the text of the LocalizedTextField on the same object in builds for desktop stores or consoles.
class ChangeLocalizeIfGameVersion : public Component
{
public:
    /// Uses the field's current text as the default.
    bool useCurrentAsDefault = true;
    std::string defaultText;
    std::string steamText;
    std::string consoleText;
    /// Only for that console.
    std::string ps4Text;

    static void Describe(TypeOf<ChangeLocalizeIfGameVersion>& type);
    std::string GetSteamText() const { return steamText.empty() ? defaultText : steamText; }
    std::string GetConsoleText() const { return consoleText.empty() ? defaultText : consoleText; }
    void OnCreated() override;
};

} // namespace tarnwick
