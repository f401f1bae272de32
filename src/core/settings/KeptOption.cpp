/*
 * Lets a command-line option overwrite a stored preference, so that a value given once also holds
 * for later starts without it.
 */
#include "core/settings/KeptOption.h"
#include "engine/base/Text.h"
#include "engine/world/App.h"

namespace tarnwick
{

std::string KeptOption(const std::string& option, const std::string& preference)
{
    App& app = App::Current();
    // An option that repeats the stored text neither sets nor flushes anything.
    if (const auto given = app.Settings.Arguments.find(option);
        given != app.Settings.Arguments.end() && app.Preferences.Text(preference) != given->second)
    {
        app.Preferences.Set(preference, given->second);
        app.FlushSavesSoon(); // the game might be killed
    }
    return app.Preferences.Text(preference);
}

std::string KeptAddress(const std::string& option, const std::string& preference)
{
    std::string address = Trim(KeptOption(option, preference));
    while (address.ends_with('/'))
        address.pop_back();
    return address == "none" ? "" : address;
}

} // namespace tarnwick
