#include "robot/character/FirstPersonMover.h"
#include "ai/AIController.h"
#include "ai/CharacterRegistry.h"
#include "core/foundation/DebugManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/NumberUtils.h"
#include "core/util/PhysicsManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/MatchPlayers.h"
#include "robot/character/PlayerCameras.h"
#include "robot/character/PlayerInputController.h"
#include "robot/character/RobotPosture.h"
#include "robot/model/CharacterModel.h"
#include "ui/InterfaceRoot.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
/// From here on an axis counts as pushed.
constexpr float axisThreshold = 0.5f;
/// No hand looks about by more in a tick.
constexpr float mostLooking = 100000;
/// The share of the way that the model slides aside in a second.
constexpr float modelSlideSpeed = 5;
/// The share of its lag behind the feet that the body makes up for in a second.
constexpr float heightLagLoss = 14;

/// What came over the wire may be any number.
float sane(float value, float most) { return std::isfinite(value) ? std::clamp(value, -most, most) : 0.0f; }

void makeSane(FPMoveCommandInput& input)
{
    input.VerticalMovement = sane(input.VerticalMovement, 1);
    input.HorizontalMovement = sane(input.HorizontalMovement, 1);
    input.VerticalCursorMovement = sane(input.VerticalCursorMovement, mostLooking);
    input.HorizontalCursorMovement = sane(input.HorizontalCursorMovement, mostLooking);
    input.ScrollWheelDelta = sane(input.ScrollWheelDelta, mostLooking);
}
} // namespace

void FirstPersonMover::Describe(TypeOf<FirstPersonMover>& type)
{
    type.Base<Character>();
    type.Field("CenterOfCharacterOffset", &FirstPersonMover::CenterOfCharacterOffset);
    type.Field("AdditionalGroundedBuffer", &FirstPersonMover::AdditionalGroundedBuffer);
    type.Field("GravityMultiplier", &FirstPersonMover::GravityMultiplier);
    type.Field("JumpVelocity", &FirstPersonMover::JumpVelocity);
    type.Field("NotGroundedTimeToAllowJump", &FirstPersonMover::NotGroundedTimeToAllowJump);
    type.Field("BigTargetJumpAngle", &FirstPersonMover::BigTargetJumpAngle);
    type.Field("CursorRotationSpeedHorizontal", &FirstPersonMover::CursorRotationSpeedHorizontal);
    type.Field("CursorRotationSpeedVertical", &FirstPersonMover::CursorRotationSpeedVertical);
    type.Field("MinCameraTilt", &FirstPersonMover::MinCameraTilt);
    type.Field("MinCameraTiltHammer", &FirstPersonMover::MinCameraTiltHammer);
    type.Field("MaxCameraTilt", &FirstPersonMover::MaxCameraTilt);
    type.Field("HammerIdleRightFractionPerRotation", &FirstPersonMover::HammerIdleRightFractionPerRotation);
    type.Field("AttackSpeed", &FirstPersonMover::AttackSpeed).AtLeast(0.01);
    type.Field("RidingTorsoAttackOffset", &FirstPersonMover::RidingTorsoAttackOffset);
    type.Field("CharacterModelTemplate", &FirstPersonMover::CharacterModelTemplate);
    type.Field("FloorColliderOffserMultiplier", &FirstPersonMover::FloorColliderOffserMultiplier);
    type.Field("ScaleKickProbesWithCharacter", &FirstPersonMover::ScaleKickProbesWithCharacter);
    type.Field("KillOnHeadDamage", &FirstPersonMover::KillOnHeadDamage);
}

// --- Life ---

void FirstPersonMover::OnCreated()
{
    Character::OnCreated();
    _upgradeCollection = Find<UpgradeCollection>();
    _characterController = Find<CharacterCapsule>();
    if (_characterController)
    {
        _rayCastCollisionRadius = _characterController->Radius() * Self().LocalScale().X;
        _characterController->StoppedBy = static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask());
    }
    _cameraLookAtSpeedMultiplier = 1;
    createPlayerCamera(false);
}

void FirstPersonMover::OnEnabled()
{
    Character::OnEnabled();
    if (RobotPosture* posture = App::Current().Find<RobotPosture>())
        posture->Add(*this);
    if (_characterModel)
        RefreshWeaponAnimatorProperties();
}

