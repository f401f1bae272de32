/*
 * Shows live streams side by side in a strip that slides to one stream at a time. Refresh events
 * update the list of streams and reuse the containers of streamers who are still live. The arrows
 * change only _targetIndex, and OnFrame moves the strip towards it. A refresh sets the strip's
 * position directly, so one that arrives during a slide waits until the slide is over.
 */
#include "ui/community/TwitchLiveNowUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameFlowManager.h"
#include "twitch/TwitchWhoIsLiveManager.h"
#include "ui/community/TwitchStreamerInfoContainer.h"

namespace tarnwick
{

void TwitchLiveNowUI::Describe(TypeOf<TwitchLiveNowUI>& type)
{
    using T = TwitchLiveNowUI;
    type.Base<SocialTabPopout>();
    type.Field("StreamInfoContainerTemplate", &T::StreamInfoContainerTemplate);
    type.Field("MainContainer", &T::MainContainer);
    type.Field("ScrollArea", &T::ScrollArea);
    type.Field("RightButton", &T::RightButton);
    type.Field("LeftButton", &T::LeftButton);
    type.Field("ScrollMultiplier", &T::ScrollMultiplier);
    type.Method("OnRightButtonPressed", &T::OnRightButtonPressed);
    type.Method("OnLeftButtonPressed", &T::OnLeftButtonPressed);
}

void TwitchLiveNowUI::Initialize(SocialTabButton& button)
{
    SocialTabPopout::Initialize(button);
    MainContainer->Self().DestroyChildren();
    // The containers were children destroyed above, so the references to them must go too.
    _containers.clear();
    // Initialize can run repeatedly, but the listeners are added just the first time.
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    for (Event<> event : {GlobalEvents::TwitchLiveStreamsRefreshed, GlobalEvents::TwitchDevLiveStreamsRefreshed})
        GlobalEventManager::Instance()->AddEventListener(event, this, &TwitchLiveNowUI::onLiveStreamsRefreshed);
}

bool TwitchLiveNowUI::HasContent() const { return !TwitchWhoIsLiveManager::Instance()->GetStreamAndDevInfos().empty(); }

void TwitchLiveNowUI::onLiveStreamsRefreshed()
{
    if (!GameFlowManager::Instance()->IsOnTitleScreen())
        return;
    if (_isScrolling)
        _shouldRefreshWhenNoLongerScrolling = true;
    else
        refreshContainers();
}

Ref<TwitchStreamerInfoContainer> TwitchLiveNowUI::getContainerWithUserID(int twitchUserID) const
{
    const auto found = std::ranges::find_if(_containers, [&](const auto& container)
                                            { return container->GetUserID() == twitchUserID; });
    return found == _containers.end() ? nullptr : *found;
}

float TwitchLiveNowUI::getTargetPositionX(int targetIndex) const
{
    // Each stream takes one width of the scroll area: at width 400, index 2 lies at 800, and the
    // strip must move to -800 to show it.
    return ScrollArea->Width() * static_cast<float>(targetIndex);
}

void TwitchLiveNowUI::refreshContainers()
{
    const bool hasTarget = _streamInfos && _targetIndex < static_cast<int>(_streamInfos->size());
    // Remembers who is on view before the list is replaced, because the same index may mean
    // another streamer afterwards. -1 stands for nobody.
    const int shownID = hasTarget ? (*_streamInfos)[static_cast<size_t>(_targetIndex)].user_id : -1;
    const TwitchWhoIsLiveManager& live = *TwitchWhoIsLiveManager::Instance();
    _streamInfos = live.GetStreamAndDevInfos();
    const std::vector<TwitchStreamInfo>& streams = *_streamInfos;
    ScrollArea->Self().SetActive(!streams.empty());
    for (const Ref<Object>& arrow : {RightButton, LeftButton})
        arrow->SetActive(streams.size() > 1);
    if (streams.empty())
        return;

    std::erase_if(_containers,
                  [&](const Ref<TwitchStreamerInfoContainer>& container)
                  {
                      const bool isOver = !live.IsUserIDLive(container->GetUserID());
                      if (isOver)
                          container->Self().Destroy();
                      // The object is destroyed and its reference dropped in the same pass, so
                      // later lookups cannot find an ended stream.
                      return isOver;
                  });
    _targetIndex = 0;
    for (int i = 0; i < static_cast<int>(streams.size()); ++i)
    {
        const TwitchStreamInfo& stream = streams[static_cast<size_t>(i)];
        Ref<TwitchStreamerInfoContainer> container = getContainerWithUserID(stream.user_id);
        if (!container)
        {
            container =
                App::Current().World.Instantiate(*StreamInfoContainerTemplate, Placement(MainContainer->Self()));
            _containers.push_back(container);
        }
        // Reused containers are placed again too, since their index may have changed.
        container->Find<Rectangle>()->SetAnchoredPosition({getTargetPositionX(i), 0});
        container->Populate(stream);
        // Follows the streamer on view to the new index: someone who moves from 2 to 0 stays
        // visible. If that stream has ended, the target remains 0.
        if (shownID >= 1 && stream.user_id == shownID)
            _targetIndex = i;
    }
    MainContainer->SetAnchoredPosition({-getTargetPositionX(_targetIndex), 0});
}

void TwitchLiveNowUI::step(int by)
{
    // Wraps at both ends: with 4 streams, index 0 and step -1 give 3. Without streams the index is
    // left alone, which also avoids a modulo by zero.
    if (const int count = _streamInfos ? static_cast<int>(_streamInfos->size()) : 0; count > 0)
        _targetIndex = (_targetIndex + by + count) % count;
}

void TwitchLiveNowUI::OnFrame()
{
    const float target = -getTargetPositionX(_targetIndex);
    const Vector2 place = MainContainer->AnchoredPosition();
    // Moving by a share of the remaining distance slows down near the target, so anything within
    // half a unit counts as arrived.
    _isScrolling = std::abs(target - place.X) > 0.5f;
    if (_isScrolling)
    {
        // The cap keeps a long frame from overshooting. With a multiplier of 10, a frame of 0.02
        // seconds covers a fifth of the remaining distance, and one of 0.5 seconds goes straight
        // to the target.
        const float share = std::min(1.0f, App::Current().Time.UnscaledDelta * ScrollMultiplier);
        return MainContainer->SetAnchoredPosition({Lerp(place.X, target, share), place.Y});
    }
    // Removes the last fraction of a unit that the threshold leaves.
    if (place.X != target || place.Y != 0)
        MainContainer->SetAnchoredPosition({target, 0});
    // Makes up for a refresh postponed during the slide; several postponed ones result in a single
    // refresh.
    if (std::exchange(_shouldRefreshWhenNoLongerScrolling, false))
        refreshContainers();
}

} // namespace tarnwick
