#pragma once
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"

namespace tarnwick
{

/// Tells all peers which level is being played. There is one in each match.
class MultiplayerLevelState : public EntityEventListener<LevelState>
{
public:
    void AddLevelIDCallback(Callback<> callback) { State()->CurrentLevelID.AddCallback(std::move(callback)); }

    void Attached() override;
};

} // namespace tarnwick
