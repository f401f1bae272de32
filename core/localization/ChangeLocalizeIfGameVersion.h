#pragma once
#include "core/localization/LocalizedTextField.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// Gives the LocalizedTextField beside it another text in the builds for a desktop store, or for consoles.
class ChangeLocalizeIfGameVersion : public Component
{
public:
    /// The default is what the field already has.
    bool useCurrentAsDefault = true;
    std::string defaultText;
    std::string steamText;
    std::string consoleText;
    /// For that console alone.
    std::string ps4Text;

    static void Describe(TypeOf<ChangeLocalizeIfGameVersion>& type);
    std::string GetSteamText() const { return steamText.empty() ? defaultText : steamText; }
    std::string GetConsoleText() const { return consoleText.empty() ? defaultText : consoleText; }
    void OnCreated() override;
};

} // namespace tarnwick
