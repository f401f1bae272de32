/*
 * Connects a tab with its row and its popout. A click is passed to the panel, which closes the
 * other popouts, so Initialize must have stored the panel first.
 */
#include "ui/community/SocialTabButton.h"
#include "ui/community/SocialButtonPanel.h"
#include "ui/community/SocialTabPopout.h"

namespace tarnwick
{

void SocialTabButton::Describe(TypeOf<SocialTabButton>& type)
{
    type.Field("PopoutToShow", &SocialTabButton::PopoutToShow);
    type.Field("DontSelectOnStartup", &SocialTabButton::DontSelectOnStartup);
    type.Field("SelectedMark", &SocialTabButton::SelectedMark);
    type.Method("OnButtonClick", &SocialTabButton::OnButtonClick);
}

void SocialTabButton::Initialize(SocialButtonPanel& panel)
{
    _panel = panel;
    // Reset before the popout is initialized, because the popout may set it again.
    _wantsToBeShownFirst = false;
    PopoutToShow->Initialize(*this);
}

void SocialTabButton::OnButtonClick() { _panel->SelectSocialButton(this); }

} // namespace tarnwick