void FirstPersonMover::OnDisabled()
{
    if (RobotPosture* posture = App::Current().Find<RobotPosture>())
        posture->Remove(*this);
}

void FirstPersonMover::OnDestroyed()
{
    _abilities.clear();
    Character::OnDestroyed();
}

void FirstPersonMover::Attached()
{
    Character::Attached();
    _state = &dynamic_cast<FirstPersonMoverState&>(*State());
    _state->Transform.Bind(&Self());
    if (IsOwner())
    {
        _state->HasInitialNetworkPackageBeenSent = true;
        _state->ActiveEmoteIndex = -1;
    }
    SetCameraHolderEnabled(false);
    DisableMainPlayerInput();
    listenToState();
    if (_state->IsAIControlled)
        SetCameraAnimatorEnabled(false);
    _simulationWaitingForLevelToSpawn = Neighbour<RunningGame>().IsSpawningCurrentLevel();
    refreshBeingSummonedByLink();
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (events && !std::exchange(_hasAddedEventListeners, true))
        events->AddEventListener(GlobalEvents::PlayerPushesGarbageSettingChanged, this,
                                 &FirstPersonMover::onPlayerPushesGarbageSettingUpdated);
}

void FirstPersonMover::ControlGained()
{
    Character::ControlGained();
    const bool isMultiplayer = GameModeManager::IsMultiplayer();
    if (IsAIControlled() || (!isMultiplayer && !IsMainPlayer()))
        return;
    SetCameraHolderEnabled(true);
    if (isMultiplayer && !TheSession().IsServer())
        SetPlayerCameraEnabled(true);
    EnableMainPlayerInput(false);
    CharacterRegistry& registry = Neighbour<CharacterRegistry>();
    if (isMultiplayer || !registry.IsAnyPlayerAlive())
        registry.SetPlayer(this);
    if (isWaitingForConstruction())
    {
        if (_cameraHolderAnimator)
            _cameraHolderAnimator->SetBool("UpgradingInMultiplayer", true);
    }
    else if (GameModeManager::ShouldPlayCloneActivationOnControlGained())
        playCloneActivationAnimation();
    Neighbour<InterfaceRoot>().RefreshCursorEnabled();
    if (!TheSession().IsServer())
        DispatchEvent(GlobalEvents::ClientGainedControlOfCharacter);
}

// --- The player's mind ---

void FirstPersonMover::SetToBeMainPlayer()
{
    SetCameraHolderEnabled(true);
    SetPlayerCameraEnabled(true);
    if (IsOwner() && !IsDetached())
        _state->IsAIControlled = false;
    EnableMainPlayerInput(true);
    DisableAI();
    IsPlayerTeam = true;
    IsNeutral = false;
    if (_energySource)
        _energySource->HasInfiniteEnergy = false;
    Neighbour<CharacterRegistry>().SetPlayer(this);
}

void FirstPersonMover::SetToNotBeMainPlayer(bool skipAIDisable)
{
    SetCameraHolderEnabled(false);
    SetPlayerCameraEnabled(false);
    DisableMainPlayerInput();
    if (!skipAIDisable && _aiController)
        _aiController->SetEnabled(true);
    Neighbour<CharacterRegistry>().SetPlayer(nullptr);
}

void FirstPersonMover::SetCameraHolderEnabled(bool isEnabled)
{
    const Session& session = TheSession();
    if (session.IsServer() && !session.IsSinglePlayer())
        SetPlayerCameraEnabled(isEnabled);
    else if (_cameraHolderTransform)
    {
        _cameraHolderTransform->SetActive(isEnabled);
        if (isEnabled)
            refreshCameraWeaponBools();
    }
    if (isEnabled)
        DispatchEvent(GlobalEvents::DestroyTemporaryPlayerCameras);
}

void FirstPersonMover::EnableMainPlayerInput(bool addPlayerControllerIfMissing)
{
    _playerInputController = Find<PlayerInputController>();
    if (!_playerInputController && addPlayerControllerIfMissing)
        _playerInputController = Self().Add<PlayerInputController>();
    if (_playerInputController)
        _playerInputController->SetEnabled(true);
    refreshPlayerGarbagePusher();
}

