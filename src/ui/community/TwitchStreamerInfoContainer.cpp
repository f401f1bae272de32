/*
 * Fills one channel's card from a TwitchStreamInfo and reacts to the pointer. Populate copies what
 * the card needs, so the stream info need not outlive the call, and hands the thumbnail's address
 * to the WebImageLoader. OnCreated must run before the pointer handlers, since it records the tint
 * that OnPointerExit restores.
 */
#include "ui/community/TwitchStreamerInfoContainer.h"
#include "core/util/NumberUtils.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "twitch/TwitchStreamInfo.h"
#include "ui/community/Caption.h"
#include "ui/community/WebImageLoader.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void TwitchStreamerInfoContainer::Describe(TypeOf<TwitchStreamerInfoContainer>& type)
{
    using T = TwitchStreamerInfoContainer;
    type.Field("ViewCountLabel", &T::ViewCountLabel);
    type.Field("UsernameLabel", &T::UsernameLabel);
    type.Field("TitleLabel", &T::TitleLabel);
    type.Field("Thumbnail", &T::Thumbnail);
    type.Field("ThumbnailBG", &T::ThumbnailBG);
    type.Method("OnClicked", &T::OnClicked);
}

void TwitchStreamerInfoContainer::OnCreated() { _originalThumbnailBGColor = ThumbnailBG->Tint; }
void TwitchStreamerInfoContainer::OnPointerEnter(const PointerEvent&) { ThumbnailBG->Tint = Colour::White(); }
void TwitchStreamerInfoContainer::OnPointerExit(const PointerEvent&) { ThumbnailBG->Tint = _originalThumbnailBGColor; }

void TwitchStreamerInfoContainer::Populate(const TwitchStreamInfo& streamInfo)
{
    _twitchUserID = streamInfo.user_id;
    _liveURL = streamInfo.GetLiveURL();
    UsernameLabel->Text = ShortLine(streamInfo.GetUserName(), 25);
    ShowCaption(*TitleLabel, streamInfo.title);
    // A negative viewer count is shown as 0.
    ViewCountLabel->Text = NumberUtils::GetRoundedToNearestThousandString(std::max(0, streamInfo.viewer_count));
    // A picture of 640 by 360 just fits WebPicture::LongestSideShown, so it is not scaled down
    // after decoding.
    Thumbnail->LoadImage(streamInfo.GetThumbnailURL(640, 360));
}

void TwitchStreamerInfoContainer::OnClicked() { OpenInBrowser(_liveURL); }

} // namespace tarnwick
