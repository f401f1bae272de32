#pragma once

#include "core/foundation/Singleton.h"
#include "ui/mobile/AdNetwork.h"

namespace tarnwick
{

/// The phone-specific side of the game, one for the whole program. It shows the ads of the AdNetwork, and loads the
/// sound library, which the loader waits for. It does not exist if the program did not start with the loader.
class MobileAdManagerLib : public Singleton<MobileAdManagerLib>, public AdListener
{
public:
    /// The id under which the ad network knows the game, and the names of its placements.
    std::string AppId;
    std::string RewardVideoAdId = "Rewarded_Android";
    std::string IntersititialAdId = "Interstitial_Android";
    std::string FullScreenVideoAdId = "Interstitial_Android";
    std::string BannerAdId = "Banner_1";

    static void Describe(TypeOf<MobileAdManagerLib>& type);

    /// True once the sound library exists. If loading failed, the library is empty.
    bool CanInit() const { return _canInit; }
    void DoInit();

    bool IntersititialAdIsReady() const;
    bool FullScreenVideoIsReady() const;
    bool RewardVideoIsReady() const;

    /// Shows at most one ad every 35 seconds of game time.
    void ShowExpressInterstitialAd();
    void ShowExpressFullScreenVideoAd();
    void ShowExpressRewardAd();
    void HideExpressBannerAd();
    /// Shows the fullscreen ad or else an interstitial. Returns false if neither was ready.
    bool ShowAnyReadyAd();

    /// True if a rewarded ad was watched to the end and the reward has not been given yet.
    bool RewardAdSuccessEnd() const { return _rewardAdSuccessEnd; }
    /// The same, but also clears the flag. Call this to give the reward.
    bool TakeReward() { return std::exchange(_rewardAdSuccessEnd, false); }

    void OnAdStarted(const std::string& placement) override;
    void OnAdFinished(const std::string& placement, AdResult result) override;
    void OnAdError(const std::string& message) override;

    void OnStarted() override;
    void OnDestroyed() override;

private:
    bool _canInit = false;
    bool _rewardAdSuccessEnd = false;
    double _nextInterstitialTime = 0;
};

/// Shows an ad half a second after its panel opens, and then none until the panel has been open for a minute.
class Fad : public Component
{
public:
    /// Seconds until the next ad is allowed.
    float coolTime = 0;

    static void Describe(TypeOf<Fad>& type);

    void OnEnabled() override { Start(showAndCoolDown()); }

private:
    Routine showAndCoolDown();
};

/// Shows an ad half a second after its panel opens, every time.
class Iad : public Component
{
public:
    void OnEnabled() override { Start(show()); }

private:
    static Routine show();
};

} // namespace tarnwick
