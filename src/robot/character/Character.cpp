/*
 * Holds what robots of different kinds share and decides who drives them, whose side they are on
 * and when they count as dead. Attached and Detached keep _isDetached and the tracker in line with
 * the network, and questions such as GetPlayFabID check for detachment before they touch State()
 * or Net(). Look input and direction keys end up in the virtual keys of the robot and its mounts.
 * On a client, the server's word that a robot is dead only starts a clock; OnFrame then decides
 * when to call Kill.
 */
#include "robot/character/Character.h"
#include "ai/AIController.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "ai/EscortSlotTracker.h"
#include "combat/AutomatedLaserManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Texture.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerSpectateManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/PlayerInputController.h"
#include "upgrades/ArmorOverride.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

namespace
{
/// Game time after which a client accepts the server's word that a robot is dead.
constexpr double killedByServerTimeout = 2;
} // namespace

void Character::Describe(TypeOf<Character>& type)
{
    type.Field("CharacterType", &Character::CharacterType);
    type.Field("CharacterCategory", &Character::CharacterCategory);
    type.Field("CharacterName", &Character::CharacterName);
    type.Field("CharacterPortraitSprite", &Character::CharacterPortraitSprite);
    type.Field("IsPlayerTeam", &Character::IsPlayerTeam);
    type.Field("IsNeutral", &Character::IsNeutral);
    type.Field("MaxSpeed", &Character::MaxSpeed);
    type.Field("MaxLegsRotation", &Character::MaxLegsRotation);
    type.Field("CollisionRadius", &Character::CollisionRadius);
    type.Field("SpawnID", &Character::SpawnID);
    type.Field("SpawnCost", &Character::SpawnCost);
    type.Field("MinTwitchAutoSpawnTier", &Character::MinTwitchAutoSpawnTier);
    type.Field("MaxTwitchAutoSpawnTier", &Character::MaxTwitchAutoSpawnTier);
    type.Field("EliteBitsCost", &Character::EliteBitsCost);
    type.Field("NameTagAttachOverride", &Character::NameTagAttachOverride);
    type.Field("KickedVelocityMagnitude", &Character::KickedVelocityMagnitude);
    type.Field("DisableMindTransfers", &Character::DisableMindTransfers);
    type.Field("DisableMindTransfersIfInactive", &Character::DisableMindTransfersIfInactive);
    type.Field("CanBeEscorted", &Character::CanBeEscorted);
    type.Field("SupportPartialMoveSpeed", &Character::SupportPartialMoveSpeed);
}

// --- Identity ---

bool Character::IsDetached() const { return _isDetached || EntityBehaviour::IsDetached(); }

bool Character::IsAliveAndNotAIControlled() const { return IsAttachedAndAlive() && !IsAIControlled(); }

bool Character::IsAIControlled() const { return State() && !IsDetached() && State()->IsAIControlled; }

bool Character::IsAIEnabled() const { return _aiController && _aiController->IsEnabled(); }

bool Character::IsPlayer() const { return IsPlayerTeam && !IsNeutral && !IsDetached() && !IsAIControlled(); }

bool Character::IsMainPlayer() const { return CharacterTracker::Instance()->GetPlayer() == this; }

bool Character::IsOnSameTeam(const Character& character) const
{
    if (IsPlayerTeam != character.IsPlayerTeam)
        return false;
    if (!GameModeManager::IsNonCoopMultiplayer())
        return true;
    // Outside co-op, robots with the same flag are still opponents if both have a player and the
    // ids differ: "A" and "B" fight each other, but "A" and an empty id are on the same team.
    const std::string player = GetPlayFabID(), other = character.GetPlayFabID();
    return player.empty() || other.empty() || player == other;
}

std::string Character::GetPlayFabID() const { return IsDetached() ? std::string() : State()->PlayFabID.Get(); }

bool Character::IsBeingSpectated() const
{
    std::string spectated = MultiplayerSpectateManager::Instance()->GetCurrentlySpectatingCharacter();
    // Without the first test, an empty answer would match every robot that has no player.
    return !spectated.empty() && spectated == GetPlayFabID();
}

int Character::GetMultiplayerTeamIndex() const
{
    return MultiplayerPlayerInfoManager::Instance()->GetTeamIndex(GetPlayFabID());
}

NetworkId Character::GetNetworkID() const { return IsDetached() ? NetworkId() : Net().Id(); }

bool Character::HasNetworkID(NetworkId ownerID) const { return !_isDetached && IsAttached() && Net().Id() == ownerID; }

Connection* Character::GetControllerConnectionServer() const { return IsDetached() ? nullptr : Net().Controller(); }

bool Character::HasBeenDeadLessThan(float duration) const { return _isAlive || Time().Now - _timeOfDeath < duration; }

bool Character::IsValidMindTransferTarget() const
{
    if (DisableMindTransfers || (DisableMindTransfersIfInactive && !IsAIEnabled()))
        return false;
    return !AutomatedLaserManager::Instance()->IsTargetedByLaser(*this);
}

