/*
 * Keeps a live channel's user ID and address from the last Populate, so that later lookups and
 * clicks need no stream info.
 */
#pragma once
#include "engine/ui/PointerReceiver.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Label;
struct TwitchStreamInfo;
class WebImageLoader;

/// One channel that streams the game. A press opens the channel.
class TwitchStreamerInfoContainer : public Component, public PointerReceiver
{
public:
    Ref<Label> ViewCountLabel, UsernameLabel, TitleLabel;
    Ref<WebImageLoader> Thumbnail;
    Ref<Image> ThumbnailBG;

    static void Describe(TypeOf<TwitchStreamerInfoContainer>& type);

    void Populate(const TwitchStreamInfo& streamInfo);
    int GetUserID() const { return _twitchUserID; }
    void OnClicked();

    void OnCreated() override;
    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;

private:
    // 0 until Populate has run.
    int _twitchUserID = 0;
    std::string _liveURL;
    // The tint that the background had when the component was created, put back when the pointer
    // leaves.
    Colour _originalThumbnailBGColor;
};

} // namespace tarnwick
