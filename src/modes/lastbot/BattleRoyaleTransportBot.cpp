#include "modes/lastbot/BattleRoyaleTransportBot.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/TimeManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/base/Text.h"
#include "engine/render/ParticleSystem.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/hub/MatchServer.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/lastbot/BattleRoyaleGarbageBotCustomizationManager.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
const Object* headTopOf(const FirstPersonMover* robot)
{
    const CharacterModel* model = robot ? robot->GetCharacterModel() : nullptr;
    return model ? model->HeadTopAttachPoint.Get() : nullptr;
}
} // namespace

void BattleRoyaleTransportBot::Describe(TypeOf<BattleRoyaleTransportBot>& type)
{
    using T = BattleRoyaleTransportBot;
    type.Field("GarbageHeadAttachPoint", &T::GarbageHeadAttachPoint);
    type.Field("PostDeliveryAscendSpeed", &T::PostDeliveryAscendSpeed);
    type.Field("DestinationOffset", &T::DestinationOffset);
    type.Field("PickupPlayerMoveSpeed", &T::PickupPlayerMoveSpeed).AtLeast(0.1f);
    type.Field("MoveSpeedToCircle", &T::MoveSpeedToCircle).AtLeast(0.1f);
    type.Field("WaitBeforeSpawningDeadPlayer", &T::WaitBeforeSpawningDeadPlayer);
    type.Field("WaitBetweenRaycasts", &T::WaitBetweenRaycasts);
    type.Field("CollectParticles", &T::CollectParticles);
    type.Field("AllowedFallDistanceBeforeAutoPickup", &T::AllowedFallDistanceBeforeAutoPickup);
    type.Field("LastBotStandingWinsLabel", &T::LastBotStandingWinsLabel);
    type.Field("BodyContainer", &T::BodyContainer);
    type.Field("Propeller", &T::Propeller);
}

void BattleRoyaleTransportBot::OnCreated() { LastBotStandingWinsLabel->Text.clear(); }

void BattleRoyaleTransportBot::Attached()
{
    State()->Transform.Bind(&Self());
    State()->HasPickedUpTarget.AddCallback(this, &BattleRoyaleTransportBot::onHasPickedUpTargetChanged);
    State()->PickedUpCharacterId.AddCallback(this, &BattleRoyaleTransportBot::tryGrabPlayerIfAllDataPresent);
    State()->LastBotStandingWinCount.AddCallback(this, &BattleRoyaleTransportBot::refreshBodyBasedOnWinCount);
    // There is no callback if the count remains 0.
    After(1,
          [this]
          {
              if (!IsDetached() && BodyContainer->ChildCount() == 0)
                  refreshBodyBasedOnWinCount();
          });
}

// --- Commands ---

void BattleRoyaleTransportBot::MoveToPickUpTargetCharacter(FirstPersonMover& targetCharacter,
                                                           const Vector3& positionToBringCharacter)
{
    _targetPlayerToPickUp = targetCharacter;
    _targetPlayerConnection = targetCharacter.Net().Controller();
    _travelTargetPosition = positionToBringCharacter;
    _targetPlayerMinYBeforePickup = positionToBringCharacter.Y - AllowedFallDistanceBeforeAutoPickup;
    _travelToPlayerStartTime = TimeManager::GetTavrinServerTime();
    calculateTravelToPickupPlayer();
    _timeToCheckPlayerRaycast = TimeManager::GetTavrinServerTime() + WaitBetweenRaycasts.GetRandomValue();
}

void BattleRoyaleTransportBot::WaitThenSpawnCharacterWithConnection(Connection& connection,
                                                                    const Vector3& positionToBringCharacter)
{
    _travelTargetPosition = positionToBringCharacter;
    _waitBeforeSpawningPlayer = WaitBeforeSpawningDeadPlayer;
    _targetPlayerConnection = connection;
}

void BattleRoyaleTransportBot::GrabCharacter(FirstPersonMover& character, const Object& travelTarget)
{
    parentCharacterToUs(character);
    _travelTargetPosition = travelTarget.Position();
}

