#include "story/space/BattleCruiserController.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/ui/Sprite.h"
#include "flow/GameModeManager.h"
#include "robot/character/PlayerCameraManager.h"
#include "story/CutSceneManager.h"
#include "story/space/BattleCruiserCharacterModel.h"
#include "story/space/BattleCruiserLocationUIMarker.h"
#include "story/space/PlanetCollider.h"
#include "story/space/SpaceCombatManager.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

namespace
{
/// Seconds until the engines have recovered from a missile hit.
constexpr float thrustRecovery = 3;
/// The point on the screen where the player aims, and how far from it an enemy still counts as being in their sights.
constexpr Vector2 aimPoint(0.5f, 0.42f);
constexpr float aimZone = 0.5f;

/// The rotation that leads back to zero, in degrees.
Vector3 toRest(const Object& thing)
{
    const Vector3 angles = thing.LocalEuler();
    return {DeltaAngle(angles.X, 0), DeltaAngle(angles.Y, 0), DeltaAngle(angles.Z, 0)};
}

void turnInOwnSpace(Object& thing, const Vector3& degrees)
{
    thing.SetLocalRotation((thing.LocalRotation() * Quaternion::FromEuler(degrees)).Unit());
}
} // namespace

void BattleCruiserController::Describe(TypeOf<BattleCruiserController>& type)
{
    using Self = BattleCruiserController;
    type.Base<Character>();
    type.Field("PortraitSprite", &Self::PortraitSprite);
    type.Field("SpeakerName", &Self::SpeakerName);
    type.Field("EquippedWeapons", &Self::EquippedWeapons);
    type.Field("CharacterModelTemplate", &Self::CharacterModelTemplate);
    type.Field("CharacterModelTemplatePC", &Self::CharacterModelTemplatePC);
    type.Field("LocationUIMarkerTemplate", &Self::LocationUIMarkerTemplate);
    type.Field("RotationPerCursorMovement", &Self::RotationPerCursorMovement);
    type.Field("RotationPerControllerMovement", &Self::RotationPerControllerMovement);
    type.Field("ForwardAcceleration", &Self::ForwardAcceleration);
    type.Field("SidewaysAcceleration", &Self::SidewaysAcceleration);
    type.Field("RollSpeed", &Self::RollSpeed);
    type.Field("MaxVelocity", &Self::MaxVelocity);
    type.Field("MinVelocityForRamDamage", &Self::MinVelocityForRamDamage);
    type.Field("InsaneMaxVelocityMultiplier", &Self::InsaneMaxVelocityMultiplier);
    type.Field("DashMaxVelocity", &Self::DashMaxVelocity);
    type.Field("DashAcceleration", &Self::DashAcceleration);
    type.Field("DashEnergyDrain", &Self::DashEnergyDrain);
    type.Field("MinEnergyToDash", &Self::MinEnergyToDash);
    type.Field("StartEnergy", &Self::StartEnergy);
    type.Field("BattlecruiserGarbagePusher", &Self::BattlecruiserGarbagePusher);
    type.Field("WaitBeforeReplacingRepairRobot", &Self::WaitBeforeReplacingRepairRobot);
}

void BattleCruiserController::Attached()
{
    Character::Attached();
    State()->Transform.Bind(&Self());
    _currentAimAssistMultiplier = 1;
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::SpeechSequenceStarted, this,
                                                         &BattleCruiserController::onSpeechSequenceStarted);
}

void BattleCruiserController::OnDestroyed()
{
    destroyLocationMarker();
    Character::OnDestroyed();
}

void BattleCruiserController::OnFrame()
{
    if (!_hasInitializedCharacterModel)
        createCharacterModel();
    Character::OnFrame();
    if (IsAttachedAndAlive())
        steer();
}

void BattleCruiserController::createCharacterModel()
{
    if (IsMainPlayer())
    {
        createPlayerCamera(true);
        if (_cameraHolderTransform)
        {
            _cameraHolderTransform->SetLocalPosition({});
            _cameraHolderTransform->SetLocalEuler({});
        }
    }
    const bool isRich = !GameVersionManager::IsConsoleBuild() && CharacterModelTemplatePC;
    _characterModel =
        App::Current().World.Instantiate(isRich ? *CharacterModelTemplatePC : *CharacterModelTemplate, Self());
    _characterModel->Initialize(*this);
    OnNewBodyPartCreated();
    _hasInitializedCharacterModel = true;
    if (IsPlayerTeam) // a level makes it an ally only after creating it
        destroyLocationMarker();
    if (EnergySource* energy = GetEnergySource())
        energy->SetMaxEnergy(StartEnergy);
}

