#pragma once
#include "ui/community/SocialTabPopout.h"

namespace tarnwick
{

class DevStreamTimelineItem;
class Label;
struct TwitchStreamInfo;
class WebImageLoader;
class WebLinkButton;

/// The stream of the makers while one of them is live, else their latest videos.
class DevStreamSocialPopout : public SocialTabPopout
{
public:
    Ref<DevStreamTimelineItem> ItemTemplate;
    int StreamsToShow = 3;
    Ref<Object> ItemContainer;
    /// Leads to all videos.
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
