#include "ui/mobile/MobileAdManagerLib.h"

#include "core/audio/AudioLibrary.h"

namespace tarnwick
{

namespace
{
bool isPlacementReady(const std::string& placement)
{
    return !placement.empty() && AdNetwork::Current().IsReady(placement);
}

void showPlacement(const std::string& placement)
{
    if (isPlacementReady(placement))
        AdNetwork::Current().Show(placement);
    else
        TheLog().Message("No ad is ready for '" + placement + "'");
}
} // namespace

void MobileAdManagerLib::Describe(TypeOf<MobileAdManagerLib>& type)
{
    using T = MobileAdManagerLib;
    type.Field("AppId", &T::AppId);
    type.Field("RewardVideoAdId", &T::RewardVideoAdId);
    type.Field("IntersititialAdId", &T::IntersititialAdId);
    type.Field("FullScreenVideoAdId", &T::FullScreenVideoAdId);
    type.Field("BannerAdId", &T::BannerAdId);
}

void MobileAdManagerLib::OnStarted()
{
    DoInit();
    AudioLibrary::Load();
    _canInit = true;
}

void MobileAdManagerLib::DoInit()
{
    AdNetwork::Current().Listener = this;
    AdNetwork::Current().Initialize(AppId, false);
}

void MobileAdManagerLib::OnDestroyed()
{
    if (AdNetwork::Current().Listener == this)
        AdNetwork::Current().Listener = nullptr;
}

bool MobileAdManagerLib::IntersititialAdIsReady() const { return isPlacementReady(IntersititialAdId); }

bool MobileAdManagerLib::FullScreenVideoIsReady() const { return isPlacementReady(FullScreenVideoAdId); }

bool MobileAdManagerLib::RewardVideoIsReady() const { return isPlacementReady(RewardVideoAdId); }

void MobileAdManagerLib::ShowExpressInterstitialAd()
{
    constexpr double coolDown = 35;
    if (Time().Now < _nextInterstitialTime || !IntersititialAdIsReady())
        return;
    _nextInterstitialTime = Time().Now + coolDown;
    showPlacement(IntersititialAdId);
}

void MobileAdManagerLib::ShowExpressFullScreenVideoAd() { showPlacement(FullScreenVideoAdId); }

void MobileAdManagerLib::ShowExpressRewardAd() { showPlacement(RewardVideoAdId); }

void MobileAdManagerLib::HideExpressBannerAd() { AdNetwork::Current().HideBanner(); }

bool MobileAdManagerLib::ShowAnyReadyAd()
{
    if (FullScreenVideoIsReady())
        ShowExpressFullScreenVideoAd();
    else if (IntersititialAdIsReady())
        ShowExpressInterstitialAd();
    else
        return false;
    return true;
}

void MobileAdManagerLib::OnAdStarted(const std::string& placement)
{
    TheLog().Message("An ad has started: " + placement);
    if (placement == BannerAdId)
        After(3, [this] { HideExpressBannerAd(); });
}

void MobileAdManagerLib::OnAdFinished(const std::string& placement, AdResult result)
{
    TheLog().Message("An ad has ended: " + placement + ", " + EnumName(result));
    _rewardAdSuccessEnd |= placement == RewardVideoAdId && result == AdResult::Finished;
}

void MobileAdManagerLib::OnAdError(const std::string& message) { TheLog().Warning("The ads report: " + message); }

void Fad::Describe(TypeOf<Fad>& type) { type.Field("coolTime", &Fad::coolTime); }

Routine Fad::showAndCoolDown()
{
    co_await Seconds(0.5);
    if (MobileAdManagerLib* ads = MobileAdManagerLib::Instance(); ads && coolTime < 1 && ads->ShowAnyReadyAd())
        coolTime = 60;
    while (coolTime > 0)
    {
        co_await Seconds(1);
        coolTime = std::max(coolTime - 1, 0.0f);
    }
}

Routine Iad::show()
{
    co_await Seconds(0.5);
    if (MobileAdManagerLib* ads = MobileAdManagerLib::Instance())
        ads->ShowExpressFullScreenVideoAd();
}

} // namespace tarnwick
