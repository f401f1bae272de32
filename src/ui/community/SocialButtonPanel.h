#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class SocialTabButton;

/// The community row on the title screen: tabs, each with a popout. The row is hidden until the backend has sent
/// something worth showing.
class SocialButtonPanel : public GamePanel
{
public:
    std::vector<Ref<SocialTabButton>> Buttons;
    Ref<Object> InnerContainer;

    static void Describe(TypeOf<SocialButtonPanel>& type);

    void HideOnStartup();
    /// Opens the tab that asks to be shown first, or else a random one.
    void ShowAndSelectFirstButton();
    /// Null closes all popouts.
    void SelectSocialButton(SocialTabButton* socialTabButton);

private:
    SocialTabButton* firstButtonToSelect() const;

    bool _hasSelectedFirstButton = false;
};

} // namespace tarnwick
