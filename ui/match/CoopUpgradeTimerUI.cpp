#include "ui/match/CoopUpgradeTimerUI.h"
#include "engine/ui/Label.h"
#include "modes/ArenaCoopManager.h"

namespace tarnwick
{

void CoopUpgradeTimerUI::Describe(TypeOf<CoopUpgradeTimerUI>& type)
{
    type.Field("TimeLeftLabel", &CoopUpgradeTimerUI::TimeLeftLabel);
}

void CoopUpgradeTimerUI::OnFrame()
{
    const ArenaCoopManager* run = ArenaCoopManager::Instance();
    const int left = run ? run->GetSecondsLeftOfUpgradeTime() : -1;
    if (left < 0)
        return Hide();
    TimeLeftLabel->Text = std::to_string(left) + "s";
}

} // namespace tarnwick
