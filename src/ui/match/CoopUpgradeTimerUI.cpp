#include "ui/match/CoopUpgradeTimerUI.h"
#include "core/localization/LocalizedTextField.h"
#include "engine/ui/Label.h"
#include "modes/ArenaCoopManager.h"

namespace tarnwick
{

void CoopUpgradeTimerUI::Describe(TypeOf<CoopUpgradeTimerUI>& type)
{
    type.Field("TimeLeftLabel", &CoopUpgradeTimerUI::TimeLeftLabel);
    type.Field("Caption", &CoopUpgradeTimerUI::Caption);
}

void CoopUpgradeTimerUI::Show()
{
    const ArenaCoopManager* run = ArenaCoopManager::Instance();
    Caption->ChangeIDAndTryLocalize(run && !run->IsMatchStarted() ? "coopBeginsIn" : "coopUpgradeTime");
    Self().SetActive(true);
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