void BattleRoyaleTransportBot::SetPlayerDropOffTarget(const Vector3& position)
{
    _travelTargetPosition = position;
    _hasTravelTargetPosition = true;
}

bool BattleRoyaleTransportBot::HasArrivedInRing() const
{
    return _carryingPlayer && Distance(Position(), _travelTargetPosition) < 0.1f;
}

// --- To the ring ---

void BattleRoyaleTransportBot::SimulateOwner()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (!_targetPlayerToPickUp && match && match->IsProgressAtLeast(BattleRoyaleMatchProgress::FightingStarted))
        updateCarryPlayerToSpawnTarget();
    else
        updateGrabPlayerAndBringToWaitCircle();
}

void BattleRoyaleTransportBot::moveBy(const Vector3& way) { Self().SetPosition(Position() + way); }

void BattleRoyaleTransportBot::updateGrabPlayerAndBringToWaitCircle()
{
    if (_carryingPlayer)
        carryToRing();
    else if (!_targetPlayerToPickUp || !_targetPlayerToPickUp->IsAttachedAndAlive())
        waitForPlayerWithoutRobot();
    else if (headTopOf(_targetPlayerToPickUp))
        chase();
}

void BattleRoyaleTransportBot::carryToRing()
{
    const Vector3 way = _travelTargetPosition - Position();
    const float step = MoveSpeedToCircle * Time().Step;
    moveBy(way.Length() < step ? way : way.Unit() * step);
}

void BattleRoyaleTransportBot::waitForPlayerWithoutRobot()
{
    constexpr float untilNextLook = 0.5f;
    const MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    if (_waitBeforeSpawningPlayer > 0)
        _waitBeforeSpawningPlayer -= Time().Step;
    else if (!_targetPlayerConnection || players.HasPlayerDisconnected(*_targetPlayerConnection))
        Self().Destroy();
    else if (!players.HasConfirmedUpgrades(*_targetPlayerConnection))
        _waitBeforeSpawningPlayer += untilNextLook;
    else
        createPlayerAndParentToUs();
}

void BattleRoyaleTransportBot::createPlayerAndParentToUs()
{
    const Vector3 place = GarbageHeadAttachPoint->Position() - Vector3(0, 4.3f, 0);
    FirstPersonMover& robot =
        MultiplayerMatchManager::Instance()->Server().CreateRobot(*_targetPlayerConnection, place);
    robot.GetState()->HasConstructionFinished = true;
    // The robot is picked up as soon as its model has a head.
    MoveToPickUpTargetCharacter(robot, _travelTargetPosition);
}

void BattleRoyaleTransportBot::calculateTravelToPickupPlayer()
{
    _travelStartPosition = Position();
    _timeTravelledForCurrentMoveStep = 0;
    _initialTravelDistance = Distance(Position(), _targetPlayerToPickUp->Position());
    _timeToTravelToPlayer = _initialTravelDistance / PickupPlayerMoveSpeed;
}

void BattleRoyaleTransportBot::chase()
{
    constexpr float longestChase = 16;
    const float now = TimeManager::GetTavrinServerTime();
    _timeTravelledForCurrentMoveStep += Time().Step;
    const Vector3 grip = GarbageHeadAttachPoint->Position();
    const Vector3 way = headTopOf(_targetPlayerToPickUp)->Position() - grip;
    if (now > _timeToCheckPlayerRaycast)
        lookForWalls(way);

    if (_timeTravelledForCurrentMoveStep >= _timeToTravelToPlayer ||
        _targetPlayerToPickUp->Position().Y < _targetPlayerMinYBeforePickup ||
        now - _travelToPlayerStartTime > longestChase)
    {
        moveBy(way);
        if (_targetPlayerToPickUp->HasConstructionFinished())
            pickUpPlayerWeAreChasing();
    }
    else if (_pathfindingHintOverride)
    {
        const Vector3 detour = _pathfindingHintOverride->Position() - grip;
        const float step = PickupPlayerMoveSpeed * Time().Step;
        if (detour.Length() > step)
            return moveBy(detour.Unit() * step);
        moveBy(detour);
        _pathfindingHintOverride = nullptr;
        calculateTravelToPickupPlayer();
    }
    else
    {
        // Stay at the distance that a straight flight would have left by now, wherever the player runs.
        const float remaining = (1 - _timeTravelledForCurrentMoveStep / _timeToTravelToPlayer) * _initialTravelDistance;
        if (way.Length() > remaining)
            moveBy(way.Unit() * (way.Length() - remaining));
    }
}

