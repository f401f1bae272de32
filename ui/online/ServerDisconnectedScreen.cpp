#include "ui/online/ServerDisconnectedScreen.h"

#include "core/foundation/SceneTransitionManager.h"

namespace tarnwick
{

void ServerDisconnectedScreen::Show() { Self().SetActive(true); }

void ServerDisconnectedScreen::OnMainMenuClicked()
{
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

} // namespace tarnwick
