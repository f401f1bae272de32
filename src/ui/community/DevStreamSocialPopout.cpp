#include "ui/community/DevStreamSocialPopout.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Label.h"
#include "twitch/TwitchWhoIsLiveManager.h"
#include "ui/GameUIRoot.h"
#include "ui/community/Caption.h"
#include "ui/community/DevStreamTimeline.h"
#include "ui/community/DevStreamTimelineItem.h"
#include "ui/community/SocialTabButton.h"
#include "ui/community/WebImageLoader.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/WebLinkButton.h"

namespace tarnwick
{

void DevStreamSocialPopout::Describe(TypeOf<DevStreamSocialPopout>& type)
{
    using T = DevStreamSocialPopout;
    type.Base<SocialTabPopout>();
    type.Field("ItemTemplate", &T::ItemTemplate);
    type.Field("StreamsToShow", &T::StreamsToShow);
    type.Field("ItemContainer", &T::ItemContainer);
    type.Field("ArchiveButton", &T::ArchiveButton);
    type.Field("ArchiveView", &T::ArchiveView);
    type.Field("LiveView", &T::LiveView);
    type.Field("LiveThumbnialImage", &T::LiveThumbnialImage);
    type.Field("LiveActionButton", &T::LiveActionButton);
    type.Field("LiveTitleLabel", &T::LiveTitleLabel);
    type.Method("OnTimelineButtonClicked", &T::OnTimelineButtonClicked);
}

void DevStreamSocialPopout::Initialize(SocialTabButton& button)
{
    SocialTabPopout::Initialize(button);
    if (!std::exchange(_addedEventListeners, true))
        for (Event<> event : {GlobalEvents::TwitchDevVideosRefreshed, GlobalEvents::TwitchDevLiveStreamsRefreshed})
            GlobalEventManager::Instance()->AddEventListener(event, this, &DevStreamSocialPopout::populateFields);
    TwitchWhoIsLiveManager& live = *TwitchWhoIsLiveManager::Instance();
    live.RefreshLiveTwitchStreams();
    if (live.GetActiveDevStreamInfo())
        button.SetWantsToBeShownFirst();
    else if (!live.GetDevVideos())
        live.UpdateDevVideos();
}

bool DevStreamSocialPopout::HasContent() const
{
    const TwitchWhoIsLiveManager& live = *TwitchWhoIsLiveManager::Instance();
    return live.GetActiveDevStreamInfo() || (live.GetDevVideos() && !live.GetDevVideos()->empty());
}

void DevStreamSocialPopout::Show()
{
    SocialTabPopout::Show();
    populateFields();
}

void DevStreamSocialPopout::populateFields()
{
    if (!Self().IsActive())
        return; // Show does it
    const TwitchStreamInfo* stream = TwitchWhoIsLiveManager::Instance()->GetActiveDevStreamInfo();
    LiveView->SetActive(stream);
    ArchiveView->SetActive(!stream);
    if (stream)
        renderDevLiveView(*stream);
    else
        renderArchiveView();
}

void DevStreamSocialPopout::renderDevLiveView(const TwitchStreamInfo& devStreamInfo)
{
    LiveThumbnialImage->LoadImage(devStreamInfo.GetThumbnailURL(640, 360));
    ShowCaption(*LiveTitleLabel, devStreamInfo.title);
    LiveActionButton->URL = devStreamInfo.GetLiveURL();
}

void DevStreamSocialPopout::renderArchiveView()
{
    ItemContainer->DestroyChildren();
    TwitchWhoIsLiveManager& live = *TwitchWhoIsLiveManager::Instance();
    const std::vector<TwitchVideoInfo>* videos = live.GetDevVideos();
    ArchiveButton->SetActive(videos && !videos->empty());
    if (!videos) // an empty list would be returned unchanged forever
        return live.UpdateDevVideos();
    for (size_t i = 0; i < std::min(videos->size(), static_cast<size_t>(StreamsToShow)); ++i)
        App::Current().World.Instantiate(*ItemTemplate, Placement(*ItemContainer)).Populate((*videos)[i]);
}

void DevStreamSocialPopout::OnTimelineButtonClicked()
{
    const GameUIRoot& panels = *GameUIRoot::Instance();
    panels.TitleScreenUI->HideEverythingUntilObjectIsDisabled(panels.DevStreamTimeline->Self());
    panels.DevStreamTimeline->Show();
}

} // namespace tarnwick
