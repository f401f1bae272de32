/*
 * Throws intruding robots away from a spawn station and sends their projectiles back. Arrows and
 * robots come in through OnTriggerEnter and OnTriggerStay and are sorted out in repulse; bullets
 * with a fire type are handled in ActionOnEachObject, driven by the physics step. Both ways end in
 * show, which sets the visible flag in the spawn point's state, creates the effect and may start
 * speech.
 */
#include "match/AntiSpawnCampSphere.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/util/CacheManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "level/triggers/WhoEntered.h"
#include "match/MultiplayerSpawnPoint.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void AntiSpawnCampSphere::Describe(TypeOf<AntiSpawnCampSphere>& type)
{
    type.Field("OwnerSpawnPoint", &AntiSpawnCampSphere::OwnerSpawnPoint);
    type.Field("AntiCampCommentatorDelay", &AntiSpawnCampSphere::AntiCampCommentatorDelay).AtLeast(0);
    type.Field("FallPowerMultiplier", &AntiSpawnCampSphere::FallPowerMultiplier).AtLeast(0);
}

void AntiSpawnCampSphere::SetVisible(bool visible)
{
    if (!_animator)
        _animator = Find<Animator>();
    // Hiding an inactive sphere plays nothing, while showing is played in either case.
    if (_animator && (visible || Self().IsActive()))
        _animator->Play(visible ? "Show" : "Hidden");
}

// --- Detecting intruders ---

void AntiSpawnCampSphere::OnPhysicsStep()
{
    if (TheSession().IsServer())
        ActionOnEachFixedUpdate();
}

void AntiSpawnCampSphere::OnTriggerEnter(Collider& other)
{
    PerformActionOnEachObjectThatIsInsideTrigger::OnTriggerEnter(other);
    repulse(other);
}

BulletProjectile* AntiSpawnCampSphere::GetObjectFromCollider(Collider& otherCollider)
{
    return IsPassedOver(otherCollider) ? nullptr : CacheManager::GetBulletProjectile(otherCollider.Self());
}

void AntiSpawnCampSphere::ActionOnEachObject(BulletProjectile& component)
{
    if (component.FireType != FireType::None)
        deflect(component, false, COMMENTATOR_SEQUENCE_SpawnCampFlameBreathRepulsed);
}

void AntiSpawnCampSphere::repulse(Collider& other)
{
    if (!TheSession().IsServer())
        return;
    // An arrow is finished here even if deflect leaves it alone; it is never tested as a robot.
    if (ArrowProjectile* arrow = CacheManager::GetArrowProjectile(other.Self()))
        return deflect(*arrow, true, COMMENTATOR_SEQUENCE_SpawnCampArrowRepulsed);
    FirstPersonMover* robot = HumanoidOf(other);
    // OnTriggerStay leads here again while the robot is inside, so HasFallenDown keeps one that is
    // already down from being thrown anew each time.
    if (robot && robot->IsInitialized() && robot->IsAttachedAndAlive() && !isInStation(*robot) &&
        !robot->HasFallenDown() && !isImmune(*robot))
        repulse(*robot);
}

/// The arms of a robot that is being assembled next door can reach into this sphere.
bool AntiSpawnCampSphere::isInStation(const FirstPersonMover& robot)
{
    return robot.GetState()->IsWaitingForConstruction || (robot.IsPlayer() && robot.IsBeingConstructed());
}

bool AntiSpawnCampSphere::isImmune(const Character& robot) const
{
    return OwnerSpawnPoint && OwnerSpawnPoint->ShouldBeImmuneToSpawnCampShield(robot);
}

// --- Repelling them ---

void AntiSpawnCampSphere::repulse(FirstPersonMover& robot)
{
    // Points from the centre of the sphere to the robot, flattened and scaled to length one:
    // ground offsets of 3 and 4 become 0.6 and 0.8.
    const Vector3 direction = (robot.Position() - Position()).Flat().Unit();
    robot.SendFalling(direction, FallPowerMultiplier, 1, 0.25f, nullptr);
    show(robot.GetCenterOfChestPosition(), direction, COMMENTATOR_SEQUENCE_SpawnCamperRepulsed);
}

void AntiSpawnCampSphere::deflect(Projectile& projectile, bool dispatchNetworkEvent, const char* speech)
{
    // A projectile without an owner, or whose owner is not a FirstPersonMover, is left to fly on,
    // since the deflection needs such an owner.
    FirstPersonMover* owner = projectile.GetOwner() ? projectile.GetOwner()->As<FirstPersonMover>() : nullptr;
    if (!projectile.IsFlying() || !owner || isImmune(*owner))
        return;
    projectile.FlyBackFromNonCharacterDeflection(owner, dispatchNetworkEvent);
    // Has to be read before show sets the flag. Afterwards it would be true for any attached spawn
    // point, and no projectile would ever get its speech. So a projectile is remarked on only if
    // it reveals the sphere, while a thrown robot can be at any time.
    const bool wasVisible =
        OwnerSpawnPoint && OwnerSpawnPoint->IsAttached() && OwnerSpawnPoint->State()->IsAntiCampingSphereVisible;
    show(projectile.Position(), projectile.Forward(), wasVisible ? nullptr : speech);
}

void AntiSpawnCampSphere::show(const Vector3& position, const Vector3& direction, const char* speech)
{
    if (!OwnerSpawnPoint || !OwnerSpawnPoint->IsAttached())
        return;
    OwnerSpawnPoint->State()->IsAntiCampingSphereVisible = true;
    OwnerSpawnPoint->CreateVFXEvent(position, direction);
    if (!speech || !GameModeManager::ShouldPlayAntiSpawnCampDialogueForSpawnPoints())
        return;
    // Some players keep running into the sphere. The commentators must still get to the end of other remarks.
    constexpr float pause = 8;
    SpeechAudioManager& commentators = *SpeechAudioManager::Instance();
    // A remark that comes too soon is dropped, not kept for later: 5 seconds after the last
    // sequence started nothing is requested, at 8 it is.
    if (commentators.GetTimeSinceLastSequenceStartServer() >= pause)
        commentators.PlaySequence(speech, true, AntiCampCommentatorDelay);
}

} // namespace tarnwick
