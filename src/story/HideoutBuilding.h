#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Animator;
class CharacterModel;
class FirstPersonMover;

/// The hideout of the humans: a shaft with a room below it, where the first escaped human waits. The second one falls
/// in.
class HideoutBuilding : public Component
{
public:
    /// The last part of the way there, in order.
    std::vector<Ref<Object>> GarbageBotTravelPoints;
    Ref<Object> TravelPointsRoot;
    Ref<Object> PreviousHumanContainer, PlayerContainer;
    /// Seconds that the robot and the camera take to move to their places.
    float PlayerParentMoveTime = 0, CameraReparentTime = 0;
    Ref<Animator> UnderRoomAnimator;
    Ref<Object> CameraHolder;

    static void Describe(TypeOf<HideoutBuilding>& type);

    /// Null after the last one.
    Object* GetCurrentTravelTarget() const;
    void AdvanceToNextTravelTarget() { ++_currentTravelPointIndex; }
    /// Starts the arrival of the player. Works only once, and only if the player has a robot.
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

/// In the shaft. Ensures that a player who falls in without being dropped also arrives.
class HideoutPlayerTrigger : public Component
{
public:
    Ref<HideoutBuilding> Hideout;

    static void Describe(TypeOf<HideoutPlayerTrigger>& type);
    void OnTriggerEnter(Collider& other) override;
};

/// Receives the events of the animation of the room below.
class HideoutAnimationTrigger : public Component
{
public:
    static void Describe(TypeOf<HideoutAnimationTrigger>& type);
    void ExplodeStation();
    void ShowReturnToMainMenuUI();
};

} // namespace tarnwick
