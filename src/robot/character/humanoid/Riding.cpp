#include "robot/character/humanoid/Riding.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "robot/character/RidableCharacter.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
/// How much deeper a rider sits for each unit of its scale.
constexpr float seatDepthPerScale = 0.35f;
/// Fraction of its speed that a swing keeps from one command to the next, and how strongly it is pulled back to hanging
/// straight. Higher values of `swingPull` pull less.
constexpr float swingKept = 0.98f, swingPull = 20;

void swing(float& angle, float& speed, float push, float acceleration)
{
    const float seconds = Time().Step;
    speed += push * acceleration * seconds;
    if (speed != 0)
        speed -= DeltaAngle(0, angle) * seconds * acceleration / swingPull;
    angle += speed * seconds;
    speed *= swingKept;
}
} // namespace

bool Riding::IsLastMountAlive() const { return _lastCharacterWeRode && _lastCharacterWeRode->IsAttachedAndAlive(); }

// --- Mounting ---

void Riding::OnModelCreated()
{
    if (const Object* seat = model()->RiderContainer)
        _restingSeat = _robot.Self().PointToLocal(seat->Position());
}

void Riding::StartRiding(RidableCharacter& ridableCharacter)
{
    FirstPersonMover& mount = *ridableCharacter.Find<FirstPersonMover>();
    const bool isEdited = GameModeManager::IsInLevelEditor();
    if (FirstPersonMoverState* shared = ownState(); shared && !isEdited && GameModeManager::IsMultiplayer())
    {
        shared->IsJumping = false;
        shared->IsAirCleaving = false;
        shared->CharacterWeAreRidingID = mount.GetNetworkID();
    }
    if (FirstPersonMoverState* shared = state())
    {
        shared->Transform.Bind(nullptr); // its position follows from the mount's
        takeReins(mount);
    }
    _its.Knockdown.SetFallingBools(false);
    _its.Locomotion.SetIsJumpingBools(false);
    _its.Melee.StopAirCleaving(); // a rider never lands
    _lastCharacterWeRode = _characterWeAreRiding = mount;
    facultiesOf(mount).Riding._characterRidingUs = _robot;
    mount.IsPlayerTeam = _robot.IsPlayerTeam;

    _its.Turning.PauseRotationSmoothing();
    if (cameraAnimator())
    {
        cameraAnimator()->SetBool("IsRiding", true);
        const float tilt = cameraHolder()->LocalEuler().X;
        cameraHolder()->SetParent(&mount.Self());
        cameraHolder()->SetLocalEuler({tilt, 0, 0});
    }
    Object& self = _robot.Self();
    CharacterModel* carrier = mount.GetCharacterModel();
    self.SetParent(carrier && carrier->RiderContainer ? carrier->RiderContainer.Get() : &mount.Self());
    self.SetLocalEuler({});
    TakeSeat();
    _its.Turning.ResumeRotationSmoothing();

    if (model())
    {
        model()->SetObjectPusherActive(false);
        model()->SetLegsBool("IsRiding", true);
        model()->AddCharacterImmuneToWeapons(mount);
    }
}

void Riding::TakeSeat()
{
    if (!IsRiding())
        return;
    Object& self = _robot.Self();
    self.SetLocalPosition({0, _robot.RidingOffsetY - (self.LocalScale().Y - 1) * seatDepthPerScale, 0});
    if (!cameraAnimator())
        return;
    // Arrows start here, so this place must be the same for all peers, although the seat sways differently for each.
    FirstPersonMover& mount = *_characterWeAreRiding;
    const float size = self.WorldScale().Y / mount.Self().WorldScale().Y;
    cameraHolder()->SetLocalScale(Vector3::One() * size);
    cameraHolder()->SetLocalPosition(facultiesOf(mount).Riding._restingSeat + self.LocalPosition() +
                                     cameraHolderPlace() * size);
}

