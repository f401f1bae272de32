#include "ui/widgets/WebLinkButton.h"
#include "ui/AnalyticsManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void WebLinkButton::Describe(TypeOf<WebLinkButton>& type)
{
    type.Field("URL", &WebLinkButton::URL);
    type.Method("OnClicked", &WebLinkButton::OnClicked);
}

void WebLinkButton::OnClicked()
{
    if (AnalyticsManager* analytics = AnalyticsManager::Instance())
        analytics->LogWebLinkButtonClickedEvent(URL);
    OpenInBrowser(URL);
}

} // namespace tarnwick
