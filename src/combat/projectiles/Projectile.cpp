#include "combat/projectiles/Projectile.h"
#include "ai/CharacterTracker.h"
#include "combat/PeerRole.h"
#include "combat/weapons/SwordBlockArea.h"
#include "combat/weapons/WeaponKind.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/util/CacheManager.h"
#include "core/util/DestroyPooledAfterWait.h"
#include "core/util/PooledTemplateReference.h"
#include "core/util/WorldQueries.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Lines.h"
#include "level/triggers/IgnoreAsPlayerTrigger.h"
#include "net/schema/ArrowEvents.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeDescription.h"

namespace tarnwick
{

namespace
{
/// Seconds in which the same robot cannot deflect it twice.
constexpr float betweenDeflections = 0.2f;
/// Seconds until the trail appears. It would otherwise start in the shooter's face.
constexpr float trailDelay = 0.3f;
} // namespace

void Projectile::Describe(TypeOf<Projectile>& type)
{
    type.Field("VelocityMagnitude", &Projectile::VelocityMagnitude);
    type.Field("TimeToLive", &Projectile::TimeToLive);
    type.Field("DeflectKnockBackVelocity", &Projectile::DeflectKnockBackVelocity);
    type.Field("DeflectKnockBackDistance", &Projectile::DeflectKnockBackDistance);
    type.Field("RangeToMakeFlyBySound", &Projectile::RangeToMakeFlyBySound);
    type.Field("CanBeDeflected", &Projectile::CanBeDeflected);
    type.Field("PassThroughEnvironment", &Projectile::PassThroughEnvironment);
    type.Field("MainCollider", &Projectile::MainCollider);
}

void Projectile::SetOwner(Character& owner) { _owner = owner; }
bool Projectile::IsOwnedByPlayer() const { return _owner && _owner->IsPlayerTeam; }

// --- The flight ---

void Projectile::StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound,
                             Character* owner)
{
    StartFlying(startPosition, flyDirection, makeFlyBySound, owner, getCurrentFrame(), Self().LocalEuler().Z);
}

void Projectile::StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound,
                             Character* owner, int startServerFrame, float rotationZ)
{
    _owner = owner;
    _isFlying = true;
    _startServerFrame = startServerFrame;
    _startPosition = startPosition;
    if (MainCollider)
        MainCollider->SetEnabled(true);
    Self().SetPose(startPosition, Quaternion::Look(flyDirection));
    const Vector3 facing = Self().LocalEuler();
    Self().SetLocalEuler({facing.X, facing.Y, rotationZ});
    _velocity = flyDirection * VelocityMagnitude;
    resetTimeToLive();
    _hasMadeFlyBySound = !makeFlyBySound;
    CharacterTracker* robots = CharacterTracker::Instance();
    _playerTransform = robots ? robots->GetPlayerTransform() : nullptr;
    After(trailDelay,
          [this, flight = ++_flight]
          {
              if (_isFlying && flight == _flight)
                  setTrailEnabled(true);
          });
}

void Projectile::SetInactive()
{
    _startServerFrame = -1;
    _isFlying = false;
    if (MainCollider) // so that anything it touches at its next start counts as a new contact
        MainCollider->SetEnabled(false);
    if (DestroyPooledAfterWait* countdown = Find<DestroyPooledAfterWait>())
        countdown->StopCountdown();
    setTrailEnabled(false);
}

void Projectile::resetTimeToLive()
{
    if (TimeToLive <= 0)
        return;
    DestroyPooledAfterWait* countdown = Find<DestroyPooledAfterWait>();
    (countdown ? *countdown : Self().Add<DestroyPooledAfterWait>()).StartCountdown(TimeToLive);
}

void Projectile::fly()
{
    if (!_isFlying)
        return;
    const auto ticks = static_cast<float>(int64_t(getCurrentFrame()) - _startServerFrame);
    Self().SetPosition(_startPosition + _velocity * (ticks * Time().Step));
    tryMakeFlyBySound();
}

void Projectile::tryMakeFlyBySound()
{
    if (_hasMadeFlyBySound || !_playerTransform ||
        Distance(_playerTransform->Position(), Position()) >= RangeToMakeFlyBySound)
        return;
    _hasMadeFlyBySound = true;
    AudioManager::Instance()->PlayClipAtTransform(GetFlyByAudioClips(), Self());
}

const Projectile::Sounds& Projectile::GetFlyByAudioClips() const { return AudioLibrary::Instance()->ArrowFlyBy; }

Found<TrailRenderer> Projectile::GetTrailRenderer() const { return Find<TrailRenderer>(); }

void Projectile::setTrailEnabled(bool enabled)
{
    if (TrailRenderer* trail = GetTrailRenderer())
        trail->SetEnabled(enabled);
}

// --- Its end ---

void Projectile::DestroyProjectile()
{
    _isFlying = false;
    if (PooledTemplateReference* pool = Find<PooledTemplateReference>())
        pool->DestroyOrReturnToPool();
    else
        Self().Destroy();
}

