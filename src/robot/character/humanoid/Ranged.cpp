#include "robot/character/humanoid/Ranged.h"
#include "ai/AIController.h"
#include "combat/PeerRole.h"
#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/projectiles/Grenade.h"
#include "combat/weapons/BladeCutArea.h"
#include "combat/weapons/WeaponModel.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/audio/WorldAudioSource.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/light/ColorGradingSwapper.h"
#include "net/schema/ArrowEvents.h"
#include "robot/character/camera/NearestView.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
/// Minimum time in seconds for drawing the bow, and between two turns of the arrow.
constexpr float shortestDraw = 0.2f, betweenArrowTurns = 0.66f;

/// Changes the colours of the robot's own camera for slow motion, or back to normal. When slow motion ends, its player
/// may already see through the camera of another body.
void showSlowedTime(const FirstPersonMover& robot, bool isSlowed)
{
    const Camera* camera = robot.GetPlayerCamera();
    ColorGradingSwapper* looks = camera ? camera->Find<ColorGradingSwapper>() : Found<ColorGradingSwapper>();
    if (looks)
        isSlowed ? looks->SwapColorToTimeSlowed() : looks->SwapColorToDefault();
}
} // namespace

bool Ranged::isBarred(const CommandStep& step) const
{
    return !step.IsFirstExecution || _its.Blocking.IsUnbalanced() || _its.Abilities.IsUsing(UpgradeType::FlameBreath);
}

bool Ranged::isAimedByPlayer() const
{
    // A server has no camera for its clients' robots, but must shoot along their line of sight.
    return _robot.IsPlayerCameraActive() || (CurrentPeerRole() == PeerRole::Server && !_robot.IsAIControlled());
}

bool Ranged::canPay(float energyCost, bool tellsPlayer) const
{
    const EnergySource* source = _robot.GetEnergySource();
    if (!source || source->CanConsume(energyCost))
        return true;
    if (tellsPlayer && _robot.IsMainPlayer())
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::InsufficientEnergyAttempt, energyCost);
    return false;
}

// --- The bow ---

void Ranged::ExecuteBow(const CommandStep& step)
{
    if (isBarred(step))
        return;
    tryTurnArrow(step);
    if (_nockedArrow)
        tryReleaseNockedArrow(step);
    else if (step.Input.AttackKeyDown || step.Input.AttackKeyHeld)
        tryDrawBow(step);
    tryEngageAimTime(step);
}

void Ranged::tryTurnArrow(const CommandStep& step)
{
    const float now = Time().ServerTime();
    if (!_nockedArrow || step.Input.ScrollWheelDelta == 0 || now - _lastArrowRotationTime <= betweenArrowTurns)
        return;
    _lastArrowRotationTime = now;
    _nockedArrow->Self().Turn(90, Vector3::Forward());
    if (FirstPersonMoverState* shared = ownState())
        shared->NockedArrowRotation = GetNockedArrowRotation();
}

void Ranged::tryDrawBow(const CommandStep& step)
{
    const float cost = ProjectileManager::Instance()->ArrowEnergyCost;
    if (_its.Kick.IsKicking() || !canPay(cost, step.Input.AttackKeyDown))
        return;
    CreateArrowAndDrawBow(-1);
    _serverFrameBowDrawStarted = step.ServerFrame;
    if (EnergySource* source = _robot.GetEnergySource(); source && _nockedArrow)
        source->Consume(cost);
}

