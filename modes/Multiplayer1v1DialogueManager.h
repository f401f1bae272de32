#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include <set>

namespace tarnwick
{

class Character;

/// Chooses, on the server, what the commentators say of a duel.
class Multiplayer1v1DialogueManager : public Singleton<Multiplayer1v1DialogueManager>
{
public:
    // Seconds.
    float DelayBeforeLevelIntro = 0, DelatBeforeKillCommentary = 0;
    // 0..1.
    float ChanceToCommentOnFirstBlood = 0, ChanceToCommentOnLastClone = 0, ChanceToCommentNoClonesOpponentFull = 0;

    static void Describe(TypeOf<Multiplayer1v1DialogueManager>& type);

    /// The first call counts.
    void OnMultiplayerMatchStartedServer();
    /// After the death has been counted, and the match settled if it has ended that.
    void CommentOnPlayerDeath(const Character& killedCharacter);

private:
    /// Of the whole match, or empty for a death like others.
    std::string nameByClones(const Character& victim);
    static std::string nameByBlow(const Character& victim);

    bool _hasInitialized = false;
    /// In this level: who was down to his last body while the other still had them all.
    std::set<std::string> _playerHasBeenClonelessWithOpponentFullOfClones;
};

} // namespace tarnwick