Object* BattleCruiserController::GetCameraHolderTemplate() const
{
    return PlayerCameraManager::Instance()->BattleCruiserCameraTemplate;
}

void BattleCruiserController::setCameraFlag(const char* name, bool value)
{
    if (_cameraHolderAnimator)
        _cameraHolderAnimator->SetBool(name, value);
}

void BattleCruiserController::SetMovementSimulationDisabled(bool value)
{
    _isMovementSimulationDisabled = value;
    _velocity = {};
}

// --- Energy ---

bool BattleCruiserController::CanAffordEnergyCost(float energyCost) const
{
    const EnergySource* energy = GetEnergySource();
    return !energy || energy->CanConsume(energyCost);
}

void BattleCruiserController::ConsumeEnergy(float energyCost)
{
    if (EnergySource* energy = GetEnergySource())
        energy->Consume(energyCost);
}

// --- Turning, in each frame ---

void BattleCruiserController::steer()
{
    const float seconds = Time().Delta;
    float rate = 0;
    if (IsMainPlayer())
    {
        // Input from a mouse, touch screen or stick already includes the player's sensitivity and inversion.
        const bool usesController = InputManager::Instance() && InputManager::Instance()->IsControllerActive();
        rate = usesController ? RotationPerControllerMovement * updateAimAssist() : RotationPerCursorMovement;
        _usingAimAssist = _usingAimAssist && usesController;
        setCameraFlag("IsZoomingInOnTarget", _usingAimAssist);
    }
    else
        rate = RotationPerCursorMovement * turnRateOfAI();

    const float rollKeys = (_isShipRollLeftHeld ? 1.0f : 0.0f) - (_isShipRollRightHeld ? 1.0f : 0.0f);
    const Vector3 turn(-rate * _verticalCursorMovement, rate * _horizontalCursorMovement,
                       seconds * RollSpeed * rollKeys);
    turnInOwnSpace(Self(), turn);
    if (_characterModel) // the body leans into the turn and springs back
        turnInOwnSpace(_characterModel->Self(), toRest(_characterModel->Self()) * seconds + turn * 0.05f);
    _shipRotationXSinceLastEngineRotation += turn.X;
    ClearLookMovement();
    _isShipRollLeftHeld = _isShipRollRightHeld = false;
}

float BattleCruiserController::turnRateOfAI() const
{
    const SpaceCombatManager* space = SpaceCombatManager::Instance();
    if (space && GameModeManager::ShouldReduceSpaceCombatDifficulty())
        return space->EnemyRotationMultiplierForNormalStoryMode;
    if (space && GameModeManager::ShouldSpaceCombatDifficultyBeInsane())
        return space->EnemyRotationMultiplierForInsaneStoryMode;
    return 1;
}

float BattleCruiserController::updateAimAssist()
{
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    if (!_enemyCharacterClosestToCenterView || Time().Now > _timeToRefreshCenterViewCharacter)
    {
        _enemyCharacterClosestToCenterView = everybody.GetEnemyAtClosestAngleInDirection(*this, Self(), 45);
        _timeToRefreshCenterViewCharacter = Time().Now + 0.15;
    }
    _usingAimAssist = false;
    float goal = everybody.GetNumEnemyCharactersAlive() >= 1 ? 1.5f : 1.0f;
    const Character* target = _enemyCharacterClosestToCenterView;
    if (_playerCamera && target && target->IsAttachedAndAlive())
    {
        const Vector3 seen = _playerCamera->ToViewport(target->Position());
        const float away = Distance(Vector2(seen.X, seen.Y), aimPoint);
        if (away < aimZone)
        {
            _usingAimAssist = true;
            goal = away + 0.5f;
        }
    }
    return _currentAimAssistMultiplier = Lerp(_currentAimAssistMultiplier, goal, 2 * Time().Delta);
}

// --- Moving, in each tick ---

void BattleCruiserController::OnPhysicsStep()
{
    if (!IsAttachedAndAlive() || !_hasInitializedCharacterModel)
        return;
    if (const CutSceneManager* scenes = CutSceneManager::Instance(); scenes && scenes->IsInCutscene())
    {
        destroyLocationMarker();
        if (IsMainPlayer())
            return; // otherwise, the ship would fly out of the scene
    }
    if (_isMovementSimulationDisabled)
        return;
    const float step = Time().Step;
    if (EnergySource* energy = GetEnergySource())
        energy->SimulateFillUpOverTime(step);
    const Vector3 before = _velocity;
    updateDash(step);
    thrust(step);
    updateEngineNozzles(step);
    _velocity = _velocity.Limited(getMaxVeclocity());
    _velocityFromEngines += _velocity - before;
    collideWithShips(step);
    collideWithPlanets();
    Self().SetPosition(Position() + _velocity * step);

    fireWeaponsFromKeys();
    if (_isHullDamaged && HasShields())
        trySendOutRepairRobot();
    if (!IsMainPlayer()) // an AI chooses its way in each tick, but the player's input is only read once a frame
        _verticalMovement = _horizontalMovement = 0;
    ClearOneShotKeys();
}

