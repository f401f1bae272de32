#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Shown when the connection to the match's server is lost. The only way out is the main menu.
class ServerDisconnectedScreen : public GamePanel
{
public:
    static void Describe(TypeOf<ServerDisconnectedScreen>& type)
    {
        type.Method("OnMainMenuClicked", &ServerDisconnectedScreen::OnMainMenuClicked);
    }

    void Show();
    void OnMainMenuClicked();
    /// Does nothing, because there is nothing to go back to.
    bool StepBack(const BackPress&) override { return true; }
};

} // namespace tarnwick
