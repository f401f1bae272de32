#pragma once

#include "core/foundation/Singleton.h"
#include "ui/mobile/AdNetwork.h"

namespace tarnwick
{

/// The phone's side of the game, one for the whole program: it shows the ads of the AdNetwork, and brings the library
/// of sounds into being, for which the loader waits. A program that did not begin with the loader has none.
class MobileAdManagerLib : public Singleton<MobileAdManagerLib>, public AdListener
{
public:
    /// What the network knows the game by, and its placements.
    std::string AppId;
    std::string RewardVideoAdId = "Rewarded_Android";
    std::string IntersititialAdId = "Interstitial_Android";
    std::string FullScreenVideoAdId = "Interstitial_Android";
    std::string BannerAdId = "Banner_1";

    static void Describe(TypeOf<MobileAdManagerLib>& type);

    /// The library of sounds is there; an empty one, should it have failed to load.
    bool CanInit() const { return _canInit; }
    void DoInit();

    bool IntersititialAdIsReady() const;
    bool FullScreenVideoIsReady() const;
    bool RewardVideoIsReady() const;

    /// One in 35 seconds of game time at the most.
    void ShowExpressInterstitialAd();
    void ShowExpressFullScreenVideoAd();
    void ShowExpressRewardAd();
    void HideExpressBannerAd();
    /// The one that fills the screen, else an interstitial. Answers whether either was ready.
    bool ShowAnyReadyAd();

    /// A rewarded ad was watched to its end, and nobody has given the reward yet.
    bool RewardAdSuccessEnd() const { return _rewardAdSuccessEnd; }
    /// The same, for whoever gives it.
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

/// Shows an ad half a second after its panel has opened, then none until the panel has been open for a minute.
class Fad : public Component
{
public:
    /// Seconds until the next one may come.
    float coolTime = 0;

    static void Describe(TypeOf<Fad>& type);

    void OnEnabled() override { Start(showAndCoolDown()); }

private:
    Routine showAndCoolDown();
};

/// Shows an ad half a second after its panel has opened, every time.
class Iad : public Component
{
public:
    void OnEnabled() override { Start(show()); }

private:
    static Routine show();
};

} // namespace tarnwick
