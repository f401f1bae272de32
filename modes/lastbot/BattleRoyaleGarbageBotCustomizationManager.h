#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Sprite;

/// What carries a player into the ring who has won so often.
struct BattleRoyaleGarbageBotPerWin
{
    int MinWins = 0;
    Ref<Object> GarbageBotBodyTemplate;
    bool HasPropeller = false;
    std::shared_ptr<Sprite> PreviewImage;

    static void Describe(TypeOf<BattleRoyaleGarbageBotPerWin>& type);
};

/// Knows the bodies of transport robots: the more often somebody has won, the grander his.
class BattleRoyaleGarbageBotCustomizationManager : public Singleton<BattleRoyaleGarbageBotCustomizationManager>
{
public:
    /// Fewer wins first; the first one needs none.
    std::vector<BattleRoyaleGarbageBotPerWin> GarbageBotPerWinList;

    static void Describe(TypeOf<BattleRoyaleGarbageBotCustomizationManager>& type);

    // The answers may be none.
    const BattleRoyaleGarbageBotPerWin* GetGarbageBotInfo(int numWins) const;
    /// The next one to be earned.
    const BattleRoyaleGarbageBotPerWin* GetUpcomingGarbageBotInfo(int numWins) const;
    Object* GetGarbageBotBodyTemplate(int numWins) const;
    bool HasPropeller(int numWins) const;
};

} // namespace tarnwick
