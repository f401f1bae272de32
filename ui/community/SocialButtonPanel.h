#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class SocialTabButton;

/// The community's row on the title screen: tabs, each with a popout. It is hidden while the backend tells nothing.
class SocialButtonPanel : public GamePanel
{
public:
    std::vector<Ref<SocialTabButton>> Buttons;
    Ref<Object> InnerContainer;

    static void Describe(TypeOf<SocialButtonPanel>& type);

    void HideOnStartup();
    /// Opens the tab that has something new, or any.
    void ShowAndSelectFirstButton();
    /// None closes all.
    void SelectSocialButton(SocialTabButton* socialTabButton);

private:
    SocialTabButton* firstButtonToSelect() const;

    bool _hasSelectedFirstButton = false;
};

} // namespace tarnwick
