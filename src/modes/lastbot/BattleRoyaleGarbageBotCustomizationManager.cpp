#include "modes/lastbot/BattleRoyaleGarbageBotCustomizationManager.h"
#include "engine/ui/Sprite.h"

namespace tarnwick
{

void BattleRoyaleGarbageBotPerWin::Describe(TypeOf<BattleRoyaleGarbageBotPerWin>& type)
{
    using T = BattleRoyaleGarbageBotPerWin;
    type.Field("MinWins", &T::MinWins);
    type.Field("GarbageBotBodyTemplate", &T::GarbageBotBodyTemplate);
    type.Field("HasPropeller", &T::HasPropeller);
    type.Field("PreviewImage", &T::PreviewImage);
}

void BattleRoyaleGarbageBotCustomizationManager::Describe(TypeOf<BattleRoyaleGarbageBotCustomizationManager>& type)
{
    type.Field("GarbageBotPerWinList", &BattleRoyaleGarbageBotCustomizationManager::GarbageBotPerWinList);
}

const BattleRoyaleGarbageBotPerWin* BattleRoyaleGarbageBotCustomizationManager::GetGarbageBotInfo(int numWins) const
{
    const BattleRoyaleGarbageBotPerWin* earned = nullptr;
    for (const BattleRoyaleGarbageBotPerWin& one : GarbageBotPerWinList)
    {
        if (one.MinWins > numWins)
            break;
        earned = &one;
    }
    return earned;
}

const BattleRoyaleGarbageBotPerWin*
BattleRoyaleGarbageBotCustomizationManager::GetUpcomingGarbageBotInfo(int numWins) const
{
    const auto next =
        std::ranges::find_if(GarbageBotPerWinList, [&](const auto& one) { return one.MinWins > numWins; });
    return next == GarbageBotPerWinList.end() ? nullptr : &*next;
}

Object* BattleRoyaleGarbageBotCustomizationManager::GetGarbageBotBodyTemplate(int numWins) const
{
    const BattleRoyaleGarbageBotPerWin* earned = GetGarbageBotInfo(numWins);
    return earned ? earned->GarbageBotBodyTemplate.Get() : nullptr;
}

bool BattleRoyaleGarbageBotCustomizationManager::HasPropeller(int numWins) const
{
    const BattleRoyaleGarbageBotPerWin* earned = GetGarbageBotInfo(numWins);
    return earned && earned->HasPropeller;
}

} // namespace tarnwick
