#pragma once
#include "engine/session/Event.h"
#include "net/schema/ULongListToken.h"

namespace tarnwick
{

// The host's settings for a private match.

/// Settings for a duel.
class ClientCustomize1v1GameEvent final : public GlobalEvent<ClientCustomize1v1GameEvent, 26, RaisedBy::Client>
{
public:
    Int StartingSkillPoints{this, "StartingSkillPoints"};
    Int SkillPointsPerDeath{this, "SkillPointsPerDeath"};
    Int StartClones{this, "StartClones"};
};

/// Settings for a match of Last Bot Standing. The levels themselves follow in SendLevelDataEvents.
class ClientCustomizeBattleRoyaleEvent final
    : public GlobalEvent<ClientCustomizeBattleRoyaleEvent, 40, RaisedBy::Client>
{
public:
    Bool IncludeStandardLevels{this, "IncludeStandardLevels"};
    TokenProperty<ULongListToken> WorkshopLevelIDs{this, "WorkshopLevelIDs"};
};

/// Settings for a co-op run.
class ClientCustomizeCoopGameEvent final : public GlobalEvent<ClientCustomizeCoopGameEvent, 54, RaisedBy::Client>
{
public:
    Bool FriendlyFire{this, "FriendlyFire"};
    Int StartSkillpoints{this, "StartSkillpoints"};
    Int DifficultyTierIndex{this, "DifficultyTierIndex"}; ///< index in the endless mode's table; -1 for none
};

} // namespace tarnwick