void BattleCruiserController::updateDash(float step)
{
    if (_jetpackKeyDown && !_isDashing && !CanAffordEnergyCost(MinEnergyToDash))
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::InsufficientEnergyAttempt, MinEnergyToDash);
    else
    {
        const float cost = step * DashEnergyDrain;
        const bool wasDashing = std::exchange(_isDashing, _jetpackKeyDown && CanAffordEnergyCost(cost));
        if (_isDashing)
            ConsumeEnergy(cost);
        if (_isDashing && !wasDashing)
            AudioManager::Instance()->PlayAt("DashActivate", Position(), 1, 0.7f);
    }
    if (_isDashing)
    {
        const float harder = GameModeManager::ShouldSpaceCombatDifficultyBeInsane() ? InsaneMaxVelocityMultiplier : 1;
        _velocity += Forward() * (DashAcceleration * harder * step);
    }
    _characterModel->SetDashVFXVisible(_isDashing);
    setCameraFlag("IsDashing", _isDashing);
}

void BattleCruiserController::thrust(float step)
{
    const auto sinceHit = static_cast<float>(Time().Now - _lastTimeHitByMissile);
    const float power = Clamp01(sinceHit / thrustRecovery) * step;
    _velocity += Forward() * (power * ForwardAcceleration * _verticalMovement) +
                 Right() * (power * SidewaysAcceleration * _horizontalMovement);
    if (const SpaceCombatManager* space = SpaceCombatManager::Instance())
        _velocity += space->GetPullTowardsBattle(Position(), _velocity) * step;
}

void BattleCruiserController::updateEngineNozzles(float step)
{
    const float pitched = std::exchange(_shipRotationXSinceLastEngineRotation, 0);
    Object* top = _characterModel->EngineTopTransform;
    if (!top)
        return;
    const Vector3 back = toRest(*top);
    const Vector3 turn(back.X * step - pitched * 0.2f, back.Y * step + _horizontalMovement * step * 10, 0);
    turnInOwnSpace(*top, turn);
    turnInOwnSpace(*_characterModel->EngineBottomTransform, turn);
}

float BattleCruiserController::getMaxVeclocity() const
{
    if (_isDashing)
        return DashMaxVelocity *
               (GameModeManager::ShouldSpaceCombatDifficultyBeInsane() ? InsaneMaxVelocityMultiplier : 1);
    const auto since = static_cast<float>(Time().Now - _startTimeForTempMaxVelocity);
    if (_tempMaxVelocityStartValue > 0 && since < _tempMaxVelocityDuration)
        return Lerp(_tempMaxVelocityStartValue, MaxVelocity, since / _tempMaxVelocityDuration);
    return MaxVelocity;
}

void BattleCruiserController::trySetTemporaryMaxVelocityFromCollision()
{
    const float speed = _velocity.Length();
    if (speed <= MaxVelocity)
        return;
    _tempMaxVelocityStartValue = speed;
    _startTimeForTempMaxVelocity = Time().Now;
    _tempMaxVelocityDuration = 1;
}

void BattleCruiserController::collideWithPlanets()
{
    const SpaceCombatManager* space = SpaceCombatManager::Instance();
    if (!space)
        return;
    for (const PlanetCollider* planet : space->GetPlanetColliders())
    {
        if (!planet)
            continue;
        const Vector3 away = Position() - planet->Position();
        if (away.Length() >= planet->GetCollisionRadius() + CollisionRadius)
            continue;
        _velocity = away.Unit() * planet->PushbackVelocity;
        trySetTemporaryMaxVelocityFromCollision();
        if (!IsMainPlayer() || Time().Now < _lastPlanetCollisionSoundTime + 2)
            continue;
        _lastPlanetCollisionSoundTime = Time().Now;
        AudioManager& audio = *AudioManager::Instance();
        const AudioLibrary& library = *AudioLibrary::Instance();
        audio.PlayClipGlobal(library.BattleCruiserGarbageCollisions);
        audio.PlayClipGlobal(library.BattleCruiserPlanetCollision, 0.33f);
    }
}

} // namespace tarnwick
