#pragma once
#include "core/input/TweenHash.h"

namespace tarnwick
{

class HideoutBuilding;

/// The end of the second chapter: garbage robots carry the player off, out over the city, to where the humans hide.
class GarbageBotEscapeScene : public Component
{
public:
    /// The way out of the arena, in its order; the hideout has the last stretch.
    std::vector<Ref<Object>> GarbageBotTravelPoints;
    /// What shows them while the route is laid.
    Ref<Object> TravelPointsRoot;
    /// How the sun goes out at the hideout's door.
    TweenHash LightDropHash;
    Ref<tarnwick::HideoutBuilding> HideoutBuilding;

    static void Describe(TypeOf<GarbageBotEscapeScene>& type);

    void Initialize();
    /// None past the end.
    Object* GetCurrentTravelTarget() const;
    void AdvanceToNextTravelTarget() { ++_currentTravelPointIndex; }
    void OnGarbageRobotArrivedAtHideoutEntrance();
    void OnGarbageRobotDroppedPlayer();

private:
    void onPlayerPickedUp();

    size_t _currentTravelPointIndex = 0;
};

} // namespace tarnwick