void Ranged::CreateArrowAndDrawBow(int newArrowID)
{
    WeaponModel* bow = _its.Arsenal.InHand();
    if (_its.Knockdown.IsImmobilized() || !model() || !bow || !model()->ArrowHolder)
        return;
    UnEquipNockedArrow(); // an arrow that has not been shot here
    WorldAudioSource* sound =
        AudioManager::Instance()->PlayClipAtTransform(AudioLibrary::Instance()->BowDraw, bow->Self());
    _bowDrawSound = sound;
    if (sound) // once the sound is over, its source plays other sounds
        sound->SetDoneCallback(
            [this, robot = Ref<FirstPersonMover>(_robot), sound]
            {
                if (robot && _bowDrawSound.Get() == sound)
                    _bowDrawSound = nullptr;
            });
    model()->PlayUpper("Bow_DrawBack");
    model()->ArrowHolder->SetActive(true);

    const auto* fire = _robot.GetUpgrade<FireUpgrade>(UpgradeType::FireArrow);
    ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(fire);
    _nockedArrow = arrow;
    arrow.SetOwner(_robot);
    if (newArrowID != -1)
        arrow.SetProjectileID(newArrowID);
    if (CurrentPeerRole() == PeerRole::Server)
    {
        auto event = CreateAndDrawArrowEvent::Create(GlobalTargets::AllClients, Reliability::ReliableOrdered);
        event->ArrowID = arrow.GetProjectileID();
        event->OwnerCharacter = _robot.GetNetworkID();
        event->Send();
    }
    arrow.Self().SetParent(model()->ArrowHolder, Keep::LocalPose);
    arrow.Self().SetLocalPose({}, {});
    arrow.Self().SetLocalScale(Vector3::One());
    arrow.SetBladeWidth(upgrades() ? upgrades()->GetUpgradedFloat(UpgradeType::ArrowWidth, 1) : 1);
    arrow.BladeCutArea->SetFireSpreadDefinition(fire ? fire->GetFireSpreadDefinition() : nullptr);
    if (FirstPersonMover* mount = _its.Riding.GetMount())
        arrow.BladeCutArea->AddImmuneCharacter(*mount);
    showAim(true);
}

void Ranged::showAim(bool hasNockedArrow)
{
    if (!model())
        return;
    model()->SetUpperBool("HasNockedArrow", hasNockedArrow);
    if (!hasNockedArrow)
        _characterModelTargetX = 0;
    else if (isAimedByPlayer() && !_its.Riding.IsRiding())
        _characterModelTargetX = CharacterAnimationManager::Instance()->BowDrawHorizontalOffset;
    Animator* camera = cameraAnimator();
    // A camera that is off must also return to its usual place, because its player can come back.
    if (!camera || (hasNockedArrow && (!camera->IsActiveAndEnabled() || !isAimedByPlayer())))
        return;
    camera->SetBool("HasNockedArrow", hasNockedArrow);
    if (hasNockedArrow && CurrentPeerRole() == PeerRole::Server && !_its.Riding.IsRiding())
        camera->Play("AimingBow");
}

void Ranged::tryReleaseNockedArrow(const CommandStep& step)
{
    if (!step.Input.AttackKeyUp && (step.Input.AttackKeyHeld || step.Input.AttackKeyDown))
        return;
    const float drawn = Time().Step * static_cast<float>(step.ServerFrame - _serverFrameBowDrawStarted);
    const Object* holder = cameraHolder();
    if (drawn >= shortestDraw * Time().Scale && holder && model() && model()->ArrowHolder)
    {
        Vector3 direction = holder->Forward(), start = model()->ArrowHolder->Position();
        if (isAimedByPlayer() && holder->ChildCount() > 0)
        {
            const Object& boom = holder->Child(0);
            if (_its.Riding.IsRiding()) // players look down from the saddle
                direction = boom.Forward();
            start = startInSight(boom.Position(), direction);
        }
        else if (ArrowProjectile::FindWall(holder->Position(), start) && !seesOpponent())
            start -= direction * Dot(start - holder->Position(), direction); // a wall only stops what begins outside it
        ReleaseNockedArrow(step.ServerFrame, start, direction, GetNockedArrowRotation());
    }
    StopSlowMoAiming();
}

/// True if it is an AI's robot, and its head sees its opponent. It can then shoot over a battlement that its bow is in.
bool Ranged::seesOpponent() const
{
    const AIController* ai = _robot.GetAIController();
    const Character* opponent = ai ? ai->GetTargetOpponentCharacter() : nullptr;
    return opponent && !ArrowProjectile::FindWall(cameraHolder()->Position(), opponent->GetPositionForAIToAimAt(true));
}

