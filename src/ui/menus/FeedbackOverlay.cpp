#include "ui/menus/FeedbackOverlay.h"

#include "core/foundation/GameVersionManager.h"
#include "core/settings/SettingsManager.h"
#include "flow/records/MetagameProgressManager.h"

namespace tarnwick
{

void FeedbackOverlay::Describe(TypeOf<FeedbackOverlay>& type)
{
    using T = FeedbackOverlay;
    type.Base<GamePanel>();
    type.Field("SmallFeedbackButton", &T::SmallFeedbackButton);
    type.Field("FeedbackPanel", &T::FeedbackPanel);
    type.Method("ShowIfFirstLevelbeaten", &T::ShowIfFirstLevelbeaten);
    type.Method("OnFeedbackButtonClicked", &T::OnFeedbackButtonClicked);
}

void FeedbackOverlay::ShowIfFirstLevelbeaten()
{
    Self().SetActive(!GameVersionManager::IsConsoleBuild() &&
                     MetagameProgressManager::Instance()->HasBeatenFirstLevelOnce());
    OnFeedbackButtonClicked();
}

void FeedbackOverlay::OnFeedbackButtonClicked()
{
    const bool hasSent = SettingsManager::Instance()->HasSentFeedback();
    SmallFeedbackButton->SetActive(hasSent);
    FeedbackPanel->SetActive(!hasSent);
}

} // namespace tarnwick