void Projectile::OnEnvironmentCollided(bool playImpactVFX)
{
    if (PassThroughEnvironment || !_isFlying)
        return;
    if (MainCollider)
        MainCollider->SetEnabled(false);
    PlayGroundImpactAudioClip();
    PlayExtraGroundImpactAudioClips();
    if (playImpactVFX)
        PlayGroundImpactVFX();
    DestroyProjectile();
}

void Projectile::PlayGroundImpactAudioClip() { AudioManager::Instance()->PlayAt("ArrowImpactGround", Position()); }

// --- Deflection ---

void Projectile::TryDeflectOnTriggerEnter(Collider& otherCollider)
{
    if (!_isFlying || !CanBeDeflected || CacheManager::GetIgnoreAsPlayerTrigger(otherCollider.Self()))
        return;
    const SwordBlockArea* area = CacheManager::GetSwordBlockArea(otherCollider.Self());
    if (area && shouldBeDeflectedBySwordBlockArea(*area) && !area->DestroyProjectilesOnImpact)
    {
        FirstPersonMover* bearer = area->GetOwner();
        if (bearer && !bearer->AlreadyRecentlyHitLastByProjectile(GetAttackID()) && tryFlyBackFromDeflection(*bearer))
            return;
    }
    const RigidBody* body = otherCollider.Body();
    FirstPersonMover* robot = body ? CacheManager::GetFirstPersonMover(body->Self()) : nullptr;
    if (robot && !robot->AlreadyRecentlyHitLastByProjectile(GetAttackID()) &&
        !robot->IsSwingingMeleeWeaponHorizontally())
        tryFlyBackFromDeflection(*robot);
}

bool Projectile::tryFlyBackFromDeflection(FirstPersonMover& characterHit)
{
    const bool isTooSoon = Time().Now < _timeToEnableAdditionalDeflection && _lastDeflectedBy.Get() == &characterHit;
    const auto* block = characterHit.GetUpgrade<BlockProjectilesUpgrade>(UpgradeType::BlockArrows);
    if (isTooSoon || !block || !characterHit.IsAlive() || characterHit.HasFallenDown() ||
        !WeaponKinds::All()[characterHit.GetEquippedWeaponType()].DeflectsProjectiles)
        return false;
    const float facingYaw = WorldQueries::GetRotationYFromDirection(characterHit.Forward());
    const float delta = DeltaAngle(facingYaw, WorldQueries::GetRotationYFromDirection(-_velocity));
    if (std::abs(delta) > block->CoveredAngleFromCenter)
        return false;

    const Vector3 direction = directionAfterDeflection(characterHit, block->DeflectAtNearestTarget, facingYaw, delta);
    characterHit.KnockBackCharacter((Forward() - direction).Unit() * DeflectKnockBackVelocity,
                                    DeflectKnockBackDistance);
    characterHit.PlayBlockProjectileAnimation();
    characterHit.TrackAttackIDDeflected(GetAttackID());
    _owner = characterHit;
    _lastDeflectedBy = characterHit;
    flyFromHere(direction * _velocity.Length());
    if (const auto* fire = characterHit.GetUpgrade<FireUpgrade>(UpgradeType::FireSword))
        if (const FireSpreadDefinition* definition = fire->GetFireSpreadDefinition())
            OnFlamingDeflection(*definition);
    OnProjectileDeflected(true);
    return true;
}

Vector3 Projectile::directionAfterDeflection(const FirstPersonMover& robot, bool atNearestTarget, float facingYaw,
                                             float delta) const
{
    constexpr float maxAngle = 70;
    if (atNearestTarget)
        if (const Character* enemy =
                CharacterTracker::Instance()->GetEnemyAtClosestAngleYInDirection(robot, robot.Self(), maxAngle))
            return (enemy->GetPositionToDeflectArrowsAt() - Position()).Unit();
    Vector3 mirrored = WorldQueries::GetDirectionFromYRotation(facingYaw - delta);
    mirrored.Y = _velocity.Unit().Y;
    return mirrored.Unit();
}

void Projectile::flyFromHere(const Vector3& velocity)
{
    _velocity = velocity;
    Self().SetForward(velocity);
    _startServerFrame = getCurrentFrame();
    _startPosition = Position();
    _timeToEnableAdditionalDeflection = Time().Now + betweenDeflections;
}

void Projectile::FlyBackFromNonCharacterDeflection(FirstPersonMover* targetCharacterToTravelTo,
                                                   bool dispatchNetworkEvent)
{
    if (Time().Now < _timeToEnableAdditionalDeflection)
        return;
    _owner = nullptr;
    flyFromHere(targetCharacterToTravelTo
                    ? (targetCharacterToTravelTo->GetCenterOfChestPosition() - Position()).Unit() * _velocity.Length()
                    : _velocity);
    resetTimeToLive();
    OnProjectileDeflected(false);
    if (!dispatchNetworkEvent || CurrentPeerRole() != PeerRole::Server)
        return;
    auto event = DeflectedArrowEvent::Create(GlobalTargets::AllClients, Reliability::ReliableOrdered);
    event->ArrowID = _projectileID;
    event->FlyDirection = Forward();
    event->NewFireType = static_cast<int>(GetFireType());
    event->RotationZ = Self().LocalEuler().Z;
    event->ServerFrame = _startServerFrame;
    event->StartPosition = Position();
    event->Send();
}

} // namespace tarnwick
