#pragma once
#include "engine/world/App.h"
#include <optional>

namespace tarnwick
{

class Label;
struct TwitchVideoInfo;
class WebImageLoader;
class WebLinkButton;

/// One past stream of the developers.
class DevStreamTimelineItem : public Component
{
public:
    Ref<Label> DateLabel, StreamDescription;
    Ref<WebImageLoader> WebImage;
    Ref<WebLinkButton> LinkButton;

    static void Describe(TypeOf<DevStreamTimelineItem>& type);
    void Populate(const TwitchVideoInfo& videoInfo);

    /// Refreshes the texts, since the language may have changed.
    void OnEnabled() override;

private:
    std::optional<int64_t> _created;
};

} // namespace tarnwick
