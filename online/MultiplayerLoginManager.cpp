#include "online/MultiplayerLoginManager.h"
#include "flow/GameModeManager.h"

namespace tarnwick
{

std::string MultiplayerLoginManager::GetLocalPlayFabIDForUpgrades() const
{
    return GameModeManager::UsesMultiplayerUpgrades() ? GetLocalPlayFabID() : "";
}

} // namespace tarnwick
