#pragma once
#include "combat/effects/DamageSourceType.h"
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// What the commentators say of the dead of last bot standing, and of the one who is left. There is one only during
/// such a match. The server asks it; everybody hears it.
class BattleRoyaleDialogueManager : public Singleton<BattleRoyaleDialogueManager>
{
public:
    // Seconds.
    float DelatBeforeKillCommentary = 0, MinWaitBetweenKillAnnouncements = 0, DelayBeforeDoubleKillAnnouncement = 0;
    float ChanceToCommentOnFirstBlood = 0, ChanceToCommentOnTwoKills = 0, ChanceToCommentOnThreeOrMoreKills = 0;

    static void Describe(TypeOf<BattleRoyaleDialogueManager>& type);

    /// On the server, for every robot that dies, once its kill has been counted.
    void CommentOnPlayerDeath(const Character& killedCharacter, int killerComboCount);
    bool ShouldCommentOnKillCount(int killCount) const;

private:
    /// A death, as the commentators see it.
    struct Death
    {
        const Character& Victim;
        /// Null for other kinds of robots; null without a killer.
        const FirstPersonMover* VictimRobot;
        const FirstPersonMover* Killer;
        DamageSourceType DamageType;
        bool IsInFight;
        int KillsOfVictim, KillsOfKiller;
        int PlayersAlive;
        bool IsFirst;
    };
    std::string chooseSequence(const Death& death);
    static std::string composedName(const Death& death);
    Routine announceWinner(DamageSourceType runnerUpKilledWithDamageType, int runnerUpKillCount,
                           bool runnerUpWasKicked);

    int _highestKillCountCommentedOn = 0;
    int _highWaitingRoomKillCountCommentedCount = 0;
    bool _hasAnyoneDiedAfterMatchStart = false;
};

} // namespace tarnwick
