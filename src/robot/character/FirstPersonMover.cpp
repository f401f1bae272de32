#include "robot/character/FirstPersonMover.h"
#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/session/Session.h"
#include "engine/world/FramePace.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/character/PlayerInputController.h"
#include "robot/character/RobotPosture.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "ui/GameUIRoot.h"
#include "ui/debug/DebugManager.h"
#include "upgrades/Ability.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
/// No player can look around by more than this in a tick.
constexpr float mostLooking = 100000;

/// Input from the network can contain any number.
float sane(float value, float most) { return std::isfinite(value) ? std::clamp(value, -most, most) : 0.0f; }

void makeSane(FPMoveCommandInput& input)
{
    input.VerticalMovement = sane(input.VerticalMovement, 1);
    input.HorizontalMovement = sane(input.HorizontalMovement, 1);
    input.VerticalCursorMovement = sane(input.VerticalCursorMovement, mostLooking);
    input.HorizontalCursorMovement = sane(input.HorizontalCursorMovement, mostLooking);
    input.ScrollWheelDelta = sane(input.ScrollWheelDelta, mostLooking);
}

/// Leaves this tick its part of the view's movement, and returns the rest for the other ticks of the frame.
LookMovement shareLook(FPMoveCommandInput& input)
{
    const float others = 1 - 1.0f / static_cast<float>(std::max(1, App::Current().Kept<FramePace>().TicksLeft));
    const LookMovement rest{input.VerticalCursorMovement * others, input.HorizontalCursorMovement * others};
    input.VerticalCursorMovement = input.VerticalCursorMovement - rest._verticalCursorMovement;
    input.HorizontalCursorMovement = input.HorizontalCursorMovement - rest._horizontalCursorMovement;
    return rest;
}

/// Also true for players who have just left, because their robots stand for some more seconds.
bool isBodyKnown(const std::string& playFabID)
{
    const MultiplayerPlayerInfoState* player = MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(playFabID);
    return player && !player->IsDetached() && player->State()->Upgrades.Get() &&
           player->State()->HasReceivedCustomizationEvent;
}
} // namespace

FirstPersonMover::FirstPersonMover() : _its(std::make_unique<Faculties>(*this)) {}
FirstPersonMover::~FirstPersonMover() = default;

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
    type.Field("HammerIdleRightFractionPerMoveRight", &FirstPersonMover::HammerIdleRightFractionPerMoveRight);
    type.Field("OverrideDefaultUpperBodyAnimator", &FirstPersonMover::OverrideDefaultUpperBodyAnimator);
    type.Field("IsMindSpaceCharacter", &FirstPersonMover::IsMindSpaceCharacter);
    type.Field("WeaponEnvironmentImpactPitch", &FirstPersonMover::WeaponEnvironmentImpactPitch);
    type.Field("DisableArmorShatterReaction", &FirstPersonMover::DisableArmorShatterReaction);
    type.Field("KickAnimationDuration", &FirstPersonMover::KickAnimationDuration);
    type.Field("KickVelocityMagnitude", &FirstPersonMover::KickVelocityMagnitude);
    type.Field("CannotFallOver", &FirstPersonMover::CannotFallOver);
    type.Field("KickedTimeToStayDown", &FirstPersonMover::KickedTimeToStayDown);
    type.Field("KickedTimeToStayDownMultiplayer", &FirstPersonMover::KickedTimeToStayDownMultiplayer);
    type.Field("VelocityKnockbackOnImpact", &FirstPersonMover::VelocityKnockbackOnImpact);
    type.Field("DistanceToKnockback", &FirstPersonMover::DistanceToKnockback);
    type.Field("CharacterModelTemplate", &FirstPersonMover::CharacterModelTemplate);
    type.Field("FloorColliderOffserMultiplier", &FirstPersonMover::FloorColliderOffserMultiplier);
    type.Field("ScaleKickProbesWithCharacter", &FirstPersonMover::ScaleKickProbesWithCharacter);
    type.Field("KillOnHeadDamage", &FirstPersonMover::KillOnHeadDamage);
    type.Field("MinHeadVoxelsDamagedForDeath", &FirstPersonMover::MinHeadVoxelsDamagedForDeath);
    type.Field("MinSpineVoxelsDamagedForDeath", &FirstPersonMover::MinSpineVoxelsDamagedForDeath);
    type.Field("KillIfNoLegs", &FirstPersonMover::KillIfNoLegs);
    type.Field("DisableRidingOthers", &FirstPersonMover::DisableRidingOthers);
    type.Field("RidingOffsetY", &FirstPersonMover::RidingOffsetY);
    type.Field("DanglingAcceleration", &FirstPersonMover::DanglingAcceleration);
    type.Field("BaseAnimatorRunSpeed", &FirstPersonMover::BaseAnimatorRunSpeed);
    type.Field("OneLeggedAnimatorRunSpeedMultiplier", &FirstPersonMover::OneLeggedAnimatorRunSpeedMultiplier);
}

