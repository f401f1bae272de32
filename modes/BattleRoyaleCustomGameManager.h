#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Keeps the levels that the host of a private game of last bot standing has chosen.
class BattleRoyaleCustomGameManager : public Singleton<BattleRoyaleCustomGameManager>
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
