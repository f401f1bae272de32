#include "ui/widgets/WebLinkButton.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/SimpleAchievementEvent.h"
#include "ui/AnalyticsManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void WebLinkButton::Describe(TypeOf<WebLinkButton>& type)
{
    type.Field("URL", &WebLinkButton::URL);
    type.Method("OnButtonClicked", &WebLinkButton::OnButtonClicked);
}

void WebLinkButton::OnButtonClicked()
{
    if (AnalyticsManager* analytics = AnalyticsManager::Instance())
        analytics->LogWebLinkButtonClickedEvent(URL);
    OpenInBrowser(URL);
}

void WebLinkButtonWithSimpleAchievement::Describe(TypeOf<WebLinkButtonWithSimpleAchievement>& type)
{
    type.Base<WebLinkButton>();
    type.Field("SimpleAchievementEvent", &WebLinkButtonWithSimpleAchievement::SimpleAchievementEvent);
}

void WebLinkButtonWithSimpleAchievement::OnButtonClicked()
{
    WebLinkButton::OnButtonClicked();
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::SimpleAchivementEvent, SimpleAchievementEvent);
}

} // namespace tarnwick