// --- Lifecycle ---

void FirstPersonMover::OnCreated()
{
    Character::OnCreated();
    _upgradeCollection = Find<UpgradeCollection>();
    _its->Locomotion.Initialize(Find<CharacterCapsule>());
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
    for (Faculty* faculty : _its->All)
        faculty->Listen(*_state);
    _state->PlayFabID.AddCallback(this, &FirstPersonMover::onPlayFabIDChanged);
    if (_state->IsAIControlled)
        SetCameraAnimatorEnabled(false);
    _simulationWaitingForLevelToSpawn = LevelManager::Instance()->IsSpawningCurrentLevel();
    _its->Abilities.RefreshBeingSummonedByLink();
    _its->Abilities.RecognizeAllies();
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
    CharacterTracker& registry = *CharacterTracker::Instance();
    SetCameraHolderEnabled(true);
    if (isMultiplayer && !TheSession().IsServer())
    {
        SetPlayerCameraEnabled(true);
        // The player's last robot may fall here only after the new one has arrived.
        if (Character* last = registry.GetPlayer(); last && last != this && last->IsAlive())
            last->SetPlayerCameraEnabled(false);
    }
    EnableMainPlayerInput(false);
    if (isMultiplayer || !registry.IsAnyPlayerAlive())
        registry.SetPlayer(this);
    if (isWaitingForConstruction())
    {
        if (_cameraHolderAnimator)
            _cameraHolderAnimator->SetBool("UpgradingInMultiplayer", true);
    }
    else if (GameModeManager::ShouldPlayCloneActivationOnControlGained())
        _its->Emotes.PlayCloneActivationAnimation();
    if (GameUIRoot* root = GameUIRoot::Instance())
        root->RefreshCursorEnabled();
    if (!TheSession().IsServer())
        DispatchEvent(GlobalEvents::ClientGainedControlOfCharacter);
}

// --- The player ---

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
    CharacterTracker::Instance()->SetPlayer(this);
}

void FirstPersonMover::SetToNotBeMainPlayer(bool skipAIDisable)
{
    SetCameraHolderEnabled(false);
    SetPlayerCameraEnabled(false);
    DisableMainPlayerInput();
    // Cutscenes hold their player, not this body.
    for (const HeldBy owner : {HeldBy::CutsceneCamera, HeldBy::CutsceneRole, HeldBy::Glance})
    {
        ReturnToPlayer(owner);
        MakeNotImmuneToDamage(owner);
    }
    if (!skipAIDisable)
        EnableAI();
    CharacterTracker::Instance()->SetPlayer(nullptr);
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
            _its->Arsenal.RefreshCamera();
    }
    if (isEnabled)
        DispatchEvent(GlobalEvents::DestroyTemporaryPlayerCameras);
}

void FirstPersonMover::EnableMainPlayerInput(bool addPlayerControllerIfMissing)
{
    _playerInputController = Find<PlayerInputController>();
    if (!_playerInputController && addPlayerControllerIfMissing)
        _playerInputController = Self().Add<PlayerInputController>();
    ReturnToPlayer(HeldBy::Game);
    refreshPlayerGarbagePusher();
}

void FirstPersonMover::DisableMainPlayerInput() { TakeFromPlayer(HeldBy::Game); }

bool FirstPersonMover::IsPlayerInputEnabled() const
{
    return _playerInputController && _playerInputController->IsEnabled();
}

bool FirstPersonMover::IsPlayerCameraActive() const { return _playerCamera && _playerCamera->Self().IsActive(); }

