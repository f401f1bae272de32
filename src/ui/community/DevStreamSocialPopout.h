#pragma once
#include "ui/community/SocialTabPopout.h"

namespace tarnwick
{

class DevStreamTimelineItem;
class Label;
struct TwitchStreamInfo;
class WebImageLoader;
class WebLinkButton;

/// Shows the developers' stream while one of them is live, and otherwise their latest videos.
class DevStreamSocialPopout : public SocialTabPopout
{
public:
    Ref<DevStreamTimelineItem> ItemTemplate;
    int StreamsToShow = 3;
    Ref<Object> ItemContainer;
    /// Opens the list of all videos.
    Ref<Object> ArchiveButton;
    Ref<Object> ArchiveView, LiveView;
    Ref<WebImageLoader> LiveThumbnialImage;
    Ref<WebLinkButton> LiveActionButton;
    Ref<Label> LiveTitleLabel;

    static void Describe(TypeOf<DevStreamSocialPopout>& type);

    void Initialize(SocialTabButton& button) override;
    void Show() override;
    bool HasContent() const override;
    void OnTimelineButtonClicked();

private:
    void populateFields();
    void renderDevLiveView(const TwitchStreamInfo& devStreamInfo);
    void renderArchiveView();

    bool _addedEventListeners = false;
};

} // namespace tarnwick
