#include "ui/title/CreditsUI.h"

#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void CreditsUI::Describe(TypeOf<CreditsUI>& type)
{
    using T = CreditsUI;
    type.Field("FacebookAddress", &T::FacebookAddress);
    type.Field("TwitterAddress", &T::TwitterAddress);
    type.Field("WebsiteAddress", &T::WebsiteAddress);
    type.Field("FacebookButton", &T::FacebookButton);
    type.Field("TwitterButton", &T::TwitterButton);
    type.Field("WebsiteButton", &T::WebsiteButton);
    type.Method("OnExitButtonClicked", &T::OnExitButtonClicked);
    type.Method("OnFacebookButtonClicked", &T::OnFacebookButtonClicked);
    type.Method("OnTwitterButtonClicked", &T::OnTwitterButtonClicked);
    type.Method("OnWebsiteButtonClicked", &T::OnWebsiteButtonClicked);
}

void CreditsUI::Show()
{
    FacebookButton->SetActive(!FacebookAddress.empty());
    TwitterButton->SetActive(!TwitterAddress.empty());
    WebsiteButton->SetActive(!WebsiteAddress.empty());
    Self().SetActive(true);
}

void CreditsUI::OnFacebookButtonClicked() { OpenInBrowser(FacebookAddress); }

void CreditsUI::OnTwitterButtonClicked() { OpenInBrowser(TwitterAddress); }

void CreditsUI::OnWebsiteButtonClicked() { OpenInBrowser(WebsiteAddress); }

} // namespace tarnwick