void FirstPersonMover::PlayCameraAnimation(const std::string& animationName, float blendSeconds)
{
    if (_cameraHolderAnimator && _cameraHolderAnimator->Self().IsActive())
        _cameraHolderAnimator->CrossFade(animationName, blendSeconds);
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
        _its->Arsenal.RefreshCamera();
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
    return PlayerCameraManager::Instance()->MechCameraTransformTemplate;
}

// --- Frames ---

bool FirstPersonMover::isReadyToInitializeCharacter() const
{
    if (!GameModeManager::IsMultiplayer())
        return true;
    const std::string player = GetPlayFabID();
    return MultiplayerMatchManager::Instance()->HasLoadedCurrentLevel() && !IsDetached() &&
           _state->HasInitialNetworkPackageBeenSent &&
           (isBodyKnown(player) || dynamic_cast<PreconfiguredUpgradeCollection*>(_upgradeCollection.Get())) &&
           (player.empty() || MultiplayerCharacterCustomizationManager::Instance()->IsCharacterModelReady(player));
}

void FirstPersonMover::OnFrame()
{
    if (!_hasInitializedCharacter && isReadyToInitializeCharacter())
    {
        initializeCharacterModelAndUpgrades();
        Riding::SeatWaitingRiders();
    }
    Character::OnFrame();
    if (!_characterModel || !IsAlive() || IsDetached())
        return;
    _its->Riding.StartRidingReplicatedMount();
    const DebugManager* debug = DebugManager::Instance();
    if (!_state->IsWaitingForConstruction && !(debug && debug->DisableRotationSmoothing))
        _its->Turning.TurnAhead(_horizontalCursorMovement, _verticalCursorMovement, _IsEmoteKeyHeld);
    updateCameraSwing();
    _its->Melee.RestoreUpperBodyAfterAttack();
    _its->Emotes.EndUpperBodyEmoteAtRest();
    _its->Kick.Watch();
    if (_upgradesNeedsRefreshing && _upgradeCollection)
    {
        _upgradesNeedsRefreshing = false;
        RefreshUpgrades();
        _its->Arsenal.TakeNewWeapon();
    }
    _its->Knockdown.EndStun();
    _its->Knockdown.CheckFreeFall();
}

void FirstPersonMover::FollowLegs()
{
    if (!_characterModel || !IsAlive())
        return;
    softenCameraHeight();
    _its->Posture.FollowLegs();
}

void FirstPersonMover::OnPhysicsStep()
{
    _its->Locomotion.FollowPlatforms();
    _its->Locomotion.NotePlace();
    _its->Turning.TurnObservedTorso();
}

// --- Commands ---

bool FirstPersonMover::isWaitingForConstruction() const { return !IsDetached() && _state->IsWaitingForConstruction; }

bool FirstPersonMover::IsMovementSimulationAllowed() const
{
    return !_movementSimulationDisabled && !GameFlowManager::Instance()->IsAsyncLoadingInProgress() &&
           !(_simulationWaitingForLevelToSpawn && LevelManager::Instance()->IsSpawningCurrentLevel());
}

