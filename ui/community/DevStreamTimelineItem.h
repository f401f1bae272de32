#pragma once
#include "engine/world/App.h"
#include <optional>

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

    /// The language may be another one by now.
    void OnEnabled() override;

private:
    std::optional<int64_t> _created;
};

} // namespace tarnwick
