#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// One page about who made the game, and of what.
class CreditsUI : public GamePanel
{
public:
    /// Where the makers are found. A button shows only if it has an address.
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
