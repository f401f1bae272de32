#include "ui/online/ServerDisconnectedScreen.h"

#include "core/foundation/SceneTransitionManager.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

void ServerDisconnectedScreen::Show()
{
    Self().SetActive(true);
    GameUIRoot::Instance()->RefreshCursorEnabled();
}

void ServerDisconnectedScreen::OnMainMenuClicked()
{
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

} // namespace tarnwick
