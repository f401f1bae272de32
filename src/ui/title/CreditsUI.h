#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A page about who made the game, and with what.
class CreditsUI : public GamePanel
{
public:
    /// Links to the developers' pages. A button is shown only if it has an address.
    std::string FacebookAddress, TwitterAddress, WebsiteAddress;
    Ref<Object> FacebookButton, TwitterButton, WebsiteButton;

    static void Describe(TypeOf<CreditsUI>& type);

    void Show();
    void OnExitButtonClicked() { Hide(); }
    void OnFacebookButtonClicked();
    void OnTwitterButtonClicked();
    void OnWebsiteButtonClicked();
};

} // namespace tarnwick
