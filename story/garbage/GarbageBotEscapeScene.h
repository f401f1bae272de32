#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class HideoutBuilding;

/// The end of the second chapter: garbage robots carry the player off.
class GarbageBotEscapeScene : public Component
{
public:
    Ref<tarnwick::HideoutBuilding> HideoutBuilding;

    void Initialize() { NotYet(); }
    // The way out of the arena.
    /// None past the end.
    Object* GetCurrentTravelTarget() const
    {
        NotYet();
        return nullptr;
    }
    void AdvanceToNextTravelTarget() { NotYet(); }
    void OnGarbageRobotArrivedAtHideoutEntrance() { NotYet(); }
    void OnGarbageRobotDroppedPlayer() { NotYet(); }
};

} // namespace tarnwick