void FirstPersonMover::SimulateController()
{
    if (!IsAlive() || isWaitingForConstruction() || !_characterModel)
        return;
    Hold<FPMoveCommandInput> input = FPMoveCommand::Create();
    fillInput(*input);
    // The server may already have let go of a robot that is still held here. It must not move it before this peer does.
    if (!IsOwner() && !IsMovementSimulationAllowed())
    {
        input->VerticalMovement = input->HorizontalMovement = input->HorizontalCursorMovement =
            input->VerticalCursorMovement = 0;
        input->Jump = input->JetpackHeld = false;
    }
    // When the server hears of this command, the robot may already be on its feet there, or its laser may be off. It
    // must not start an ability that this peer refuses, because the player would not see it. Some abilities follow the
    // server here, so they may start.
    const Ability* ability = _its->Abilities.Current();
    const bool followsServer = ability && ability->RequireServerToActivate;
    if (!IsOwner() && !followsServer &&
        (!IsMovementSimulationAllowed() || _its->Knockdown.IsImmobilized() || IsUsingAbility(UpgradeType::EnergyLaser)))
        input->UseAbilityDown = false;
    // The player's look is read once a frame, but a robot that fires the laser can only turn a little in each tick.
    // Other robots turn at once, so that they strike where their players look.
    const bool turnsSlowly = IsPlayerInputEnabled() && IsUsingAbility(UpgradeType::EnergyLaser);
    const LookMovement rest = turnsSlowly ? shareLook(*input) : LookMovement();
    Net().QueueInput(*input);
    ClearSeenKeys();
    static_cast<LookMovement&>(*this) = rest;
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
    input.JetpackHeld = _jetpackKeyDown || _jetpackKeyTapped;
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
    {
        _its->Posture.OnCorrecting();
        correct(move);
    }
    else
    {
        makeSane(move.Input);
        CommandStep step{move, move.Input, move.ServerFrame(), move.IsFirstExecution()};
        _its->Posture.GoBackToSimulatedPosition();
        if (step.IsFirstExecution)
            _its->Posture.OnCorrected();
        execute(step, move.Result);
        if (IsOwner() && !_hasLocalControl)
            _its->Posture.GoAheadWithPlatform(step.ServerFrame);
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

void FirstPersonMover::execute(CommandStep& step, FPMoveCommandResult& result)
{
    Faculties& its = *_its;
    its.Turning.Begin();
    its.Kick.EndWhenOver(step.ServerFrame);
    its.Locomotion.ReadHeading(step.Input);
    its.MindTransfer.Execute(step);
    its.Riding.TryUseThingsOrDismount(step);
    if (!IsAlive())
    {
        // An empty result would move the robot to the origin on its controller.
        writeNotSimulated(result);
        return;
    }
    if (_simulationWaitingForLevelToSpawn && !LevelManager::Instance()->IsSpawningCurrentLevel())
        _simulationWaitingForLevelToSpawn = false;
    const bool simulatesMovement = IsMovementSimulationAllowed();
    if (simulatesMovement)
    {
        if (IsGrabbedByGarbageBot())
            its.Riding.ExecuteGrabbed(step);
        its.Arsenal.TryChangeWeapon(step);
        its.Flight.TryEngageOrDash(step);
        its.Knockdown.TryGetUp(step);
        step.IsImmobile = its.Knockdown.IsImmobilized();
        its.Locomotion.Execute(step);
        its.Melee.UpdateHammerIdleRight(step);
        if (step.IsFirstExecution && IsMainPlayer())
            its.Emotes.TryShowMenu(step);
        its.Emotes.InterruptOnMove();
    }
    if (_energySource)
    {
        _energySource->SimulateFillUpOverTime(Time().Step);
        its.Ranged.DrainAimEnergy();
    }
    if (step.Input.IsResetLookKeyDown && HasLocalControl() && !IsDetached()) // players must not fill a server's log
        TheLog().Message(Format("IsResetLookKeyDown:[{0};{1}]", _state->TorsoTiltX.Get(), Self().LocalEuler().Y));
    if (simulatesMovement)
    {
        its.Turning.Execute(step);
        executeAttackCommands(step);
    }
    its.Locomotion.Show(step, simulatesMovement);
    its.Turning.Show(step);

    for (Faculty* faculty : its.All)
        faculty->Save(step.ServerFrame, result);
    if (_energySource)
        result.EnergyLevel = _energySource->GetCurrentEnergy();
}

void FirstPersonMover::executeAttackCommands(const CommandStep& step)
{
    if (step.IsImmobile || IsGrabbedByGarbageBot())
        return;
    _its->Kick.Execute(step);
    _its->Abilities.Execute(step);
    switch (_its->Arsenal.Kind().Use)
    {
    case WeaponUse::Melee:
        return _its->Melee.Execute(step);
    case WeaponUse::Bow:
        return _its->Ranged.ExecuteBow(step);
    case WeaponUse::Grenade:
        return _its->Ranged.ExecuteGrenade(step);
    case WeaponUse::Companion:
    case WeaponUse::Unknown:
        return;
    }
}

void FirstPersonMover::correct(const FPMoveCommand& command)
{
    for (Faculty* faculty : _its->All)
        faculty->Restore(command.ServerFrame(), command.Result);
    if (_energySource)
        _energySource->SetCurrentEnergy(command.Result.EnergyLevel);
}

} // namespace tarnwick
