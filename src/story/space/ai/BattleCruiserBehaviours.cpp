/*
 * Carries out the optional manoeuvres of a ship: dashes, dodges, rolling slides, escorting and a
 * spoken remark. The timed ones share a pattern: once a start condition holds and the rest is
 * over, they set a flag and an end time, then press the ship's inputs in each tick until the flag
 * falls. Where a class returns that flag from its Disable methods, the controller reads it right
 * after UpdateBehaviour, so it takes the inputs back in the very tick in which the manoeuvre ends.
 */
#include "story/space/ai/BattleCruiserBehaviours.h"
#include "ai/CharacterTracker.h"
#include "ai/EscortSlotTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/ai/BattleCruiserAIController.h"

namespace tarnwick
{

// The base class runs first because _character is read right after it. The steering behaviours use
// _battleCruiserAI unchecked, so they need a BattleCruiserAIController as their controller.
void BattleCruiserAIBehaviour::Initialize(AIController& controller)
{
    AIBehaviour::Initialize(controller);
    _battleCruiserAI = controller.As<BattleCruiserAIController>();
    _battleCruiser = _character ? _character->As<BattleCruiserController>() : nullptr;
}

bool BattleCruiserAIBehaviour::hasAliveBattleCruiser() const
{
    return _battleCruiser && _battleCruiser->IsAttachedAndAlive() && _battleCruiser->HasInitializedCharacterModel();
}

void BattleCruiserAIBehaviour::trySay(const std::string& speechSequence)
{
    // A name of nothing but blanks counts as empty. _battleCruiser is not checked here, so the
    // caller must have done that.
    if (!Trim(speechSequence).empty() && !SpeechAudioManager::Instance()->IsAnyoneSpeaking())
        _battleCruiser->PlaySpeechSequence(speechSequence, _battleCruiser);
}

// --- Dashes ---

void DashingBattleCruiserBehaviour::Describe(TypeOf<DashingBattleCruiserBehaviour>& type)
{
    type.Field("WaitBetweenDashes", &DashingBattleCruiserBehaviour::WaitBetweenDashes);
    type.Field("MaxDashDuration", &DashingBattleCruiserBehaviour::MaxDashDuration);
    type.Field("DistanceToStopDashing", &DashingBattleCruiserBehaviour::DistanceToStopDashing);
    type.Field("SpeechToTrigger", &DashingBattleCruiserBehaviour::SpeechToTrigger);
}

bool DashingBattleCruiserBehaviour::mayStartDash() const { return !_isDashing && Time().Now > _timeToEnableDash; }

void DashingBattleCruiserBehaviour::startDash()
{
    _isDashing = true;
    // The rest is counted from the latest possible end: a dash begun at 10, with 3 seconds at most
    // and a wait of 5, can be repeated after 18, even if it stopped at 11.
    _timeToStopDash = Time().Now + MaxDashDuration;
    _timeToEnableDash = _timeToStopDash + WaitBetweenDashes;
    trySay(SpeechToTrigger);
}

void BoostTowardsPlayerBehaviour::Describe(TypeOf<BoostTowardsPlayerBehaviour>& type)
{
    type.Base<DashingBattleCruiserBehaviour>();
    type.Field("DistanceToTrigger", &BoostTowardsPlayerBehaviour::DistanceToTrigger);
}

void BoostTowardsPlayerBehaviour::UpdateBehaviour(Character&, const Vector3& positionDiff, float relativeRotationX,
                                                  float relativeRotationY)
{
    if (!hasAliveBattleCruiser())
        return;
    const float distance = positionDiff.Length();
    // Claims by other behaviours count at the start only, and just those earlier in the list are
    // known by now. A dash that has begun is not broken off for them.
    if (mayStartDash() && distance > DistanceToTrigger && relativeRotationY < 20 && relativeRotationX < 20 &&
        _battleCruiser->HasShields() && !_battleCruiserAI->IsMovementInputDisabledByAIBehaviourThisFrame() &&
        !_battleCruiserAI->IsTurningInputDisabledByAIBehaviourThisFrame())
        startDash();
    if (!_isDashing)
        return;
    _battleCruiser->SetJetPackKeyHeld(true);
    // With a trigger distance of 300 and a stop distance of 100, a dash starts beyond 300 and ends
    // below 100, or earlier when its time is up.
    _isDashing = distance >= DistanceToStopDashing && Time().Now <= _timeToStopDash;
}

void RamBattleCruiserBehaviour::Describe(TypeOf<RamBattleCruiserBehaviour>& type)
{
    type.Base<DashingBattleCruiserBehaviour>();
}

void RamBattleCruiserBehaviour::Initialize(AIController& controller)
{
    DashingBattleCruiserBehaviour::Initialize(controller);
    // Without this, the initial -1 would allow a ram in the first tick.
    _timeToEnableDash = Time().Now + WaitBetweenDashes;
}

void RamBattleCruiserBehaviour::UpdateBehaviour(Character&, const Vector3& positionDiff, float relativeRotationX,
                                                float relativeRotationY)
{
    if (!hasAliveBattleCruiser())
        return;
    const float ax = std::abs(relativeRotationX), ay = std::abs(relativeRotationY);
    if (mayStartDash() && _battleCruiser->HasShields() && ax < 10 && ay < 10)
    {
        startDash();
        // A value left from the last ram would end this one at once if the opponent is farther
        // away than DistanceToStopDashing.
        _hasPassedTarget = false;
    }
    if (!_isDashing)
        return;
    _battleCruiser->SetJetPackKeyHeld(true);
    _battleCruiser->SetVerticalMovement(1);
    _battleCruiserAI->RotateTowardsTarget(relativeRotationX, relativeRotationY);
    // Stays set once the opponent has been more than 90 degrees off the nose, because the steering
    // above brings the nose round again. With a stop distance of 200, being 250 away on the
    // approach ends nothing, but 210 after passing does.
    _hasPassedTarget |= ax > 90 || ay > 90;
    if (Time().Now > _timeToStopDash || (_hasPassedTarget && positionDiff.Length() > DistanceToStopDashing))
        _isDashing = false;
}

void DashAwayFromPlayerBattleCruiserBehaviour::Describe(TypeOf<DashAwayFromPlayerBattleCruiserBehaviour>& type)
{
    type.Base<DashingBattleCruiserBehaviour>();
    type.Field("DistanceToTrigger", &DashAwayFromPlayerBattleCruiserBehaviour::DistanceToTrigger);
}

void DashAwayFromPlayerBattleCruiserBehaviour::UpdateBehaviour(Character&, const Vector3& positionDiff,
                                                               float relativeRotationX, float relativeRotationY)
{
    if (!hasAliveBattleCruiser())
        return;
    const float distance = positionDiff.Length();
    if (mayStartDash() && (distance < DistanceToTrigger || !_battleCruiser->HasShields()))
        startDash();
    if (!_isDashing)
        return;
    _battleCruiser->SetJetPackKeyHeld(true);
    const float turn = _battleCruiserAI->ConstantTurnSpeed;
    // Positive angles lie to the right, so an opponent 5 degrees to the right gives -turn and the
    // nose swings left. From 20 degrees on, no new sideways input is set.
    if (std::abs(relativeRotationY) < 20)
        _battleCruiser->SetHorizontalCursorMovement(relativeRotationY > 0 ? -turn : turn);
    if (std::abs(relativeRotationX) < 20)
        _battleCruiser->SetVerticalCursorMovement(relativeRotationX > 0 ? -turn : turn);
    _isDashing = distance <= DistanceToStopDashing && Time().Now <= _timeToStopDash;
}

// --- Dodging ---

void EvasiveManeuversBattleCruiserBehaviour::Describe(TypeOf<EvasiveManeuversBattleCruiserBehaviour>& type)
{
    type.Field("TimeToEvade", &EvasiveManeuversBattleCruiserBehaviour::TimeToEvade);
    type.Field("EvadeCooldown", &EvasiveManeuversBattleCruiserBehaviour::EvadeCooldown);
    type.Field("SpeechSequenceID", &EvasiveManeuversBattleCruiserBehaviour::SpeechSequenceID);
}

void EvasiveManeuversBattleCruiserBehaviour::Initialize(AIController& controller)
{
    BattleCruiserAIBehaviour::Initialize(controller);
    _timeToEnableEvading = Time().Now + 2;
}

void EvasiveManeuversBattleCruiserBehaviour::startEvading()
{
    _isEvading = true;
    _timeToStopEvading = Time().Now + TimeToEvade;
    _timeToEnableEvading = _timeToStopEvading + EvadeCooldown;
    // Drawn once for the whole manoeuvre; a draw in each tick would keep reversing the roll.
    _isRollingRight = Chance().Value() < 0.5f;
    // While this ship evades, the controller leaves the weapon keys alone, so a laser key held by
    // a running burst has to be released here.
    _battleCruiser->SetAttackShipLaserKeyHeld(false);
    trySay(SpeechSequenceID);
}

void EvasiveManeuversBattleCruiserBehaviour::UpdateBehaviour(Character&, const Vector3&, float relativeRotationX,
                                                             float relativeRotationY)
{
    if (!hasAliveBattleCruiser())
        return;
    // Shields matter for the start only: if they return during the manoeuvre, it goes on until its
    // time is up.
    if (!_isEvading && !_battleCruiser->HasShields() && Time().Now > _timeToEnableEvading)
        startEvading();
    if (!_isEvading)
        return;
    const float turn = 2 * _battleCruiserAI->ConstantTurnSpeed;
    // Turns across the line of fire, neither towards the attacker nor directly away.
    const auto looking = [turn](float degrees)
    {
        // On the horizontal axis, an opponent 30 degrees to the right gives -turn, 90 gives 0 and
        // 130 gives turn, which drives it into the band between 70 and 110 degrees off the nose.
        const float away = degrees > 0 ? -turn : turn;
        return std::abs(degrees) < 70 ? away : std::abs(degrees) > 110 ? -away : 0;
    };
    _battleCruiser->SetHorizontalCursorMovement(looking(relativeRotationY));
    _battleCruiser->SetVerticalCursorMovement(looking(relativeRotationX));
    _battleCruiser->SetShipRollRightHeld(_isRollingRight);
    _battleCruiser->SetShipRollLeftHeld(!_isRollingRight);
    _battleCruiser->SetJetPackKeyHeld(true);
    _battleCruiser->SetVerticalMovement(1);
    _isEvading = Time().Now <= _timeToStopEvading;
}

void RollAndStrafeRandomlyBattleCruiserBehaviour::Describe(TypeOf<RollAndStrafeRandomlyBattleCruiserBehaviour>& type)
{
    type.Field("TimeToStrafe", &RollAndStrafeRandomlyBattleCruiserBehaviour::TimeToStrafe);
    type.Field("WaitBetweenStrafes", &RollAndStrafeRandomlyBattleCruiserBehaviour::WaitBetweenStrafes);
}

void RollAndStrafeRandomlyBattleCruiserBehaviour::Initialize(AIController& controller)
{
    BattleCruiserAIBehaviour::Initialize(controller);
    _timeToEnableStrafing = Time().Now + WaitBetweenStrafes;
}

void RollAndStrafeRandomlyBattleCruiserBehaviour::UpdateBehaviour(Character&, const Vector3&, float, float)
{
    // The times run on while an earlier behaviour has the movement, so an interrupted slide is not
    // made up for.
    if (!hasAliveBattleCruiser() || _battleCruiserAI->IsMovementInputDisabledByAIBehaviourThisFrame())
        return;
    if (!_isStrafing && Time().Now > _timeToEnableStrafing)
    {
        _isStrafing = true;
        _timeToStopStrafing = Time().Now + TimeToStrafe;
        _timeToEnableStrafing = _timeToStopStrafing + WaitBetweenStrafes;
        _isStrafingLeft = Chance().Value() <= 0.5f;
        _isRollingLeft = Chance().Value() <= 0.5f;
    }
    if (!_isStrafing)
        return;
    _battleCruiser->SetHorizontalMovement(_isStrafingLeft ? -1 : 1);
    _battleCruiser->SetShipRollLeftHeld(_isRollingLeft);
    _battleCruiser->SetShipRollRightHeld(!_isRollingLeft);
    _isStrafing = Time().Now <= _timeToStopStrafing;
}

// --- Escorts ---

void EscortAllyBattleCruiserBehaviour::Describe(TypeOf<EscortAllyBattleCruiserBehaviour>& type)
{
    type.Field("WaitBetweenAllyRefreshes", &EscortAllyBattleCruiserBehaviour::WaitBetweenAllyRefreshes);
    type.Field("EscortDistance", &EscortAllyBattleCruiserBehaviour::EscortDistance);
    type.Field("FireSecondaryWeaponConstantly", &EscortAllyBattleCruiserBehaviour::FireSecondaryWeaponConstantly);
}

void EscortAllyBattleCruiserBehaviour::lookForAlly()
{
    // The first search is immediate because the time starts at 0. A search that finds nobody uses
    // up the wait, too.
    if (Time().Now < _timeToRefreshAlly)
        return;
    _timeToRefreshAlly = Time().Now + WaitBetweenAllyRefreshes;
    _ally = SpaceCombatManager::Instance()->GetClosestAllyWorthEscortingTo(*_battleCruiser);
    if (!_ally)
        return;
    _escortSlotTracker = _ally->GetEscortSlotTracker();
    // keepStation asks the tracker for this ship's index, so the ship has to be entered first.
    _escortSlotTracker->AddEscortingCharacter(*_battleCruiser);
}

void EscortAllyBattleCruiserBehaviour::UpdateBehaviour(Character&, const Vector3&, float relativeRotationX,
                                                       float relativeRotationY)
{
    if (!_battleCruiser)
        return;
    if (!_ally)
        lookForAlly();
    if (!_ally)
        return;
    // Without an ally the Disable methods return false, so the controller fights normally from
    // this same tick on, until lookForAlly finds another ship.
    if (!_ally->IsAlive())
    {
        _ally = nullptr;
        _escortSlotTracker = nullptr;
        return;
    }
    keepStation();
    // These are the angles to the opponent: the nose follows the opponent, while the movement
    // keeps the place beside the ally.
    _battleCruiserAI->RotateTowardsTarget(relativeRotationX, relativeRotationY);
    if (FireSecondaryWeaponConstantly)
        _battleCruiser->SetAttackShipRocketKeyHeld(true);
}

void EscortAllyBattleCruiserBehaviour::keepStation()
{
    Vector3 side;
    // Right, left and above for indices 0 to 2. Any other index goes below, so indices 3 and 4
    // would share one place.
    switch (_escortSlotTracker->GetEscortingCharacterIndex(*_battleCruiser))
    {
    case 0:
        side = _ally->Right();
        break;
    case 1:
        side = -_ally->Right();
        break;
    case 2:
        side = _ally->Up();
        break;
    default:
        side = -_ally->Up();
    }
    Vector3 station = _battleCruiser->Self().PointToLocal(_ally->Position() + side * EscortDistance);
    // Rolls until its place next to the ally is on its sideways axis, on either side.
    const float angle = std::atan2(station.Y, station.X) * RadiansToDegrees;
    // Takes the shorter way to either side. A place at 30 degrees gives -30, a roll to the left.
    // At 174 the way to 0 would be -174, so it aims for 180 instead and gets 6, a roll to the
    // right.
    float roll = DeltaAngle(angle, 0);
    if (std::abs(roll) > 90)
        roll = DeltaAngle(angle, 180);
    _battleCruiser->SetShipRollRightHeld(roll > 0);
    _battleCruiser->SetShipRollLeftHeld(roll < 0);
    // Thrust is set only sideways and forwards, so height is dropped here and left to the roll.
    // The unit vector gives full thrust at any distance: (3, 5, 4) becomes (0.6, 0, 0.8).
    station.Y = 0;
    station = station.Unit();
    _battleCruiser->SetHorizontalMovement(station.X);
    _battleCruiser->SetVerticalMovement(station.Z);
}

// --- Comments ---

void CommentOnPlayerShieldLossBehaviour::Describe(TypeOf<CommentOnPlayerShieldLossBehaviour>& type)
{
    type.Field("SpeechSequenceID", &CommentOnPlayerShieldLossBehaviour::SpeechSequenceID);
}

void CommentOnPlayerShieldLossBehaviour::Initialize(AIController& controller)
{
    BattleCruiserAIBehaviour::Initialize(controller);
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::PlayerBattlecruiserLostShieldsFromMissile, this,
                                                     &CommentOnPlayerShieldLossBehaviour::onPlayerLostShields);
}

// Called by the event instead of the AI's tick, so it has to check the AI and the ship itself
// before trySay uses the ship.
void CommentOnPlayerShieldLossBehaviour::onPlayerLostShields()
{
    // Hidden ships of other battles hear this, too, and so does the barge of the lesson, which has nobody aboard.
    if (_battleCruiserAI && _battleCruiserAI->IsActiveAndEnabled() && _battleCruiser &&
        _battleCruiser->IsAttachedAndAlive() && CharacterTracker::Instance()->GetNumEnemyCharactersAlive() > 1)
        trySay(SpeechSequenceID);
}

} // namespace tarnwick
