/*
 * Shows downloaded video posts one at a time, with arrows that wrap around. Initialize asks for
 * the tab to be shown first if the first post differs from the last one seen, and Show records
 * that post as seen. The posts are fetched anew from the download manager on each use, so the
 * index is checked before it is used.
 */
#include "ui/community/SocialTikTokPopout.h"
#include "core/settings/SettingsManager.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "ui/community/SocialTabButton.h"
#include "ui/community/WebImageLoader.h"
#include "ui/widgets/WebLinkButton.h"

namespace tarnwick
{

void SocialTikTokPopout::Describe(TypeOf<SocialTikTokPopout>& type)
{
    using T = SocialTikTokPopout;
    type.Base<SocialTabPopout>();
    type.Field("TikTokImage", &T::TikTokImage);
    type.Field("TiktokButton", &T::TiktokButton);
    type.Field("RightButton", &T::RightButton);
    type.Field("LeftButton", &T::LeftButton);
    type.Method("OnRightArrowPressed", &T::OnRightArrowPressed);
    type.Method("OnLeftArrowPressed", &T::OnLeftArrowPressed);
}

const std::vector<ImageAndURLData>& SocialTikTokPopout::posts()
{
    // Static, so that the returned reference stays valid when there is no data yet.
    static const std::vector<ImageAndURLData> none;
    const std::vector<ImageAndURLData>* all = PlayfabLevelDownloadManager::Instance()->GetTikTokVideoData();
    return all ? *all : none;
}

void SocialTikTokPopout::Initialize(SocialTabButton& button)
{
    SocialTabPopout::Initialize(button);
    _showingIndex = 0;
    if (HasContent() && posts().front().LinkURL != SettingsManager::Instance()->GetLastSeenTikTok())
        button.SetWantsToBeShownFirst();
}

void SocialTikTokPopout::Show()
{
    SocialTabPopout::Show();
    if (HasContent())
        SettingsManager::Instance()->SetLastSeenTikTok(posts().front().LinkURL);
    refreshCurrentTikTok();
}

void SocialTikTokPopout::step(int by)
{
    const int count = static_cast<int>(posts().size());
    if (count == 0)
        return;
    // Adding count keeps the sum from going negative on a step back: with 3 posts, index 0 and
    // step -1 give 2.
    _showingIndex = (_showingIndex + by + count) % count;
    refreshCurrentTikTok();
}

void SocialTikTokPopout::refreshCurrentTikTok()
{
    const std::vector<ImageAndURLData>& all = posts();
    for (const Ref<Object>& arrow : {RightButton, LeftButton})
        arrow->SetActive(all.size() > 1);
    // Covers an empty list, and one that has become shorter than the index. The image and link
    // then stay as they were.
    if (_showingIndex >= static_cast<int>(all.size()))
        return;
    const ImageAndURLData& post = all[static_cast<size_t>(_showingIndex)];
    TikTokImage->LoadImage(post.ImageURL);
    TiktokButton->URL = post.LinkURL;
}

} // namespace tarnwick
