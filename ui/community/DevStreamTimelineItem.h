#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Label;
struct TwitchVideoInfo;
class WebImageLoader;
class WebLinkButton;

/// A past stream of the makers.
class DevStreamTimelineItem : public Component
{
public:
    Ref<Label> DateLabel, StreamDescription;
    Ref<WebImageLoader> WebImage;
    Ref<WebLinkButton> LinkButton;

    static void Describe(TypeOf<DevStreamTimelineItem>& type);
    void Populate(const TwitchVideoInfo& videoInfo);
};

} // namespace tarnwick
