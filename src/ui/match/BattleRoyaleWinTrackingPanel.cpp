#include "ui/match/BattleRoyaleWinTrackingPanel.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/lastbot/BattleRoyaleGarbageBotCustomizationManager.h"
#include "online/PlayFabPlayerStatsManager.h"

namespace tarnwick
{

void BattleRoyaleWinTrackingPanel::Describe(TypeOf<BattleRoyaleWinTrackingPanel>& type)
{
    type.Field("WinCount", &BattleRoyaleWinTrackingPanel::WinCount);
    type.Field("NextGarbageBotCount", &BattleRoyaleWinTrackingPanel::NextGarbageBotCount);
    type.Field("GarbageBotImage", &BattleRoyaleWinTrackingPanel::GarbageBotImage);
}

void BattleRoyaleWinTrackingPanel::OnEnabled()
{
    const PlayFabPlayerStatsManager* statistics = PlayFabPlayerStatsManager::Instance();
    if (!statistics || !statistics->GetLocalPlayerStats())
        return;
    const int wins = statistics->GetLocalLastBotStandingWins();
    const BattleRoyaleGarbageBotCustomizationManager& bodies = *BattleRoyaleGarbageBotCustomizationManager::Instance();
    const BattleRoyaleGarbageBotPerWin *earned = bodies.GetGarbageBotInfo(wins),
                                       *next = bodies.GetUpcomingGarbageBotInfo(wins);
    WinCount->Text = std::to_string(wins);
    GarbageBotImage->Sprite = earned ? earned->PreviewImage : nullptr;
    NextGarbageBotCount->Text = next ? std::to_string(next->MinWins) : "-";
}

} // namespace tarnwick
