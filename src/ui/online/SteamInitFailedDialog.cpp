#include "ui/online/SteamInitFailedDialog.h"
#include "ui/GameUIRoot.h"
#include "ui/title/TitleScreenUI.h"

namespace tarnwick
{

void SteamInitFailedDialog::Hide()
{
    if (!IsOpen())
        return;
    GamePanel::Hide();
    GameUIRoot::Instance()->TitleScreenUI->SelectFirstButton();
}

} // namespace tarnwick