bool Character::HasEscortSlotOpen() const
{
    // Without a tracker, no slot can have been taken yet, so the question is answered without
    // creating one.
    return CanBeEscorted && (!_escortSlotTracker || _escortSlotTracker->HasFreeEscortSlot());
}

EscortSlotTracker& Character::GetEscortSlotTracker()
{
    if (!_escortSlotTracker)
        _escortSlotTracker = Self().Add<EscortSlotTracker>();
    return *_escortSlotTracker;
}

int Character::CompareByTargetCountAndDistanceToThis(const Character& character1, const Character& character2) const
{
    const AIManager& counts = *AIManager::Instance();
    auto sign = [](auto a, auto b) { return a < b ? -1 : a > b ? 1 : 0; };
    // A robot targeted by one enemy comes before one targeted by two, however far away it is.
    // Distance only decides a tie, and squared distances sort the same way without a root.
    if (int order = sign(counts.GetNumEnemiesTargetingCharacter(character1),
                         counts.GetNumEnemiesTargetingCharacter(character2)))
        return order;
    return sign(SquaredDistance(character1.Position(), Position()), SquaredDistance(character2.Position(), Position()));
}

// --- Drivers ---

void Character::EnableAI()
{
    if (_aiController)
        _aiController->SetEnabled(true);
}

void Character::DisableAI()
{
    if (_aiController)
        _aiController->SetEnabled(false);
}

void Character::DisableInput()
{
    // Switches off both drivers. EnablePlayerInput only undoes the second step, so the AI stays
    // off until EnableAI.
    DisableAI();
    TakeFromPlayer(HeldBy::Game);
}

void Character::EnablePlayerInput()
{
    ReturnToPlayer(HeldBy::Game);
    DispatchEvent(GlobalEvents::PlayerInputEnabled);
}

void Character::TakeFromPlayer(HeldBy owner)
{
    // A set rather than a counter: an owner that takes twice still returns once. The entry is kept
    // even if there is no PlayerInputController.
    _takenBy.insert(owner);
    if (PlayerInputController* input = Find<PlayerInputController>())
        input->SetEnabled(false);
}

void Character::ReturnToPlayer(HeldBy owner)
{
    _takenBy.erase(owner);
    // If Game and Glance both hold the player and Glance returns it, Game remains in the set and
    // the input stays off.
    if (PlayerInputController* input = Find<PlayerInputController>())
        input->SetEnabled(_takenBy.empty());
}

void Character::WaitThenActivateAI(float waitTime) { Start(waitThenActivateAI(waitTime)); }

Routine Character::waitThenActivateAI(float waitTime)
{
    co_await Seconds(waitTime);
    // The robot may have died or been detached during the wait.
    if (IsAttachedAndAlive())
        EnableAI();
}

// --- Keys ---

void Character::SetUpKeyDown(bool value)
{
    _upKeyDown = value;
    // Releasing forwards while backwards is still held gives -1 at once, not 0. That is why the
    // state of both keys is remembered.
    SetVerticalMovement(value ? 1.0f : _downKeyDown ? -1.0f : 0.0f);
}

void Character::SetDownKeyDown(bool value)
{
    _downKeyDown = value;
    SetVerticalMovement(_upKeyDown ? 1.0f : value ? -1.0f : 0.0f);
}

void Character::SetRightKeyDown(bool value)
{
    _rightKeyDown = value;
    SetHorizontalMovement(value ? 1.0f : _leftKeyDown ? -1.0f : 0.0f);
}

void Character::SetLeftKeyDown(bool value)
{
    _leftKeyDown = value;
    SetHorizontalMovement(_rightKeyDown ? 1.0f : value ? -1.0f : 0.0f);
}

void Character::SetVerticalCursorMovement(float value)
{
    // Adds instead of overwriting, so that several frames between two commands all count. Each
    // mount along the chain gets the same amount, and the chain has to end in null.
    for (Character* robot = this; robot; robot = robot->_forwardKeysToCharacter)
        robot->_verticalCursorMovement += value;
}

void Character::SetHorizontalCursorMovement(float value)
{
    for (Character* robot = this; robot; robot = robot->_forwardKeysToCharacter)
        robot->_horizontalCursorMovement += value;
}

void Character::ResetInputKeys()
{
    ClearSeenKeys();
    ClearHeldKeys();
}

// --- Lifecycle ---

void Character::OnCreated()
{
    _timeCreated = Time().Now;
    _rigidBody = Find<RigidBody>();
    _aiController = Find<AIController>();
    _energySource = Find<EnergySource>();
}

void Character::OnEnabled()
{
    // Does nothing the first time, as _isDetached starts out false. It matters when the server
    // enables a robot again after a detachment: the robot is attached once more, and control is
    // taken again if this peer ever had it.
    if (!_isDetached || !TheSession().IsServer())
        return;
    Net().Attach();
    if (_hasEverHadLocalControl)
        Net().TakeControl();
    if (!IsPlayerTeam && State())
        State()->IsAIControlled = true;
}

