/*
 * Shows the pool of cheered bits against the amount that a cheer bot needs. Show subscribes to
 * pool changes on its first call. Both it and the event handler go through refresh, which reads
 * the pool from GameDataManager each time.
 */
#include "ui/twitch/CheerProgressPanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "flow/records/GameDataManager.h"
#include "twitch/TwitchCheeringManager.h"

namespace tarnwick
{

void CheerProgressPanel::Describe(TypeOf<CheerProgressPanel>& type)
{
    type.Base<GamePanel>();
    type.Field("ProgressLabel", &CheerProgressPanel::ProgressLabel);
    type.Field("ChangedAnimator", &CheerProgressPanel::ChangedAnimator);
    type.Field("ContentsContainer", &CheerProgressPanel::ContentsContainer);
}

void CheerProgressPanel::Show()
{
    Self().SetActive(true);
    // Show can run more than once, and a second listener would refresh and animate twice per
    // change.
    if (!std::exchange(_hasAddedListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::TwitchCheerPoolChanged, this,
                                                         &CheerProgressPanel::onCheerPoolChanged);
    refresh();
}

void CheerProgressPanel::refresh()
{
    const int pool = GameDataManager::Instance()->GetTwitchCheerPoolBits();
    ProgressLabel->Text = Format("{0} / {1}", pool, TwitchCheeringManager::Instance()->MinBitsForCheerBot);
    // Stays true once a refresh has seen a pool other than 0, so the contents remain visible if
    // the pool falls back to 0.
    _hasEverBeenVisible = _hasEverBeenVisible || pool != 0;
    ContentsContainer->SetActive(_hasEverBeenVisible);
}

void CheerProgressPanel::onCheerPoolChanged()
{
    refresh();
    ChangedAnimator->Play("Changed");
}

} // namespace tarnwick
