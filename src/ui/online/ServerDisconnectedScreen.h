#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// Shown when the connection to the match's server is lost, or when the server has closed after the match. The only way
/// out is the main menu.
class ServerDisconnectedScreen : public GamePanel
{
public:
    Ref<Label> Heading, Reason;

    static void Describe(TypeOf<ServerDisconnectedScreen>& type);

    void Show();
    void OnMainMenuClicked();
    /// Does nothing, because there is nothing to go back to.
    bool StepBack(const BackPress&) override { return true; }

private:
    Routine giveReasonWithoutAnswer();
    void giveReason(bool isBanned);

    /// The id of the heading. With "Text" behind it, it is the id of the reason.
    std::string _end;
    Running _patience;
};

} // namespace tarnwick
