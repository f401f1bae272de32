/*
 * Checks when video ads are offered, when they earn skill points and how often interstitials may
 * appear. A fake network records the placements it is asked to show and reports an ending when the
 * test says so, which sends the result back through the game's listener. Waiting is simulated by
 * moving the clock, so cooldowns of many seconds take few frames.
 */
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/ui/Label.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/mobile/AdNetwork.h"
#include "ui/mobile/MobileAdManagerLib.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/RewardPrompt.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// An ad network that always has an ad ready. The ad plays until the test says how it ended.
struct PlayedAds : AdNetwork
{
    bool Ready = true, Reachable = true;
    std::vector<std::string> Shown;

    bool IsReady(const std::string&) const override { return Ready; }
    bool IsReachable() const override { return Reachable; }
    void Show(const std::string& placement) override { Shown.push_back(placement); }
    // Needs an earlier Show, because the result is reported for the last placement shown.
    void End(AdResult result) { Listener->OnAdFinished(Shown.back(), result); }
};

struct Ads : testing::Test
{
    MenusApp Game{Hand::Finger};
    // Ownership passes to AdNetwork::Use in SetUp. The reference must not be used once a test has
    // installed another network.
    PlayedAds& Network = *new PlayedAds;

    void SetUp() override
    {
        AdNetwork::Use(std::unique_ptr<AdNetwork>(&Network));
        Game.World.Instantiate(*Game.Resources.Template("start/AdBridge"));
        Game.Frames();
    }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    /// Advances the clock by half a second per frame.
    void wait(int seconds)
    {
        for (int leap = 0; leap < seconds * 2; ++leap)
        {
            Game.Time.Now += 0.5;
            Game.Frames();
        }
    }
    // Asks for the prompt and tells whether it came up. A prompt that is already open also counts.
    bool offer(int points = 1)
    {
        MobileCtrLib::Instance()->ShowAdInfo(points);
        return Game.Shows("RewardPrompt");
    }
    static int points() { return UpgradeManager::Instance()->GetAvailableSkillPoints(); }
};
} // namespace

TEST_F(Ads, OnlyAVideoThatCanPlayIsOffered)
{
    // No points to win means no offer, even with an ad ready.
    EXPECT_FALSE(offer(0));
    Network.Ready = false;
    EXPECT_FALSE(offer());
    Network.Ready = true;
    // An ad that is loaded is still offered without a connection; the failure shows only on
    // watching, as a toast and with no ad started.
    Network.Reachable = false;
    LocalizationManager::Instance()->SetCurrentLanguage("zh-CN");
    Game.BeginRun();
    ASSERT_TRUE(offer(3));
    EXPECT_EQ(Game.Root().RewardPrompt->pointText->Text, "恭喜获得技能点奖励：+3可用能力升级\n观看视频广告立即获得");
    ASSERT_TRUE(Game.Choose("RewardPrompt/Watch"));
    EXPECT_TRUE(Network.Shown.empty() && Game.Shows("Toast"));
    ASSERT_TRUE(Game.Choose("RewardPrompt/Close"));
    EXPECT_FALSE(InputManager::Instance()->IsCursorEnabled());

    AdNetwork::Use(std::make_unique<AdNetwork>());
    EXPECT_FALSE(offer()) << "as the game comes, there never is one";
}

TEST_F(Ads, OnlyAVideoWatchedToItsEndIsRewardedAndOnlyOnce)
{
    Game.BeginRun();
    const int before = points();
    // Finished comes last, so the earlier endings are compared with an unchanged number of points.
    for (AdResult result : {AdResult::Skipped, AdResult::Failed, AdResult::Finished})
    {
        ASSERT_TRUE(offer() && Game.Choose("RewardPrompt/Watch"));
        // A second request while the ad plays must not start another: three rounds show three ads.
        MobileCtrLib::Instance()->WatchAdInfo();
        EXPECT_FALSE(offer()) << "one wait at a time";
        Network.End(result);
        // After a skipped or failed ad the wait has to run out before the next offer is accepted.
        // A finished one pays within a second.
        wait(result == AdResult::Finished ? 1 : 52);
        EXPECT_EQ(points(), before + (result == AdResult::Finished));
    }
    EXPECT_EQ(Network.Shown, std::vector<std::string>(3, "Rewarded_Android"));
    // The reward was already used up when the point was given.
    EXPECT_FALSE(MobileAdManagerLib::Instance()->RewardAdSuccessEnd());
}

TEST_F(Ads, InterstitialsCoolDownButThePauseButtonDoesNotWait)
{
    MobileAdManagerLib& ads = *MobileAdManagerLib::Instance();
    // The waits add up. The first ad comes at once, the call 10 seconds later is refused, and the
    // one 30 seconds after that is allowed.
    for (auto [seconds, shown] : {std::pair{0, 1u}, {10, 1u}, {30, 2u}})
    {
        wait(seconds);
        ads.ShowExpressInterstitialAd();
        EXPECT_EQ(Network.Shown.size(), shown);
    }
    // Follows directly on an interstitial and still shows an ad. The two clicks add one between
    // them.
    MobileCtrLib::Instance()->OnPauseClick();
    MobileCtrLib::Instance()->OnPauseClick();
    EXPECT_EQ(Network.Shown.size(), 3u);

    Object& panel = Game.World.Create("Panel");
    panel.Add<Fad>();
    // Showing the panel again soon after must not bring a second ad.
    for (int showing = 0; showing < 2; ++showing)
    {
        panel.SetActive(true);
        wait(2);
        panel.SetActive(false);
    }
    EXPECT_EQ(Network.Shown.size(), 4u);
}

} // namespace tarnwick
