#pragma once
#include "combat/effects/DamageSourceType.h"
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// Chooses the commentators' lines about deaths and the winner in Last Bot Standing. It only exists during such a
/// match. The server calls it, and all peers hear the lines.
class BattleRoyaleDialogueManager : public Singleton<BattleRoyaleDialogueManager>
{
public:
    // In seconds.
    float DelatBeforeKillCommentary = 0, MinWaitBetweenKillAnnouncements = 0, DelayBeforeDoubleKillAnnouncement = 0;
    float ChanceToCommentOnFirstBlood = 0, ChanceToCommentOnTwoKills = 0, ChanceToCommentOnThreeOrMoreKills = 0;

    static void Describe(TypeOf<BattleRoyaleDialogueManager>& type);

    /// Call it on the server for every robot that dies, after the kill has been counted.
    void CommentOnPlayerDeath(const Character& killedCharacter, int killerComboCount);
    bool ShouldCommentOnKillCount(int killCount) const;

private:
    /// A death, with the data that the choice of a line depends on.
    struct Death
    {
        const Character& Victim;
        /// VictimRobot is null for other kinds of robots, and Killer is null if there is none.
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