void BattleRoyaleTransportBot::lookForWalls(const Vector3& way)
{
    const Hit wall =
        PhysicsManager::FindWallOrFloor(Cast::Along(GarbageHeadAttachPoint->Position(), way, way.Length()));
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    _pathfindingHintOverride = wall && match ? match->GetClosestTransportPathfindingHint(wall.Point) : nullptr;
    _timeToCheckPlayerRaycast = TimeManager::GetTavrinServerTime() + WaitBetweenRaycasts.GetRandomValue();
}

void BattleRoyaleTransportBot::pickUpPlayerWeAreChasing()
{
    FirstPersonMover& robot = *_targetPlayerToPickUp;
    _targetPlayerToPickUp = nullptr;
    if (robot.HasLimbDamage() || robot.HasLostAnyArmor())
        robot.Self().Destroy(); // the player gets an undamaged one
    else
        parentCharacterToUs(robot);
}

// --- To the ground ---

void BattleRoyaleTransportBot::updateCarryPlayerToSpawnTarget()
{
    constexpr float secondsUntilGone = 10;
    const float travelTime = BattleRoyaleManager::Instance()->TransportBotTravelTime;
    if (_hasTravelTargetPosition && !_isTravellingToDropOffPoint && _carryingPlayer && !_carryingPlayer->IsDetached())
        beginDropOff();
    if (_isTravellingToDropOffPoint)
    {
        _timeTravelledForCurrentMoveStep += Time().Step;
        if (_timeTravelledForCurrentMoveStep > travelTime)
        {
            releasePlayer();
            _hasDeliveredPlayer = true;
            _isTravellingToDropOffPoint = _hasTravelTargetPosition = false;
            _timeTravelledForCurrentMoveStep = 0;
        }
        else
            Self().SetPosition(_travelStartPosition + _travelSpeed * _timeTravelledForCurrentMoveStep);
    }
    if (!_hasDeliveredPlayer)
        return;
    _timeTravelledForCurrentMoveStep += Time().Step;
    moveBy(PostDeliveryAscendSpeed * Time().Step);
    if (_timeTravelledForCurrentMoveStep > secondsUntilGone)
        Self().Destroy();
}

void BattleRoyaleTransportBot::beginDropOff()
{
    const Vector3 passenger = _carryingPlayer->Position();
    const Vector3 offset = _travelTargetPosition - passenger + DestinationOffset;
    const Vector3 reachable = getPositionDiffWeCanTravelTo(offset, Distance(Position(), passenger));
    _travelSpeed = reachable / BattleRoyaleManager::Instance()->TransportBotTravelTime;
    _timeTravelledForCurrentMoveStep = 0;
    _travelStartPosition = Position();
    _isTravellingToDropOffPoint = true;
}

Vector3 BattleRoyaleTransportBot::getPositionDiffWeCanTravelTo(const Vector3& offset, float height) const
{
    for (int quarters = 0; quarters <= 4; ++quarters)
        if (const Vector3 flatter = offset - Vector3(0, 0.25f * static_cast<float>(quarters) * offset.Y, 0);
            canTravelToPosition(flatter, height))
            return flatter;
    return offset.Unit();
}

bool BattleRoyaleTransportBot::canTravelToPosition(const Vector3& offset, float height) const
{
    const Object* waitingArea = LevelManager::Instance()->GetAdditionalLevelWorldRoot();
    std::array<Hit, 64> hits;
    for (const float share : {0.0f, 0.5f, 1.0f})
    {
        const Vector3 from = _carryingPlayer->Position() + Vector3(0, share * height, 0);
        for (const Hit& hit : PhysicsManager::FindWallsAndFloors(Cast::Along(from, offset, offset.Length()), hits))
            if (!waitingArea || !hit.What().IsBelow(*waitingArea))
                return false;
    }
    return true;
}

