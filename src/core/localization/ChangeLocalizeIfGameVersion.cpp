/*
 * Picks a text ID for the build once, on creation, and hands it to the LocalizedTextField on the
 * same object, which must exist.
 */
#include "core/localization/ChangeLocalizeIfGameVersion.h"
#include "core/foundation/GameVersionManager.h"

namespace tarnwick
{

void ChangeLocalizeIfGameVersion::Describe(TypeOf<ChangeLocalizeIfGameVersion>& type)
{
    type.Field("useCurrentAsDefault", &ChangeLocalizeIfGameVersion::useCurrentAsDefault);
    type.Field("defaultText", &ChangeLocalizeIfGameVersion::defaultText);
    type.Field("steamText", &ChangeLocalizeIfGameVersion::steamText);
    type.Field("consoleText", &ChangeLocalizeIfGameVersion::consoleText);
    type.Field("ps4Text", &ChangeLocalizeIfGameVersion::ps4Text);
}

void ChangeLocalizeIfGameVersion::OnCreated()
{
    LocalizedTextField& field = *Self().Find<LocalizedTextField>();
    // Saved before the ID is changed below; it replaces any defaultText that was set.
    if (useCurrentAsDefault)
        defaultText = field.LocalizationID;
    // The order matters: an empty ps4Text falls through to the later tests, where an empty store
    // or console text gives the default.
    if (GameVersionManager::IsPS4Build() && !ps4Text.empty())
        field.ChangeIDAndTryLocalize(ps4Text);
    else if (GameVersionManager::IsSteamBuild())
        field.ChangeIDAndTryLocalize(GetSteamText());
    else if (GameVersionManager::IsConsoleBuild())
        field.ChangeIDAndTryLocalize(GetConsoleText());
}

} // namespace tarnwick