void Riding::takeReins(FirstPersonMover& mount)
{
    if (!_robot.IsAIControlled())
    {
        forwardKeysTo(&mount);
        mount.DisableAI();
    }
    if (!_robot.IsOwner() || GameModeManager::IsInLevelEditor() || mount.IsDetached())
        return;
    if (Connection* player = _robot.GetControllerConnectionServer())
        mount.Net().AssignControl(*player);
    else
        mount.Net().TakeControl();
}

void Riding::StartRidingReplicatedMount()
{
    const FirstPersonMoverState* shared = state();
    // For a player who comes late, the mount can be ready before its rider has a body to sit down with.
    if (!shared || !model() || IsRiding() || shared->CharacterWeAreRidingID.Get().IsNone() ||
        !GameModeManager::IsMultiplayer())
        return;
    Character* named = CharacterTracker::Instance()->GetCharacterWithNetworkID(shared->CharacterWeAreRidingID);
    if (!named || !named->IsAlive() || !named->IsInitialized())
        return;
    if (RidableCharacter* mount = named->Find<RidableCharacter>())
        StartRiding(*mount);
}

void Riding::SeatWaitingRiders()
{
    for (FirstPersonMover* player : CharacterTracker::Instance()->GetAllPlayers())
        facultiesOf(*player).Riding.StartRidingReplicatedMount();
}

void Riding::TryUseThingsOrDismount(const CommandStep& step)
{
    // An AI does not use anything. Its robot receives this key from its rider, who uses it for themselves.
    if (!step.Input.UseKeyDown || !step.IsFirstExecution || !_robot.IsOwner() || _robot.IsAIControlled())
        return;
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::PlayerPressUseKey, &_robot);
    if (IsRiding())
        return StopRiding();
    if (!GameModeManager::AllowsMountingRidableRobots())
        return;
    if (FirstPersonMover* mount = CharacterTracker::Instance()->GetClosestRidableCharacterThatCanBeMounted(_robot))
        StartRiding(*mount->Find<RidableCharacter>());
}

// --- Dismounting ---

void Riding::StopRiding()
{
    FirstPersonMover* mount = _characterWeAreRiding;
    if (!mount)
        return;
    if (FirstPersonMoverState* shared = ownState();
        shared && !GameModeManager::IsInLevelEditor() && GameModeManager::IsMultiplayer())
    {
        shared->CharacterWeAreRidingID = NetworkId();
        if (!mount->IsDetached())
            mount->Net().TakeControl();
    }
    if (FirstPersonMoverState* shared = state(); shared && _robot.IsAlive())
        shared->Transform.Bind(&_robot.Self());
    _robot.SetVelocity(mount->GetVelocity() * 0.5f);

    _its.Turning.PauseRotationSmoothing();
    Object& self = _robot.Self();
    self.SetParent(LevelSpecificWorldRoot::Root());
    self.SetLocalEuler({0, YawOf(mount->Forward()), 0}); // the seat sways, and lies on its side when the mount dies
    _its.Turning.ResumeRotationSmoothing();

    if (model())
    {
        model()->SetObjectPusherActive(_robot.IsPlayerTeam);
        model()->SetLegsBool("IsRiding", false);
        model()->RemoveCharacterImmuneToWeapons(*mount);
    }
    forwardKeysTo(nullptr);
    mount->ResetInputKeys();
    facultiesOf(*mount).Riding._characterRidingUs = nullptr;
    _its.Melee.ForgetRidingTorsoOffset();
    _characterWeAreRiding = nullptr;
    if (cameraAnimator())
    {
        cameraAnimator()->SetBool("IsRiding", false);
        cameraHolder()->SetParent(&self);
        cameraHolder()->SetLocalPose(cameraHolderPlace(), {});
    }
}

void Riding::DisengageFromPartners()
{
    if (FirstPersonMover* rider = _characterRidingUs)
        facultiesOf(*rider).Riding.fallOff(1);
    if (IsRiding())
        fallOff(0.66f);
}

void Riding::fallOff(float power)
{
    StopRiding();
    const float x = Chance().Float(-1, 1), z = Chance().Float(-1, 1);
    _robot.SendFalling(Vector3(x, 0.5f, z).Unit(), power, 1, 0.5f, nullptr);
}

