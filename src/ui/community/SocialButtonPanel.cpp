/*
 * Opens the community row and keeps one popout at a time selected. The first successful opening
 * initializes the tabs, hides those without content and picks a tab; later calls just show the row
 * again. HideOnStartup resets this, so the next opening repeats the whole setup.
 */
#include "ui/community/SocialButtonPanel.h"
#include "ui/community/SocialTabButton.h"
#include "ui/community/SocialTabPopout.h"

namespace tarnwick
{

void SocialButtonPanel::Describe(TypeOf<SocialButtonPanel>& type)
{
    type.Base<GamePanel>();
    type.Field("Buttons", &SocialButtonPanel::Buttons);
    type.Field("InnerContainer", &SocialButtonPanel::InnerContainer);
}

void SocialButtonPanel::HideOnStartup()
{
    InnerContainer->SetActive(false);
    _hasSelectedFirstButton = false;
}

void SocialButtonPanel::ShowAndSelectFirstButton()
{
    if (_hasSelectedFirstButton)
        return InnerContainer->SetActive(true);
    for (const Ref<SocialTabButton>& button : Buttons)
        button->Initialize(*this);
    bool hasNews = false;
    for (const Ref<SocialTabButton>& button : Buttons) // only now, since one popout may have loaded what another shows
    {
        button->Self().SetActive(button->PopoutToShow->HasContent());
        hasNews = hasNews || button->PopoutToShow->IsNews();
    }
    // A popout can have content without being news. The survey is such a case: alone, it does not
    // bring up the row.
    InnerContainer->SetActive(hasNews);
    if (!hasNews)
        return;
    // Set only once there is news, so a call that came too early can be repeated with full setup.
    _hasSelectedFirstButton = true;
    SelectSocialButton(firstButtonToSelect());
}

SocialTabButton* SocialButtonPanel::firstButtonToSelect() const
{
    std::vector<SocialTabButton*> possible;
    for (const Ref<SocialTabButton>& button : Buttons)
    {
        // The first match in the order of Buttons wins, even if the tab is excluded from the
        // random pick.
        if (button->Self().IsActiveSelf() && button->WantsToBeShownFirst())
            return button;
        if (button->CanShowPanelOnStartup())
            possible.push_back(button);
    }
    return possible.empty() ? nullptr : Chance().Pick(possible);
}

void SocialButtonPanel::SelectSocialButton(SocialTabButton* socialTabButton)
{
    for (const Ref<SocialTabButton>& button : Buttons)
    {
        if (button != socialTabButton)
            button->PopoutToShow->Hide();
        if (button->SelectedMark)
            button->SelectedMark->SetActive(button == socialTabButton);
    }
    if (socialTabButton)
        socialTabButton->PopoutToShow->Show();
}

} // namespace tarnwick
