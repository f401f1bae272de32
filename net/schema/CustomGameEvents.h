#pragma once
#include "engine/session/Event.h"
#include "net/schema/ULongListToken.h"

namespace tarnwick
{

// What the host of a private match has chosen.

/// Settings of a duel.
class ClientCustomize1v1GameEvent final : public GlobalEvent<ClientCustomize1v1GameEvent, 26, RaisedBy::Client>
{
public:
    Int StartingSkillPoints{this, "StartingSkillPoints"};
    Int SkillPointsPerDeath{this, "SkillPointsPerDeath"};
    Int StartClones{this, "StartClones"};
};

/// Settings of a last-bot-standing match. The levels themselves follow as SendLevelDataEvent.
class ClientCustomizeBattleRoyaleEvent final
    : public GlobalEvent<ClientCustomizeBattleRoyaleEvent, 40, RaisedBy::Client>
{
public:
    Bool IncludeStandardLevels{this, "IncludeStandardLevels"};
    TokenProperty<ULongListToken> WorkshopLevelIDs{this, "WorkshopLevelIDs"};
};

/// Settings of a co-op run.
class ClientCustomizeCoopGameEvent final : public GlobalEvent<ClientCustomizeCoopGameEvent, 54, RaisedBy::Client>
{
public:
    Bool FriendlyFire{this, "FriendlyFire"};
    Int StartSkillpoints{this, "StartSkillpoints"};
    Int DifficultyTierIndex{this, "DifficultyTierIndex"}; ///< in the endless mode's table; -1 for none
};

} // namespace tarnwick