void Character::OnStarted()
{
    if (CharacterTracker* tracker = CharacterTracker::Instance(); !tracker)
        TheLog().Error("CharacterTracker.Instance is null!");
    else if (!State() || !State()->HasBeenKilled)
        tracker->TrackLivingCharacter(*this);
    DispatchEvent(GlobalEvents::CharacterStarted, this);
}

void Character::OnFrame()
{
    if (_isAlive && _timeKilledByServer > 0 && TheSession().IsClient() && hasBeenKilledByServer())
        Kill(nullptr, DamageSourceType::None, -1);
    updateCameraLookAt();
}

void Character::OnDestroyed()
{
    if (CharacterTracker* tracker = CharacterTracker::Instance())
        tracker->StopTrackingCharacter(*this);
}

void Character::Attached()
{
    if ((TheSession().IsClient() && State()->IsAIControlled) || GameModeManager::ShouldDisableAllAIOnStart())
        DisableAI();
    _isDetached = false;
    State()->HasBeenKilled.AddCallback(this, &Character::onHasBeenKilledChanged);
    if (!State()->HasBeenKilled) // a player who has just joined also receives robots that died before
        CharacterTracker::Instance()->TrackLivingCharacter(*this);
}

void Character::Detached()
{
    _isDetached = true;
    if (CharacterTracker* tracker = CharacterTracker::Instance();
        tracker && GameModeManager::ShouldStopTrackingDetachedCharacters())
        tracker->StopTrackingCharacter(*this);
}

// The second flag survives ControlLost, so that OnEnabled can take control back later.
void Character::ControlGained() { _hasLocalControl = _hasEverHadLocalControl = true; }

void Character::ControlLost() { _hasLocalControl = false; }

void Character::onHasBeenKilledChanged()
{
    // Only the time is noted, so that messages still on their way can arrive first. The field
    // starts at -1, and OnFrame ignores it until it is positive.
    if (State() && State()->HasBeenKilled)
        _timeKilledByServer = Time().Now;
}

bool Character::hasBeenKilledByServer() const
{
    // If the news came at 10, this is true from just after 12 in any case. It is true earlier once
    // the last wound has been told, unless a laser has fired at the robot.
    return Time().Now - _timeKilledByServer > killedByServerTimeout ||
           (_isLastWoundTold && !AutomatedLaserManager::Instance()->HasLaserFiredAt(*this)); // the laser kills it
}

void Character::DestroyIfAlive()
{
    if (IsAttachedAndAlive())
        Self().Destroy();
}

// --- Defaults for most kinds ---

std::vector<Ref<Object>> Character::GetArmorTemplatesUsed() const
{
    const ArmorOverride* own = Find<ArmorOverride>();
    return own ? own->ArmorPieces : std::vector<Ref<Object>>();
}

// This and the next two use the RigidBody without checking for it, so a kind of robot that has
// none must override them.
void Character::SetVelocity(const Vector3& value) { _rigidBody->SetVelocity(value); }

void Character::AddVelocity(const Vector3& velocityToAdd) { _rigidBody->AddVelocity(velocityToAdd); }

Vector3 Character::GetVelocity() const { return _rigidBody->Velocity(); }

void Character::SendFalling(const Vector3& direction, float powerMultiplier, float /*stayDownMultiplier*/,
                            float verticalForceAddition, Character* characterWhoKickedUs)
{
    _characterWhoKickedUsServer = characterWhoKickedUs;
    // The sum is normalised, so verticalForceAddition changes the angle but not the speed.
    // Direction (1, 0, 0) with an addition of 1 points up at 45 degrees; with a magnitude of 10
    // and a power of 2, the speed is 20. It replaces the previous velocity.
    SetVelocity((direction + Vector3::Up() * verticalForceAddition).Unit() * KickedVelocityMagnitude * powerMultiplier);
}

MechBodyPart* Character::GetCentralBodyPartForExplosion() const { return FindBelow<MechBodyPart>(); }

Object* Character::GetCameraHolderTemplate() const
{
    throw std::logic_error("GetCameraHolderTemplate must be overridden in subclasses");
}

float Character::GetRotationDiffFromMove(bool movedThisFrame, bool isMovingBack, bool isMovingForward,
                                         bool isMovingLeft, bool isMovingRight, const Vector3& moveDirection) const
{
    if (!movedThisFrame)
        return 0;
    float target = YawOf(moveDirection);
    // Only straight back reverses the legs: facing 0 and moving towards 180 gives a target of 360,
    // so the legs stay at 0. Back and sideways, towards 135, is not reversed, and a limit of 90
    // cuts it to 90.
    if (!isMovingForward && !isMovingLeft && !isMovingRight)
    {
        if (!isMovingBack)
            return 0;
        target += 180; // it walks backwards
    }
    // std::clamp requires that MaxLegsRotation is not negative.
    return std::clamp(DeltaAngle(YawOf(Forward()), target), -MaxLegsRotation, MaxLegsRotation);
}

} // namespace tarnwick
