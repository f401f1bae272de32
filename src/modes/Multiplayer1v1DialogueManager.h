#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include <set>

namespace tarnwick
{

class Character;

/// Chooses the commentators' lines for a duel. For the server.
class Multiplayer1v1DialogueManager : public Singleton<Multiplayer1v1DialogueManager>
{
public:
    // Seconds.
    float DelayBeforeLevelIntro = 0, DelatBeforeKillCommentary = 0;
    // 0..1.
    float ChanceToCommentOnFirstBlood = 0, ChanceToCommentOnLastClone = 0, ChanceToCommentNoClonesOpponentFull = 0;

    static void Describe(TypeOf<Multiplayer1v1DialogueManager>& type);

    /// Only the first call has an effect.
    void OnMultiplayerMatchStartedServer();
    /// Call it after the death has been counted, and after the match has been settled if this death ended it.
    void CommentOnPlayerDeath(const Character& killedCharacter);

private:
    /// Returns a line about the whole match; empty if the death is not special in that respect.
    std::string nameByClones(const Character& victim);
    static std::string nameByBlow(const Character& victim);

    bool _hasInitialized = false;
    /// For this level: players who had no clones left while their opponent still had all of them.
    std::set<std::string> _playerHasBeenClonelessWithOpponentFullOfClones;
};

} // namespace tarnwick