void FirstPersonMover::DisableMainPlayerInput()
{
    if (PlayerInputController* input = Find<PlayerInputController>())
        input->SetEnabled(false);
}

bool FirstPersonMover::IsPlayerInputEnabled() const
{
    return _playerInputController && _playerInputController->IsEnabled();
}

bool FirstPersonMover::IsPlayerCameraActive() const { return _playerCamera && _playerCamera->Self().IsActive(); }

void FirstPersonMover::PlayCameraAnimation(const std::string& animationName)
{
    if (_cameraHolderAnimator && _cameraHolderAnimator->Self().IsActive())
        _cameraHolderAnimator->Play(animationName);
}

void FirstPersonMover::RestoreCameraAnimation()
{
    if (_cameraHolderAnimator)
        _cameraHolderAnimator->Play("Sword");
}

void FirstPersonMover::SetCameraAnimatorEnabled(bool value)
{
    Character::SetCameraAnimatorEnabled(value);
    if (value)
        refreshCameraWeaponBools();
}

void FirstPersonMover::SetCameraCinematicRotationSpeed(float rotationSpeed)
{
    _cameraCinematicRotationSpeed = rotationSpeed;
    if (rotationSpeed != 0)
        _hasCameraRotationBeenOverridden = true;
}

void FirstPersonMover::DisableCinematicCameraRotation() { _cameraRotationOffsetY = _cameraCinematicRotationSpeed = 0; }

void FirstPersonMover::SetCinematicCameraRotation(float rotationY)
{
    _cameraRotationOffsetY = rotationY;
    if (_cameraHolderAnimator)
        _cameraHolderAnimator->SetBool("IsRiding", true);
}

Object* FirstPersonMover::GetCameraHolderTemplate() const
{
    return Neighbour<PlayerCameras>().GetMechCameraTransformTemplate();
}

// --- Frames ---

bool FirstPersonMover::isReadyToInitializeCharacter() const
{
    if (!GameModeManager::IsMultiplayer())
        return true;
    const MatchPlayers& players = Neighbour<MatchPlayers>();
    return players.HasLoadedCurrentLevel() && !IsDetached() && _state->HasInitialNetworkPackageBeenSent &&
           (players.HasPlayerStateWithUpgradesAndCustomization(_state->PlayFabID) ||
            dynamic_cast<PreconfiguredUpgradeCollection*>(_upgradeCollection.Get()));
}

void FirstPersonMover::OnFrame()
{
    if (!_hasInitializedCharacter && isReadyToInitializeCharacter())
        initializeCharacterModelAndUpgrades();
    Character::OnFrame();
    if (!_characterModel || !IsAlive() || IsDetached())
        return;
    startRidingReplicatedMount();
    const DebugManager* debug = DebugManager::Instance();
    if (shouldSmoothMouseRotation() && !_state->IsWaitingForConstruction && !(debug && debug->DisableRotationSmoothing))
        updateRotationSmoothingFromCursor();
    restoreUpperBodyAfterAttack();
    endUpperBodyEmoteAtRest();
    endKick();
    if (_upgradesNeedsRefreshing && _upgradeCollection)
    {
        _upgradesNeedsRefreshing = false;
        RefreshUpgrades();
    }
    endStun();
    checkFreeFall();
}

void FirstPersonMover::FollowLegs()
{
    CharacterModel* model = _characterModel;
    if (!model || !IsAlive())
        return;
    _heightLag *= 1 - Time().Step * heightLagLoss;
    if (std::abs(_heightLag) < 0.001f)
        _heightLag = 0;
    softenCameraHeight();
    float x = model->Self().LocalPosition().X, y = _heightLag;
    x += (_characterModelTargetX - x) * Time().Step * modelSlideSpeed;
    if (const Object* floor = model->FloorCollider)
        y += (_startFloorColliderY - floor->LocalPosition().Y) * FloorColliderOffserMultiplier;
    model->Self().SetLocalPosition({x, y, 0});
    if (model->SpineTransform && model->LegsTransform)
    {
        Object& spine = *model->SpineTransform;
        const Object& legs = *model->LegsTransform;
        spine.SetLocalPose(legs.LocalPosition(),
                           IsGrabbedByGarbageBot() ? spine.LocalRotation() : legs.LocalRotation());
    }
}

