#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// One page about who made the game, and of what.
class CreditsUI : public GamePanel
{
public:
    static void Describe(TypeOf<CreditsUI>& type)
    {
        type.Method("OnExitButtonClicked", &CreditsUI::OnExitButtonClicked);
    }

    void Show() { Self().SetActive(true); }
    void OnExitButtonClicked() { Hide(); }
};

} // namespace tarnwick
