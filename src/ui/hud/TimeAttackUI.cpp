#include "ui/hud/TimeAttackUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "flow/TimeAttackManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
constexpr int lastSeconds = 5;
} // namespace

void TimeAttackUI::Describe(TypeOf<TimeAttackUI>& type)
{
    type.Base<GamePanel>();
    type.Field("TimeLeftLabel", &TimeAttackUI::TimeLeftLabel);
    type.Field("Animator", &TimeAttackUI::Animator);
}

void TimeAttackUI::Show()
{
    Self().SetActive(true);
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::TimeAttackTimeLeftChanged, this,
                                                         &TimeAttackUI::onTimeLeftChanged);
    _lastDisplayedValue = -1;
    refresh();
}

void TimeAttackUI::refresh()
{
    const TimeAttackManager* clock = TimeAttackManager::Instance();
    if (!clock || clock->IsDetached())
        return;
    const int left = clock->GetTimeLeft();
    if (left > _lastDisplayedValue)
        Animator->Play("CountUp");
    else if (left <= lastSeconds && left < _lastDisplayedValue)
        Animator->Play("CountDown");
    TimeLeftLabel->SetText(std::to_string(left) + "s");
    _lastDisplayedValue = left;
}

void TimeAttackUI::onTimeLeftChanged()
{
    refresh();
    if (_lastDisplayedValue >= 1 && _lastDisplayedValue <= lastSeconds)
        PlayMenuSound("BRUpgradeDropCountdown" + std::to_string(lastSeconds + 1 - _lastDisplayedValue));
}

} // namespace tarnwick