// --- The passenger ---

void BattleRoyaleTransportBot::parentCharacterToUs(FirstPersonMover& character)
{
    if (character.IsRidingOtherCharacter())
        character.StopRiding();
    character.SetGrabbedByGarbageBot();
    character.Self().SetParent(GarbageHeadAttachPoint, Keep::LocalPose);
    _carryingPlayer = character;
    if (IsOwner())
    {
        State()->HasPickedUpTarget = true;
        State()->PickedUpCharacterId = character.GetNetworkID();
    }
    refreshWinsLabel();
    refreshPlayerPosition();
}

void BattleRoyaleTransportBot::refreshWinsLabel()
{
    const int wins =
        MultiplayerPlayerInfoManager::Instance()->GetNumLastBotStandingWins(_carryingPlayer->GetPlayFabID());
    const LocalizationManager& texts = *LocalizationManager::Instance();
    LastBotStandingWinsLabel->Text =
        wins == 0 ? "" : Format(texts.GetTranslatedString(wins == 1 ? "singleWinCount" : "multipleWinsCount"), wins);
}

void BattleRoyaleTransportBot::OnPhysicsStep()
{
    if (IsDetached())
        return;
    tryGrabPlayerIfAllDataPresent();
    refreshPlayerPosition();
}

void BattleRoyaleTransportBot::tryGrabPlayerIfAllDataPresent()
{
    if (_carryingPlayer || !State()->HasPickedUpTarget || State()->PickedUpCharacterId.Get().IsNone())
        return;
    if (TheSession().IsClient())
        CollectParticles->Play();
    Character* robot = CharacterTracker::Instance()->GetCharacterWithNetworkID(State()->PickedUpCharacterId);
    FirstPersonMover* passenger = robot ? robot->As<FirstPersonMover>() : nullptr;
    if (passenger && passenger->IsInitialized() && passenger->IsAttachedAndAlive())
        parentCharacterToUs(*passenger);
}

void BattleRoyaleTransportBot::refreshPlayerPosition()
{
    if (!_carryingPlayer || !_carryingPlayer->IsAttachedAndAlive() || !_carryingPlayer->IsInitialized())
        return;
    if (const Object* head = headTopOf(_carryingPlayer))
        _carryingPlayer->Self().SetPosition(_carryingPlayer->Position() + GarbageHeadAttachPoint->Position() -
                                            head->Position());
}

void BattleRoyaleTransportBot::onHasPickedUpTargetChanged()
{
    if (State()->HasPickedUpTarget)
        tryGrabPlayerIfAllDataPresent();
    else
        releasePlayer();
}

void BattleRoyaleTransportBot::releasePlayer()
{
    if (!_carryingPlayer)
        return;
    if (IsOwner())
        State()->HasPickedUpTarget = false;
    Object& passenger = _carryingPlayer->Self();
    passenger.SetParent(LevelSpecificWorldRoot::Root());
    passenger.SetRotation(Quaternion::FromEuler({0, passenger.Euler().Y, 0}));
    _carryingPlayer->UnSetGrabbedByGarbageBot();
    _carryingPlayer = nullptr;
}

// --- Appearance ---

void BattleRoyaleTransportBot::refreshBodyBasedOnWinCount()
{
    const BattleRoyaleGarbageBotCustomizationManager& bodies = *BattleRoyaleGarbageBotCustomizationManager::Instance();
    const int wins = State()->LastBotStandingWinCount;
    BodyContainer->DestroyChildren();
    if (const Object* body = bodies.GetGarbageBotBodyTemplate(wins))
        App::Current().World.Instantiate(*body, Placement(*BodyContainer));
    Propeller->SetActive(bodies.HasPropeller(wins));
}

} // namespace tarnwick
