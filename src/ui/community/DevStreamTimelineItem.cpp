/*
 * Fills one timeline entry from a video record: date, title, thumbnail and link. Populate keeps
 * the parsed creation time, and OnEnabled builds the date text from it, so a language change needs
 * no new record.
 */
#include "ui/community/DevStreamTimelineItem.h"
#include "core/localization/LocalizationManager.h"
#include "engine/base/Calendar.h"
#include "engine/ui/Label.h"
#include "twitch/TwitchStreamInfo.h"
#include "ui/community/Caption.h"
#include "ui/community/WebImageLoader.h"
#include "ui/widgets/WebLinkButton.h"

namespace tarnwick
{

void DevStreamTimelineItem::Describe(TypeOf<DevStreamTimelineItem>& type)
{
    using T = DevStreamTimelineItem;
    type.Field("DateLabel", &T::DateLabel);
    type.Field("StreamDescription", &T::StreamDescription);
    type.Field("WebImage", &T::WebImage);
    type.Field("LinkButton", &T::LinkButton);
}

void DevStreamTimelineItem::Populate(const TwitchVideoInfo& videoInfo)
{
    _created = ReadTime(videoInfo.created_at);
    // Writes the date label at once from the _created set above.
    OnEnabled();
    ShowCaption(*StreamDescription, videoInfo.title);
    WebImage->LoadImage(videoInfo.GetThumbnailURL(320, 180));
    LinkButton->URL = videoInfo.url;
}

void DevStreamTimelineItem::OnEnabled()
{
    // Without a readable time the label is emptied, which also clears an earlier date.
    DateLabel->Text =
        _created ? LongDate(ToLocalTime(*_created), LocalizationManager::Instance()->GetCurrentLanguageCode()) : "";
}

} // namespace tarnwick
