/*
 * Edits go straight into the map of a settings record that is fetched on first use, and CommitSave
 * hands that record back to SettingsManager.
 */
#include "core/persistence/UserDataStoreJSON.h"
#include "core/settings/SettingsManager.h"

namespace tarnwick
{

std::map<std::string, std::string>& UserDataStoreJSON::entries()
{
    if (!_currentControllerConfig)
        _currentControllerConfig = SettingsManager::Instance()->GetControllerConfig();
    return _currentControllerConfig->KeyValuePrefs;
}

void UserDataStoreJSON::SetString(const std::string& key, const std::string& text) { entries()[key] = text; }

// Throws std::out_of_range for a missing key, so ask HasKey first.
std::string UserDataStoreJSON::GetString(const std::string& key) { return entries().at(key); }

bool UserDataStoreJSON::HasKey(const std::string& key) { return entries().contains(key); }

void UserDataStoreJSON::CommitSave()
{
    entries();
    SettingsManager::Instance()->SetControllerConfig(_currentControllerConfig);
}

} // namespace tarnwick
