#include "ui/match/KillFeedItem.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "match/MultiplayerKillsManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "net/schema/ArmourEvents.h"
#include "online/ProfanityChecker.h"

namespace tarnwick
{

void KillFeedItem::Describe(TypeOf<KillFeedItem>& type)
{
    using T = KillFeedItem;
    type.Field("KillInfoContainer", &T::KillInfoContainer);
    type.Field("KillerLabelContainer", &T::KillerLabelContainer);
    type.Field("KillerLabel", &T::KillerLabel);
    type.Field("VictimLabel", &T::VictimLabel);
    type.Field("WeaponLabel", &T::WeaponLabel);
    type.Field("Plate", &T::Plate);
    type.Field("Animator", &T::Animator);
    type.Field("TimeToStayOnScreen", &T::TimeToStayOnScreen).AtLeast(0);
    type.Field("TimeToStayOnScreenInPlayerList", &T::TimeToStayOnScreenInPlayerList).AtLeast(0);
    type.Field("VictimPaddingLeft", &T::VictimPaddingLeft);
    type.Field("WeaponPaddingLeft", &T::WeaponPaddingLeft);
}

void KillFeedItem::PlayAnimationFor(const MultiplayerKillEvent& killEvent, Callback<> completeCallback,
                                    bool hideVictimLabel)
{
    StopRoutines();
    ++_kill;
    _completeCallback = std::move(completeCallback);
    _timeToStayOnScreen = hideVictimLabel ? TimeToStayOnScreenInPlayerList : TimeToStayOnScreen;
    VictimLabel->Self().SetActive(!hideVictimLabel);
    if (!hideVictimLabel)
        write(VictimLabel, killEvent.VictimPlayFabID, killEvent.VictimName);
    WeaponLabel->Text = MultiplayerKillsManager::GetKillFeedWeaponDescription(
        killEvent.DamageType.As<DamageSourceType>(), killEvent.WasKicked);
    write(KillerLabel, killEvent.KillerPlayFabID, killEvent.KillerName);
    UpdateKillerInfoSize(hideVictimLabel);
    Animator->Play("KillSequence");
    Start(waitThenReturnToPool());
}

void KillFeedItem::write(Ref<Label> label, const std::string& playFabID, const std::string& sentName)
{
    const Callback<const std::string&> show(*this,
                                            [this, label, kill = _kill](const std::string& filtered)
                                            {
                                                if (!label || kill != _kill)
                                                    return;
                                                label->Text = filtered;
                                                UpdateKillerInfoSize(!VictimLabel->Self().IsActiveSelf());
                                            });
    label->Text.clear();
    MultiplayerPlayerInfoState* player = MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(playFabID);
    if (player && !player->IsDetached())
        player->GetOrPrepareSafeDisplayName(show);
    else
        ProfanityChecker::FilterForProfanities(sentName, show);
}

void KillFeedItem::UpdateKillerInfoSize(bool hideVictimLabel)
{
    const float victim = (hideVictimLabel ? 0 : VictimLabel->PreferredWidth()) + VictimPaddingLeft;
    const float weapon = WeaponLabel->PreferredWidth() + WeaponPaddingLeft;
    KillInfoContainer->SetAnchoredPosition({-victim, 0});
    KillerLabelContainer->SetAnchoredPosition({-weapon, 0});
    Find<Rectangle>()->SetWidth(victim + weapon + KillerLabel->PreferredWidth());
    Plate->SetInsets(-PlateMargin, 0, hideVictimLabel ? 0 : -PlateMargin,
                     0); // in the player list, the victim's name begins right there
}

Routine KillFeedItem::waitThenReturnToPool()
{
    co_await Seconds(_timeToStayOnScreen);
    const Callback<> complete = std::exchange(_completeCallback, {});
    Find<PooledTemplateReference>()->DestroyOrReturnToPool();
    if (complete)
        complete();
}

} // namespace tarnwick
