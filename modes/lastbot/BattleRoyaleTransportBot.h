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

/// Carries one player from the waiting area into the fight: it catches his robot and hangs it below itself by the head,
/// brings it to the ring where all gather, and from there to the ground. A player without a robot that is whole gets a
/// fresh one.
///
/// The server flies it. Who hangs from it, each peer hangs there itself.
class BattleRoyaleTransportBot : public EntityEventListener<BattleRoyaleTransportBotState>
{
public:
    /// Where the top of its passenger's head is.
    Ref<Object> GarbageHeadAttachPoint;
    /// After it has let go, in units a second.
    Vector3 PostDeliveryAscendSpeed;
    /// From the place of delivery to where it lets go.
    Vector3 DestinationOffset;
    /// Units a second: after a player, and with him to the ring.
    float PickupPlayerMoveSpeed = 1, MoveSpeedToCircle = 1;
    /// Seconds.
    float WaitBeforeSpawningDeadPlayer = 0;
    /// Seconds between looks for walls in its way.
    MinMaxRange WaitBetweenRaycasts;
    Ref<ParticleSystem> CollectParticles;
    /// Whoever falls so far below the ring is caught at once.
    float AllowedFallDistanceBeforeAutoPickup = 0;
    Ref<Label> LastBotStandingWinsLabel;
    Ref<Object> BodyContainer, Propeller;

    static void Describe(TypeOf<BattleRoyaleTransportBot>& type);

    // Orders of the server. The first one has to come at once, or it leaves.
    void MoveToPickUpTargetCharacter(FirstPersonMover& targetCharacter, const Vector3& positionToBringCharacter);
    void WaitThenSpawnCharacterWithConnection(Connection& connection, const Vector3& positionToBringCharacter);
    void GrabCharacter(FirstPersonMover& character, const Object& travelTarget);
    void SetPlayerDropOffTarget(const Vector3& position);
    void SetNumWins(int numWins) { State()->LastBotStandingWinCount = numWins; }

    // What the server asks.
    bool IsCarryingPlayer() const { return _carryingPlayer; }
    /// In its place of the ring.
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
    /// A place of delivery is known.
    bool _hasTravelTargetPosition = false;
    bool _isTravellingToDropOffPoint = false, _hasDeliveredPlayer = false;
    float _targetPlayerMinYBeforePickup = 0;
    float _timeTravelledForCurrentMoveStep = 0, _timeToTravelToPlayer = 0, _initialTravelDistance = 0;
    float _waitBeforeSpawningPlayer = 0;
    /// Server time.
    float _travelToPlayerStartTime = 0, _timeToCheckPlayerRaycast = 0;
    Ref<BattleRoyaleTransportBotPathfindingHint> _pathfindingHintOverride;
};

} // namespace tarnwick