void Riding::DestroyRider()
{
    if (FirstPersonMover* rider = std::exchange(_characterRidingUs, nullptr))
        rider->Self().Destroy();
}

void Riding::LetGoOfMountsKeys()
{
    FirstPersonMover* mount = _characterWeAreRiding;
    if (!mount)
        return;
    mount->SetRightKeyDown(false);
    mount->SetLeftKeyDown(false);
    mount->SetUpKeyDown(false);
    mount->SetDownKeyDown(false);
    mount->SetUseAbilityButtonDown(false);
    mount->SetUseAbilityButtonHeld(false);
    mount->SetJumpKeyDown(false);
}

// --- The garbage robot's grip ---

void Riding::SetGrabbed()
{
    FirstPersonMoverState* shared = state();
    if (!shared || !model())
        return;
    _its.Flight.Disengage();
    _its.Melee.StopAirCleaving();
    _its.Melee.TurnDamageOff();
    _its.Knockdown.Reset();
    _isGrabbedByGarbageBot = true;
    model()->PlayLegs("Dangling", Chance().Float(0, 1));
    model()->PlayUpper("Idle_Dangling", Chance().Float(0, 1));
    model()->SetUpperBool("IsDangling", true);
    shared->Transform.Bind(nullptr); // its position follows from the grip's
    _its.Locomotion.SetVelocity({});
}

void Riding::UnSetGrabbed()
{
    FirstPersonMoverState* shared = state();
    if (!shared || !model())
        return;
    _danglingRotationX = _danglingRotationZ = _danglingSpeedX = _danglingSpeedZ = 0;
    RenderDanglingRotation(0, 0);
    _isGrabbedByGarbageBot = false;
    model()->PlayLegs("Jump");
    _robot.RestoreUpperAnimationToIdle();
    model()->SetUpperBool("IsDangling", false);
    if (_robot.IsOwner())
        shared->DanglingX = shared->DanglingZ = 0;
    shared->Transform.Bind(&_robot.Self());
}

void Riding::ExecuteGrabbed(const CommandStep& step)
{
    if (!step.IsFirstExecution)
        return;
    const Push push(step.Input);
    swing(_danglingRotationX, _danglingSpeedX, float(push.Back) - float(push.Forward), _robot.DanglingAcceleration);
    swing(_danglingRotationZ, _danglingSpeedZ, float(push.Right) - float(push.Left), _robot.DanglingAcceleration);
    if (FirstPersonMoverState* shared = ownState())
    {
        shared->DanglingX = _danglingRotationX;
        shared->DanglingZ = _danglingRotationZ;
    }
    RenderDanglingRotation(_danglingRotationX, _danglingRotationZ);
}

void Riding::RenderDanglingRotation(float danglingRotationX, float danglingRotationZ)
{
    if (!model() || !model()->SpineTransform || !model()->TorsoTransform)
        return;
    const Vector3 swing(danglingRotationX, 0, danglingRotationZ);
    if (model()->HipsTransform)
        model()->HipsTransform->SetLocalEuler(swing * 2);
    model()->TorsoTransform->SetLocalEuler(-swing);
    model()->SpineTransform->SetLocalEuler(swing * -0.5f);
}

// --- Replicated state ---

void Riding::Listen(FirstPersonMoverState& state)
{
    listen(state.CharacterWeAreRidingID, &Riding::onMountChanged);
    listen(state.DanglingX, &Riding::onDanglingChanged);
    listen(state.DanglingZ, &Riding::onDanglingChanged);
}

void Riding::onMountChanged()
{
    if (const FirstPersonMoverState* shared = state(); shared && shared->CharacterWeAreRidingID.Get().IsNone())
        StopRiding();
}

void Riding::onDanglingChanged()
{
    const FirstPersonMoverState* shared = uncontrolledState();
    if (!shared)
        return;
    _danglingRotationX = shared->DanglingX;
    _danglingRotationZ = shared->DanglingZ;
    RenderDanglingRotation(_danglingRotationX, _danglingRotationZ);
}

} // namespace tarnwick