/// A player's arrow flies along the line of sight. It begins in front of the bow. If anything is in between, it begins
/// beside the head, to hit that.
Vector3 Ranged::startInSight(const Vector3& eye, const Vector3& direction) const
{
    const Vector3 head = cameraHolder()->Position(), right = cameraHolder()->Right();
    const float toHead = Dot(head - eye, direction), toBow = Distance(eye, model()->ArrowHolder->Position());
    Vector3 beside = NearestView::AwayFromWall(eye + direction * toHead, head, right);
    if (ArrowProjectile::FindWall(head, beside)) // below a low ceiling
        beside = head;
    const Vector3 ahead = beside + direction * (toBow - toHead);
    constexpr float radius = 0.3f;
    App& app = App::Current();
    const uint32_t layers = app.Layers.Meeting(app.Layers.Of("Projectile"));
    return app.Get<Physics>().First(Cast::Between(beside, ahead).Ball(radius).In(layers)) ? beside : ahead;
}

void Ranged::ReleaseNockedArrow(int serverFrame, const Vector3& startPosition, const Vector3& startFlyDirection,
                                float rotationZ)
{
    if (!_nockedArrow)
        return;
    ArrowProjectile& arrow = *_nockedArrow;
    _nockedArrow = nullptr;
    _lastestArrowReleasedServerFrame = serverFrame;
    arrow.Self().SetParent(LevelSpecificWorldRoot::Root());
    const bool burns = _robot.HasUpgrade(UpgradeType::FireArrow);
    if (model())
    {
        model()->PlayUpper("Bow_Release");
        model()->ArrowHolder->SetActive(false);
    }
    showAim(false);
    if (WeaponModel* bow = _its.Arsenal.InHand())
        AudioManager::Instance()->PlayOn(burns ? "FireBowLaunch" : "BowRelease", bow->Self());
    _bowDrawSound = nullptr;

    arrow.StartFlying(startPosition, startFlyDirection, !_robot.IsMainPlayer(), &_robot, burns, serverFrame, rotationZ);
    if (const auto* seeking = _robot.GetUpgrade<SingleValueFloatUpgrade>(UpgradeType::SeekingArrows))
        arrow.SetSeekTargetAtSpeed(seeking->Value);
    if (CurrentPeerRole() != PeerRole::Server)
        return;
    auto event = FireArrowEvent::Create(GlobalTargets::AllClients, Reliability::ReliableOrdered);
    event->ArrowID = static_cast<float>(arrow.GetProjectileID());
    event->OwnerID = _robot.GetNetworkID();
    event->StartFlyDirection = startFlyDirection;
    event->StartPosition = startPosition;
    event->StartServerFrame = serverFrame;
    event->StartRotationZ = rotationZ;
    event->Send();
}

void Ranged::ProcessFireArrowEvent(const FireArrowEvent& fireArrowEvent)
{
    ReleaseNockedArrow(fireArrowEvent.StartServerFrame, fireArrowEvent.StartPosition, fireArrowEvent.StartFlyDirection,
                       fireArrowEvent.StartRotationZ);
}

void Ranged::CancelArrowDrawn()
{
    if (!_nockedArrow)
        return;
    _robot.SetAttackKeyHeld(false);
    _robot.SetAttackShipLaserKeyHeld(false);
    if (CurrentPeerRole() == PeerRole::Server)
    {
        auto event = CancelArrowDrawEvent::Create(GlobalTargets::AllClients, Reliability::ReliableOrdered);
        event->PlayerID = _robot.GetNetworkID();
        event->Send();
    }
    if (EnergySource* source = _robot.GetEnergySource())
        source->Credit(ProjectileManager::Instance()->ArrowEnergyCost);
    if (WorldAudioSource* sound = std::exchange(_bowDrawSound, nullptr))
        sound->StopPlaying();
    UnEquipNockedArrow();
}

