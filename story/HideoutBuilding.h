#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Animator;
class CharacterModel;
class FirstPersonMover;

/// Where the humans hide: a shaft, a room below it, and in that the one who got away first. The second falls in.
class HideoutBuilding : public Component
{
public:
    /// The last stretch of the way there, in its order.
    std::vector<Ref<Object>> GarbageBotTravelPoints;
    Ref<Object> TravelPointsRoot;
    Ref<Object> PreviousHumanContainer, PlayerContainer;
    /// Seconds in which robot and camera glide to their places.
    float PlayerParentMoveTime = 0, CameraReparentTime = 0;
    Ref<Animator> UnderRoomAnimator;
    Ref<Object> CameraHolder;

    static void Describe(TypeOf<HideoutBuilding>& type);

    /// None past the end.
    Object* GetCurrentTravelTarget() const;
    void AdvanceToNextTravelTarget() { ++_currentTravelPointIndex; }
    /// His arrival: once, and only with a player in his robot.
    void OnPlayerDroppedByGarbageBot();
    bool HasPlayerArrived() const { return _hasPlayerArrived; }

    void OnStarted() override;
    void OnDestroyed() override;

private:
    size_t _currentTravelPointIndex = 0;
    bool _hasPlayerArrived = false;
    Ref<FirstPersonMover> _prevHumanRobot;
    Ref<CharacterModel> _playerCharacterModel, _prevHumanCharacterModel;
};

/// In the shaft: whoever falls in without being dropped arrives all the same.
class HideoutPlayerTrigger : public Component
{
public:
    Ref<HideoutBuilding> Hideout;

    static void Describe(TypeOf<HideoutPlayerTrigger>& type);
    void OnTriggerEnter(Collider& other) override;
};

/// What the clip of the room below tells.
class HideoutAnimationTrigger : public Component
{
public:
    static void Describe(TypeOf<HideoutAnimationTrigger>& type);
    void ExplodeStation();
    void ShowReturnToMainMenuUI();
};

} // namespace tarnwick
