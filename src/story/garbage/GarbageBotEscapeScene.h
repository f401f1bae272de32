#pragma once
#include "core/input/TweenHash.h"

namespace tarnwick
{

class HideoutBuilding;

/// The end of the second chapter: garbage robots carry the player away over the city to the hideout of the humans.
class GarbageBotEscapeScene : public Component
{
public:
    /// The way out of the arena, in order. The hideout has the last part of the way.
    std::vector<Ref<Object>> GarbageBotTravelPoints;
    /// Makes them visible while the route is being designed.
    Ref<Object> TravelPointsRoot;
    /// How the sunlight fades at the door of the hideout.
    TweenHash LightDropHash;
    Ref<tarnwick::HideoutBuilding> HideoutBuilding;

    static void Describe(TypeOf<GarbageBotEscapeScene>& type);

    void Initialize();
    /// Null after the last one.
    Object* GetCurrentTravelTarget() const;
    void AdvanceToNextTravelTarget() { ++_currentTravelPointIndex; }
    void OnGarbageRobotArrivedAtHideoutEntrance();
    void OnGarbageRobotDroppedPlayer();

private:
    void onPlayerPickedUp();

    size_t _currentTravelPointIndex = 0;
};

} // namespace tarnwick
