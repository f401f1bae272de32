#pragma once
#include "ui/community/SocialTabPopout.h"

namespace tarnwick
{

struct ImageAndURLData;
class WebImageLoader;
class WebLinkButton;

/// Short videos, one at a time.
class SocialTikTokPopout : public SocialTabPopout
{
public:
    Ref<WebImageLoader> TikTokImage;
    Ref<WebLinkButton> TiktokButton;
    /// Shown only if there is more than one video.
    Ref<Object> RightButton, LeftButton;

    static void Describe(TypeOf<SocialTikTokPopout>& type);

    void Initialize(SocialTabButton& button) override;
    void Show() override;
    bool HasContent() const override { return !posts().empty(); }

    void OnRightArrowPressed() { step(1); }
    void OnLeftArrowPressed() { step(-1); }

private:
    static const std::vector<ImageAndURLData>& posts();
    void step(int by);
    void refreshCurrentTikTok();

    int _showingIndex = 0;
};

} // namespace tarnwick
