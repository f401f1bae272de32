#pragma once
#include "flow/records/GameDataManager.h"
#include "match/MultiplayerDamageManager.h"

namespace tarnwick
{

// Answers in place of operations that are still to be written, so that their callers can be tested today. They are
// virtual for this alone: whoever writes one takes its stand-in away, and lets the tests use the real thing.

struct StandInDamage : MultiplayerDamageManager
{
    bool FriendlyFire = false;
    bool IsFriendlyFireEnalbed() const override { return FriendlyFire; }
    bool CanCalculateDamage(bool, bool, bool, bool, bool isServer) const override { return isServer; }
};

} // namespace tarnwick
