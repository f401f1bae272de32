#include "ui/match/MultiplayerUpgradeCountdownLabel.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include <cmath>

namespace tarnwick
{

void MultiplayerUpgradeCountdownLabel::Describe(TypeOf<MultiplayerUpgradeCountdownLabel>& type)
{
    type.Field("Label", &MultiplayerUpgradeCountdownLabel::Label);
}

void MultiplayerUpgradeCountdownLabel::OnFrame()
{
    const long seconds =
        GameModeManager::IsMultiplayer()
            ? std::lrint(MultiplayerPlayerInfoManager::Instance()->GetTimeLeftForLocalPlayerToSelectUpgrades())
            : 0;
    Label->Text = seconds > 0 ? "(" + std::to_string(seconds) + "s)" : std::string();
}

} // namespace tarnwick
