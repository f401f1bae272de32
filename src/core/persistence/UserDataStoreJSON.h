#pragma once
#include "core/foundation/Singleton.h"
#include "core/settings/ControllerConfig.h"
#include "engine/input/MappingStore.h"

namespace tarnwick
{

/// Stores the player's key and button mappings in the settings. It keeps using the record that it got first.
class UserDataStoreJSON : public Component, public MappingStore
{
public:
    void SetString(const std::string& key, const std::string& text) override;
    std::string GetString(const std::string& key) override;
    bool HasKey(const std::string& key) override;
    void CommitSave() override;

private:
    std::map<std::string, std::string>& entries();

    std::shared_ptr<ControllerConfig> _currentControllerConfig;
};

} // namespace tarnwick