void FirstPersonMover::OnPhysicsStep()
{
    if (IsAlive() && _movingPlatformCollidedThisFrame && Time().Now > _timeToUnsetMovingPlatform)
        _movingPlatformCollidedThisFrame = nullptr;
    turnObservedTorso();
}

// --- Commands ---

bool FirstPersonMover::isWaitingForConstruction() const { return !IsDetached() && _state->IsWaitingForConstruction; }

bool FirstPersonMover::isMovementSimulationAllowed() const
{
    const RunningGame& game = Neighbour<RunningGame>();
    return !_movementSimulationDisabled && !game.IsAsyncLoadingInProgress() &&
           !(_simulationWaitingForLevelToSpawn && game.IsSpawningCurrentLevel());
}

bool FirstPersonMover::isImmobilized() const
{
    return _isOnFloorFromKick || _isFalling ||
           (!IsDetached() && Time().ServerTime() < _state->TimeToRecoverFromStunned);
}

void FirstPersonMover::SimulateController()
{
    if (!IsAlive() || isWaitingForConstruction() || !_characterModel)
        return;
    Hold<FPMoveCommandInput> input = FPMoveCommand::Create();
    fillInput(*input);
    Net().QueueInput(*input);
    clearOneShotKeys();
}

void FirstPersonMover::fillInput(FPMoveCommandInput& input) const
{
    input.AttackKeyDown = _attackKeyDown;
    input.AttackKeyHeld = _attackKeyHeld;
    input.AttackKeyUp = _attackKeyUp;
    input.VerticalMovement = _verticalMovement;
    input.HorizontalMovement = _horizontalMovement;
    input.HorizontalCursorMovement = _horizontalCursorMovement;
    input.VerticalCursorMovement = _verticalCursorMovement;
    input.JetpackHeld = _jetpackKeyDown;
    input.Jump = _jumpKeyDown;
    input.NextAbilityDown = _isNextAbilityKeyDown;
    input.ScrollWheelDelta = _scrollWheelDelta;
    input.SecondAttackDown = _secondAttackKeyDown;
    input.SecondAttackHeld = _secondAttackKeyHeld;
    input.SecondAttackUp = _secondAttackKeyUp;
    input.TransferConsciousnessDown = _isTransferConciousnessKeyDown;
    input.UseKeyDown = _isUseKeyDown;
    input.UseAbilityDown = _isUseAbilityKeyDown;
    input.UseAbilityHeld = _isUseAbilityKeyHeld;
    input.Weapon1 = _isWeapon1Down;
    input.Weapon2 = _isWeapon2Down;
    input.Weapon3 = _isWeapon3Down;
    input.Weapon4 = _isWeapon4Down;
    input.Weapon5 = _isWeapon5Down;
    input.NextWeapon = _isNextWeaponKeyDown;
    input.IsEmoteKeyHeld = _IsEmoteKeyHeld;
    input.IsResetLookKeyDown = _isResetLookKeyDown;
}

void FirstPersonMover::ExecuteCommand(Command& command, bool resetState)
{
    FPMoveCommand& move = command.As<FPMoveCommand>();
    if (!IsAlive() || isWaitingForConstruction())
        writeNotSimulated(move.Result);
    else if (resetState)
        correct(move);
    else
    {
        makeSane(move.Input);
        Step step{move, move.Input, move.ServerFrame(), move.IsFirstExecution(), IsOwner()};
        goBackToSimulatedPosition();
        execute(step, move.Result);
        if (!step.IsOwner)
            rememberAftermath(step.ServerFrame);
        else if (!_hasLocalControl)
            goAheadWithPlatform(step.ServerFrame);
    }
}

void FirstPersonMover::writeNotSimulated(FPMoveCommandResult& result) const
{
    result.Position = Position();
    result.RotationY = Self().LocalEuler().Y;
    result.RotationX = 0;
    result.Velocity = Vector3();
    result.TemporaryKnockBackVelocity = Vector3();
    result.DistanceLeftToKnockBack = 0;
    result.IsJumping = false;
}