void Ranged::UnEquipNockedArrow()
{
    PutAwayGrenade();
    if (!model())
        return;
    if (model()->ArrowHolder)
        model()->ArrowHolder->SetActive(false);
    if (ArrowProjectile* arrow = std::exchange(_nockedArrow, nullptr))
        arrow->DestroyProjectile();
    showAim(false);
}

float Ranged::GetNockedArrowRotation() const { return _nockedArrow ? _nockedArrow->Self().LocalEuler().Z : 0; }

void Ranged::Listen(FirstPersonMoverState& state)
{
    listen(state.NockedArrowRotation, &Ranged::onNockedArrowRotationChanged);
    listen(state.AttackDirection, &Ranged::onAttackDirectionChanged);
}

void Ranged::onNockedArrowRotationChanged()
{
    if (const FirstPersonMoverState* shared = observedState(); shared && _nockedArrow)
        _nockedArrow->Self().SetLocalEuler({0, 0, shared->NockedArrowRotation});
}

// --- Slow motion ---

void Ranged::tryEngageAimTime(const CommandStep& step)
{
    const auto* aimTime = _robot.GetUpgrade<AimTimeUpgrade>(UpgradeType::AimTime);
    if (!_robot.IsMainPlayer() || !_nockedArrow || !step.Input.SecondAttackDown || !aimTime)
        return;
    if (_isSlowMoAiming)
        return StopSlowMoAiming();
    _isSlowMoAiming = true;
    _slowMoAimEnergyDrain = aimTime->EnergyDrainPerSecond;
    TimeManager::Instance()->SetBaseTimeScale(aimTime->NewTimeScale);
    if (model())
        model()->SetUpperFloat("BowDrawMultiplier", 1 / aimTime->NewTimeScale);
    showSlowedTime(_robot, true);
    if (cameraAnimator())
        cameraAnimator()->SetBool("IsSlowMoAiming", true);
}

void Ranged::StopSlowMoAiming()
{
    if (!std::exchange(_isSlowMoAiming, false))
        return;
    if (TimeManager* time = TimeManager::Instance())
        time->SetBaseTimeScale(1);
    if (model())
        model()->SetUpperFloat("BowDrawMultiplier", 1);
    if (cameraAnimator())
        cameraAnimator()->SetBool("IsSlowMoAiming", false);
    showSlowedTime(_robot, false);
}

void Ranged::DrainAimEnergy()
{
    EnergySource* source = _isSlowMoAiming ? _robot.GetEnergySource() : nullptr;
    if (!source)
        return;
    const float drain = _slowMoAimEnergyDrain * Time().Step;
    if (source->CanConsume(drain))
        source->Consume(drain);
    else
        StopSlowMoAiming();
}

// --- Grenades ---

void Ranged::ExecuteGrenade(const CommandStep& step)
{
    if (isBarred(step))
        return;
    if (!_isAimingGrenade && (step.Input.AttackKeyDown || step.Input.AttackKeyHeld))
        tryAimGrenade();
    holdGrenade();
    if (_isAimingGrenade && step.Input.AttackKeyUp)
        tryThrowGrenade();
}

void Ranged::tryAimGrenade()
{
    const auto* grenades = _robot.GetUpgrade<GrenadeUpgrade>(UpgradeType::FireGrenade);
    if (!grenades || !canPay(grenades->EnergyCost, true))
        return;
    if (EnergySource* source = _robot.GetEnergySource())
        source->Consume(grenades->EnergyCost);
    _isAimingGrenade = true;
    moveArm(GrenadeMove::Aim);
    if (!_robot.IsOwner())
        return; // only the server has a grenade
    Grenade& grenade = ProjectileManager::Instance()->CreateMortarProjectile(&_robot);
    _aimingGrendade = grenade;
    holdGrenade();
}

void Ranged::holdGrenade()
{
    const WeaponModel* hand = model() ? model()->GetWeaponModel(WeaponType::Grenade) : nullptr;
    if (!_aimingGrendade || !hand)
        return;
    Object& grenade = _aimingGrendade->Self();
    if (CurrentPeerRole() == PeerRole::Alone)
        grenade.SetParent(&hand->Self(), Keep::LocalPose), grenade.SetLocalPose({}, {});
    else // other peers receive its pose relative to its parent, and do not have this parent
        grenade.SetPose(hand->Position(), hand->Rotation());
}

