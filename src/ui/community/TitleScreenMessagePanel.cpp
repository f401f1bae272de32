/*
 * Shows the backend's title screen message, with optional link, image and countdown. Both the
 * download event and OnEnabled lead to refresh, so it does not matter whether the data or the
 * panel comes first. Each refresh sets the visibility of the optional parts again, so nothing of
 * an earlier message lingers.
 */
#include "ui/community/TitleScreenMessagePanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Label.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "ui/community/WebImageLoader.h"
#include "ui/widgets/CountdownPanel.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/WebLinkButton.h"

namespace tarnwick
{

void TitleScreenMessagePanel::Describe(TypeOf<TitleScreenMessagePanel>& type)
{
    using T = TitleScreenMessagePanel;
    type.Field("Content", &T::Content);
    type.Field("TitleLabel", &T::TitleLabel);
    type.Field("BodyLabel", &T::BodyLabel);
    type.Field("ButtonLabel", &T::ButtonLabel);
    type.Field("LinkButton", &T::LinkButton);
    type.Field("Image", &T::Image);
    type.Field("Countdown", &T::Countdown);
}

void TitleScreenMessagePanel::OnCreated()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::PlayfabTitleDataDownloaded, this,
                                                     &TitleScreenMessagePanel::refresh);
}

void TitleScreenMessagePanel::refresh()
{
    const PlayfabLevelDownloadManager* backend = PlayfabLevelDownloadManager::Instance();
    const TitleScreenMessageData* message = backend ? backend->GetTitleScreenMessageData() : nullptr;
    // A message without a title counts as no message. Past the check below, the pointer is known
    // to be non-null.
    Content->SetActive(message && !message->Title.empty());
    if (!Content->IsActiveSelf())
        return;
    TitleLabel->Text = ShortLine(message->Title, 36);
    BodyLabel->Text = ShortLine(message->Body, 60);
    ButtonLabel->Text = ShortLine(message->ButtonText, 20);
    LinkButton->URL = message->ButtonURL;
    // The button needs both an address and a caption; with just one of them it stays hidden.
    LinkButton->Self().SetActive(!message->ButtonURL.empty() && !message->ButtonText.empty());
    Image->Self().SetActive(!message->ImageURL.empty());
    Image->LoadImage(message->ImageURL);
    // Zero or negative ticks mean that the message has no countdown.
    Countdown->Self().SetActive(message->CountDownToDateTicks > 0);
    if (message->CountDownToDateTicks > 0)
        Countdown->Initialize(message->CountDownToDateTicks, ShortLine(message->CountdownContext, 20),
                              ShortLine(message->CountdownCompleteText, 40));
}

} // namespace tarnwick
