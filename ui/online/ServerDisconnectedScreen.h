#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The server of the match is lost. The only way on is the main menu.
class ServerDisconnectedScreen : public GamePanel
{
public:
    static void Describe(TypeOf<ServerDisconnectedScreen>& type)
    {
        type.Method("OnMainMenuClicked", &ServerDisconnectedScreen::OnMainMenuClicked);
    }

    void Show();
    void OnMainMenuClicked();
    /// There is nothing to go back to.
    bool StepBack(const BackPress&) override { return true; }
};

} // namespace tarnwick