void Ranged::tryThrowGrenade()
{
    _isAimingGrenade = false;
    // The number alternates, because a click can be over before the state is sent. The next throw would be no change.
    _latestThrow = _latestThrow == GrenadeMove::Throw ? GrenadeMove::NextThrow : GrenadeMove::Throw;
    moveArm(_latestThrow);
    if (Grenade* grenade = std::exchange(_aimingGrendade, nullptr))
    {
        const Vector3 start = GetGrenadeLaunchPosition();
        grenade->Self().SetParent(LevelSpecificWorldRoot::Root());
        grenade->Self().SetPosition(start);
        grenade->Throw(GetGrenadeLaunchVelocity());
    }
}

void Ranged::PutAwayGrenade()
{
    if (std::exchange(_isAimingGrenade, false))
        moveArm(GrenadeMove::PutAway);
    if (Grenade* grenade = std::exchange(_aimingGrendade, nullptr))
        grenade->Self().Destroy();
}

void Ranged::moveArm(GrenadeMove move)
{
    showArm(move);
    if (FirstPersonMoverState* shared = ownState())
        shared->AttackDirection = move;
}

void Ranged::showArm(GrenadeMove move)
{
    Animator* body = model() ? model()->UpperAnimator.Get() : nullptr;
    if (!body)
        return;
    if (move == GrenadeMove::Aim)
        model()->PlayUpper("AimGrenade");
    else if (move == GrenadeMove::Throw || move == GrenadeMove::NextThrow)
        model()->PlayUpper("ThrowGrenade");
    else if (body->IsIn("AimGrenade"))
        model()->CrossFadeUpper("Idle_Sword", 0.15f); // otherwise its arm would stay up
}

void Ranged::onAttackDirectionChanged()
{
    if (observedState() && model()) // without a model, it is an earlier throw that a latecomer hears of
        _robot.Start(followArmAtEndOfFrame());
}

void Ranged::ShowState()
{
    if (const FirstPersonMoverState* shared = observedState();
        shared && shared->AttackDirection.As<GrenadeMove>() == GrenadeMove::Aim)
        _robot.Start(followArmAtEndOfFrame());
}

Routine Ranged::followArmAtEndOfFrame()
{
    co_await EndOfFrame(); // the grenade may be new in its hand, and a fall may have arrived together with this
    if (const FirstPersonMoverState* shared = observedState(); shared && !_its.Knockdown.IsOnFloor())
        showArm(shared->AttackDirection.As<GrenadeMove>());
}

Vector3 Ranged::GetGrenadeLaunchPosition() const
{
    constexpr float inFront = 1.6f;
    const Vector3 chest = _robot.GetCenterOfChestPosition();
    const WeaponModel* hand = model() ? model()->GetWeaponModel(WeaponType::Grenade) : nullptr;
    if (hand && !PhysicsManager::FindWallOrFloor(Cast::Between(chest, hand->Position()).Ball(Grenade::Radius)))
        return hand->Position();
    const Hit wall =
        PhysicsManager::FindWallOrFloor(Cast::Along(chest, _robot.Forward(), inFront).Ball(Grenade::Radius));
    return chest + _robot.Forward() * (wall ? wall.Distance : inFront);
}

Vector3 Ranged::GetGrenadeLaunchVelocity() const
{
    constexpr float speed = 30, lossPerTilt = 25, fullTilt = 30;
    if (!model())
        return {};
    const float tilt = state() ? state()->TorsoTiltX.Get() : 0;
    // Uses the direction of its look, since its chest sways while it runs.
    const Quaternion look = Quaternion::FromEuler({tilt, YawOf(_robot.Forward()), 0});
    return look * Vector3(0, 1, 4).Unit() * (speed - lossPerTilt * std::clamp(tilt / fullTilt, -2.0f, 1.0f));
}

} // namespace tarnwick
