/*
 * Takes the offer of a video from prompt to reward. Show opens the panel, Watch closes it and
 * starts the video, and waitForReward polls the ad manager until there is a reward to take. The
 * routines run on GameUIRoot rather than on this panel, which is hidden by then. A running
 * `_rewardWait` blocks both a new offer and a second video.
 */
#include "ui/mobile/RewardPrompt.h"

#include "engine/base/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "ui/GameUIRoot.h"
#include "ui/mobile/AdNetwork.h"
#include "ui/mobile/MobileAdManagerLib.h"
#include "ui/widgets/MenuHelpers.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void RewardPrompt::Describe(TypeOf<RewardPrompt>& type)
{
    using T = RewardPrompt;
    type.Base<GamePanel>();
    type.Field("pointText", &T::pointText);
    type.Field("VideoBtn", &T::VideoBtn);
    type.Field("ShowMsgUI", &T::ShowMsgUI);
    type.Field("showmsgText", &T::showmsgText);
    type.Field("showMsgBtn", &T::showMsgBtn);
    type.Method("Watch", &T::Watch);
}

void RewardPrompt::Show(int points)
{
    const MobileAdManagerLib* ads = MobileAdManagerLib::Instance();
    if (points < 1 || !ads || !ads->RewardVideoIsReady() || _rewardWait.IsRunning())
        return;
    pointText->Text = Replace(Translated("rewardOffer"), "{0}", std::to_string(points));
    Self().SetActive(true);
    FocusOn(*VideoBtn);
}

void RewardPrompt::Watch()
{
    if (_rewardWait.IsRunning())
        return;
    // Returns before Hide, so the panel stays open and the player can try again.
    if (!AdNetwork::Current().IsReachable())
        return ShowMessage(Translated("rewardNoNetwork"), false);
    Hide();
    MobileAdManagerLib::Instance()->ShowExpressRewardAd();
    _rewardWait = GameUIRoot::Instance()->Start(waitForReward());
}

Routine RewardPrompt::waitForReward()
{
    // Gives up after 100 checks, 0.5 seconds apart, so about 50 seconds. After that, Show can make
    // an offer again.
    for (int check = 0; check < 100; ++check)
    {
        if (MobileAdManagerLib::Instance()->TakeReward())
        {
            ShowMessage(Translated("rewardGiven"), false);
            UpgradeManager::Instance()->IncreaseSkillPoints();
            co_return;
        }
        co_await Seconds(0.5);
    }
}

void RewardPrompt::ShowMessage(const std::string& text, bool hasButton)
{
    showmsgText->Text = text;
    showMsgBtn->SetActive(hasButton);
    ShowMsgUI->SetActive(true);
    // The timer of the previous message would hide the new one too early. With a button no new
    // timer starts.
    _message.Stop();
    if (!hasButton)
        _message = GameUIRoot::Instance()->Start(hideMessageLater());
}

Routine RewardPrompt::hideMessageLater()
{
    co_await RealSeconds(3);
    ShowMsgUI->SetActive(false);
}

} // namespace tarnwick