void FirstPersonMover::execute(Step& step, FPMoveCommandResult& result)
{
    // It walks where the last command left it facing, as on the server; its player's view has turned on since.
    if (shouldSmoothMouseRotation())
        resetToLastPostCommandRotationState();
    else
        _rotationSmoothingState.reset(); // or it would turn back there when its player returns
    bool moved = false;
    const Vector3 moveDirection = readMoveDirection(step.Input, moved);
    tryTransferConsciousness(step);
    tryUseThingsOrDismountCurrentMount(step);
    if (!IsAlive())
    {
        // An empty result would send its controller to the middle of the world.
        writeNotSimulated(result);
        return;
    }
    if (_simulationWaitingForLevelToSpawn && !Neighbour<RunningGame>().IsSpawningCurrentLevel())
        _simulationWaitingForLevelToSpawn = false;
    const bool simulatesMovement = isMovementSimulationAllowed();
    if (simulatesMovement)
    {
        if (IsGrabbedByGarbageBot())
            executeGrabbedByGarbageBotCommands(step);
        tryChangeEquippedWeapon(step);
        tryEnableJetpackOrDash(step);
        tryGetUpFromFall(step);
        step.IsImmobile = isImmobilized();
        applyMovementInItsOwnFrame(moveDirection, step);
        updateHammerIdleRight(step);
        if (step.IsFirstExecution && IsMainPlayer())
            tryShowEmoteMenu(step);
        interruptEmoteOnMove(moved);
    }
    else
        step.IsImmobile = isImmobilized();
    simulateEnergy();

    auto logResetLook = [&](std::string_view text)
    {
        if (step.Input.IsResetLookKeyDown && !IsDetached())
            TheLog().Message(Format(text, _state->TorsoTiltX.Get(), Self().LocalEuler().Y));
    };
    logResetLook("IsResetLookKeyDown:[{0};{1}]");
    float torsoTilt = 0;
    if (simulatesMovement)
    {
        torsoTilt = executeRotationCommands(step, moved, moveDirection);
        executeAttackCommands(step);
    }
    const float yaw = Self().LocalEuler().Y;
    if (step.IsOwner && !IsDetached())
    {
        _state->IsMoving = moved;
        _state->IsMovingBack = _isMovingBack;
        _state->TorsoTiltX = torsoTilt;
        logResetLook("IsResetLookKeyDown2:[{0};{1}]");
        _state->RotationY = NumberUtils::ClampMinus180To180(yaw);
        if (_characterModel)
            _state->CharacterModelRotationY = NumberUtils::ClampMinus180To180(_characterModel->Self().LocalEuler().Y);
    }
    if (_hasLocalControl && step.IsFirstExecution && simulatesMovement)
    {
        setIsMovingBools(moved);
        if (_characterModel)
            _characterModel->SetLegsBool("IsMovingBack", _isMovingBack);
    }

    result.Position = Position();
    result.RotationY = yaw;
    result.RotationX = torsoTilt;
    result.Velocity = _velocity;
    result.DistanceLeftToKnockBack = _distanceLeftToKnockBack;
    result.TemporaryKnockBackVelocity = _temporaryKnockBackVelocity;
    result.IsJumping = _isJumping;
    if (_energySource)
        result.EnergyLevel = _energySource->GetCurrentEnergy();
    _movedLastFrame = moved;
}

Vector3 FirstPersonMover::readMoveDirection(const FPMoveCommandInput& input, bool& moved)
{
    _isMovingForward = _isMovingBack = _isMovingRight = _isMovingLeft = false;
    if (_isOnFloorFromKick || _isFalling || IsGrabbedByGarbageBot() || IsUsingAbility(UpgradeType::EnergyLaser) ||
        IsRidingOtherCharacter() || !isMovementSimulationAllowed())
        return {};
    Vector3 direction;
    const float vertical = input.VerticalMovement, horizontal = input.HorizontalMovement;
    if (_isJetpackEngaged)
        moved = true; // it flies where it looks
    else if (std::abs(vertical) > axisThreshold)
    {
        direction += Forward() * vertical;
        _isMovingForward = vertical > 0;
        _isMovingBack = vertical < 0;
        moved = true;
    }
    if (std::abs(horizontal) > axisThreshold)
    {
        direction += Right() * horizontal;
        _isMovingRight = !moved && horizontal > 0;
        _isMovingLeft = !moved && horizontal < 0;
        moved = true;
    }
    return SupportPartialMoveSpeed ? direction : direction.Unit();
}

