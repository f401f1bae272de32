#pragma once
#include "core/util/MinMaxRange.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"

namespace tarnwick
{

class BattleRoyaleTransportBotPathfindingHint;
class FirstPersonMover;
class Label;
class ParticleSystem;

/// Carries a player from the waiting area into the fight. It catches the player's robot and holds it by the head. It
/// flies to the ring where all players gather, and from there down to the ground. A player whose robot is missing or
/// damaged gets a new one.
///
/// The server controls the flight. Each peer attaches the passenger itself.
class BattleRoyaleTransportBot : public EntityEventListener<BattleRoyaleTransportBotState>
{
public:
    /// Where it holds the top of its passenger's head.
    Ref<Object> GarbageHeadAttachPoint;
    /// After it has released its passenger, in units per second.
    Vector3 PostDeliveryAscendSpeed;
    /// From the drop-off target to the point where it releases its passenger.
    Vector3 DestinationOffset;
    /// In units per second: while it chases a player, and while it carries them to the ring.
    float PickupPlayerMoveSpeed = 1, MoveSpeedToCircle = 1;
    /// In seconds.
    float WaitBeforeSpawningDeadPlayer = 0;
    /// Seconds between checks for walls in its way.
    MinMaxRange WaitBetweenRaycasts;
    Ref<ParticleSystem> CollectParticles;
    /// Players who fall this far below the ring are caught immediately.
    float AllowedFallDistanceBeforeAutoPickup = 0;
    Ref<Label> LastBotStandingWinsLabel;
    Ref<Object> BodyContainer, Propeller;

    static void Describe(TypeOf<BattleRoyaleTransportBot>& type);

    // Commands from the server. The first one must follow the creation immediately, because a transport robot without a
    // player destroys itself.
    void MoveToPickUpTargetCharacter(FirstPersonMover& targetCharacter, const Vector3& positionToBringCharacter);
    void WaitThenSpawnCharacterWithConnection(Connection& connection, const Vector3& positionToBringCharacter);
    void GrabCharacter(FirstPersonMover& character, const Object& travelTarget);
    void SetPlayerDropOffTarget(const Vector3& position);
    void SetNumWins(int numWins) { State()->LastBotStandingWinCount = numWins; }

    // Queries for the server.
    bool IsCarryingPlayer() const { return _carryingPlayer; }
    /// True if it is at its place in the ring.
    bool HasArrivedInRing() const;

    void OnCreated() override;
    void OnPhysicsStep() override;
    void Attached() override;
    void SimulateOwner() override;

private:
    void updateGrabPlayerAndBringToWaitCircle();
    void carryToRing();
    void waitForPlayerWithoutRobot();
    void chase();
    void calculateTravelToPickupPlayer();
    void lookForWalls(const Vector3& way);
    void pickUpPlayerWeAreChasing();
    void createPlayerAndParentToUs();

    void updateCarryPlayerToSpawnTarget();
    void beginDropOff();
    Vector3 getPositionDiffWeCanTravelTo(const Vector3& offset, float height) const;
    bool canTravelToPosition(const Vector3& offset, float height) const;

    void parentCharacterToUs(FirstPersonMover& character);
    void tryGrabPlayerIfAllDataPresent();
    void refreshPlayerPosition();
    void refreshWinsLabel();
    void releasePlayer();
    void onHasPickedUpTargetChanged();
    void refreshBodyBasedOnWinCount();
    void moveBy(const Vector3& way);

    Ref<FirstPersonMover> _carryingPlayer, _targetPlayerToPickUp;
    Ref<Connection> _targetPlayerConnection;
    Vector3 _travelTargetPosition, _travelStartPosition, _travelSpeed;
    /// True if the drop-off target is known.
    bool _hasTravelTargetPosition = false;
    bool _isTravellingToDropOffPoint = false, _hasDeliveredPlayer = false;
    float _targetPlayerMinYBeforePickup = 0;
    float _timeTravelledForCurrentMoveStep = 0, _timeToTravelToPlayer = 0, _initialTravelDistance = 0;
    float _waitBeforeSpawningPlayer = 0;
    /// In server time.
    float _travelToPlayerStartTime = 0, _timeToCheckPlayerRaycast = 0;
    Ref<BattleRoyaleTransportBotPathfindingHint> _pathfindingHintOverride;
};

} // namespace tarnwick
