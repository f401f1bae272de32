#pragma once
#include "twitch/TwitchStreamInfo.h"
#include "ui/community/SocialTabPopout.h"
#include <optional>

namespace tarnwick
{

class Rectangle;
class TwitchStreamerInfoContainer;

/// Lists the channels that are streaming the game now, in a strip that scrolls from one to the next.
class TwitchLiveNowUI : public SocialTabPopout
{
public:
    Ref<TwitchStreamerInfoContainer> StreamInfoContainerTemplate;
    /// The strip, and the window that shows one of its entries.
    Ref<Rectangle> MainContainer, ScrollArea;
    Ref<Object> RightButton, LeftButton;
    float ScrollMultiplier = 8;

    static void Describe(TypeOf<TwitchLiveNowUI>& type);

    void Initialize(SocialTabButton& button) override;
    bool HasContent() const override;
    void OnRightButtonPressed() { step(1); }
    void OnLeftButtonPressed() { step(-1); }

    void OnFrame() override;

private:
    void onLiveStreamsRefreshed();
    void refreshContainers();
    Ref<TwitchStreamerInfoContainer> getContainerWithUserID(int twitchUserID) const;
    float getTargetPositionX(int targetIndex) const;
    void step(int by);

    std::optional<std::vector<TwitchStreamInfo>> _streamInfos;
    std::vector<Ref<TwitchStreamerInfoContainer>> _containers;
    bool _isScrolling = false, _shouldRefreshWhenNoLongerScrolling = false, _hasAddedEventListeners = false;
    int _targetIndex = 0;
};

} // namespace tarnwick