void FirstPersonMover::simulateEnergy()
{
    if (!_energySource)
        return;
    _energySource->SimulateFillUpOverTime(Time().Step);
    drainSlowMoAimEnergy();
}

// --- What others see ---

void FirstPersonMover::listenToState()
{
    static constexpr std::pair<std::string_view, void (FirstPersonMover::*)()> callbacks[] = {
        {"IsWaitingForConstruction", &FirstPersonMover::onWaitingForConstructionChanged},
        {"IsMoving", &FirstPersonMover::onIsMovingChanged},
        {"IsJumping", &FirstPersonMover::onIsJumpingChanged},
        {"IsMovingBack", &FirstPersonMover::onIsMovingBackChanged},
        {"RotationY", &FirstPersonMover::onRotationYChanged},
        {"TorsoTiltX", &FirstPersonMover::onTorsoTiltXChanged},
        {"CharacterModelRotationY", &FirstPersonMover::onCharacterModelRotationYChanged},
        {"LatestAttackServerFrame", &FirstPersonMover::onLatestAttackServerFrameChanged},
        {"LatestKickServerFrame", &FirstPersonMover::onLatestKickServerFrameChanged},
        {"IsAirCleaving", &FirstPersonMover::onIsAirCleavingChanged},
        {"PlayFabID", &FirstPersonMover::onPlayFabIDChanged},
        {"IsJetpackEngaged", &FirstPersonMover::onJetpackEngagedChanged},
        {"IsFalling", &FirstPersonMover::onIsFallingChanged},
        {"IsStunned", &FirstPersonMover::onIsStunnedChanged},
        {"AttackDirection", &FirstPersonMover::onAttackDirectionChanged},
        {"EquippedWeaponType", &FirstPersonMover::onEquippedWeaponTypeChanged},
        {"HammerIdleRight", &FirstPersonMover::onHammerIdleRightChanged},
        {"IsUsingCurrentAbility", &FirstPersonMover::onUsingCurrentAbilityChanged},
        {"NockedArrowRotation", &FirstPersonMover::onNockedArrowRotationChanged},
        {"CharacterWeAreRidingID", &FirstPersonMover::onCharacterWeAreRidingIDChanged},
        {"DanglingX", &FirstPersonMover::onDanglingChanged},
        {"DanglingZ", &FirstPersonMover::onDanglingChanged},
        {"CurrentAbilityIndex", &FirstPersonMover::onCurrentAbilityIndexChanged},
        {"BeingSummonedBy", &FirstPersonMover::refreshBeingSummonedByLink},
        {"GetUpCount", &FirstPersonMover::onGetUpCountChanged},
        {"ActiveEmoteIndex", &FirstPersonMover::onActiveEmoteIndexChanged},
        {"IsOnFloorFromKick", &FirstPersonMover::onIsOnFloorFromKickChanged},
        {"HasRestrictedYRotationForMeleeAttack", &FirstPersonMover::onHasRestrictedYRotationForMeleeAttackChanged},
        {"LockedTorsoAngleYForMeleeAttack", &FirstPersonMover::onLockedTorsoAngleYForMeleeAttackChanged},
    };
    for (const auto& [property, callback] : callbacks)
        _state->AddCallback(property, this, callback);
}

/// The callbacks of the first values may have come before the model.
void FirstPersonMover::showReplicatedState()
{
    onIsMovingChanged();
    onIsMovingBackChanged();
    onIsJumpingChanged();
    onCharacterModelRotationYChanged();
    ForceTorsoTiltXRefresh();
}

void FirstPersonMover::setIsMovingBools(bool isMoving)
{
    if (!_characterModel)
        return;
    _characterModel->SetUpperBool("IsMoving", isMoving);
    _characterModel->SetLegsBool("IsMoving", isMoving);
}

void FirstPersonMover::onIsMovingChanged()
{
    if (!_hasLocalControl && !IsDetached())
        setIsMovingBools(_state->IsMoving);
}

void FirstPersonMover::onIsMovingBackChanged()
{
    if (!_hasLocalControl && !IsDetached() && _characterModel)
        _characterModel->SetLegsBool("IsMovingBack", _state->IsMovingBack);
}

} // namespace tarnwick
