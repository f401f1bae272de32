#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Sprite;

/// The transport robot for players with at least MinWins victories.
struct BattleRoyaleGarbageBotPerWin
{
    int MinWins = 0;
    Ref<Object> GarbageBotBodyTemplate;
    bool HasPropeller = false;
    std::shared_ptr<Sprite> PreviewImage;

    static void Describe(TypeOf<BattleRoyaleGarbageBotPerWin>& type);
};

/// Manages the bodies of transport robots. The more victories a player has, the grander the body.
class BattleRoyaleGarbageBotCustomizationManager : public Singleton<BattleRoyaleGarbageBotCustomizationManager>
{
public:
    /// Sorted by number of victories. The first entry needs none.
    std::vector<BattleRoyaleGarbageBotPerWin> GarbageBotPerWinList;

    static void Describe(TypeOf<BattleRoyaleGarbageBotCustomizationManager>& type);

    // These can return null.
    const BattleRoyaleGarbageBotPerWin* GetGarbageBotInfo(int numWins) const;
    /// Returns the next one that the player can earn.
    const BattleRoyaleGarbageBotPerWin* GetUpcomingGarbageBotInfo(int numWins) const;
    Object* GetGarbageBotBodyTemplate(int numWins) const;
    bool HasPropeller(int numWins) const;
};

} // namespace tarnwick
