#include "story/space/weapons/BattleCruiserLaser.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/util/CacheManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "robot/body/MechBodyPart.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/BattleCruiserShields.h"
#include "story/space/GlobalBattleCruiserParticleSystem.h"
#include "story/space/weapons/BattleCruiserMissile.h"

namespace tarnwick
{

namespace
{
constexpr float beamRange = 2000, freeReach = 800, beamWidth = 0.25f;
} // namespace

void BattleCruiserLaser::Describe(TypeOf<BattleCruiserLaser>& type)
{
    using Self = BattleCruiserLaser;
    type.Base<BattleCruiserMountedWeapon>();
    type.Field("LaserBeamObject", &Self::LaserBeamObject);
    type.Field("Animator", &Self::Animator);
    type.Field("OneLaserPushbackVelocity", &Self::OneLaserPushbackVelocity);
    type.Field("RigidBodyImpactForce", &Self::RigidBodyImpactForce);
    type.Field("AnimationSpeedMultiplier", &Self::AnimationSpeedMultiplier);
    type.Field("ShieldDamageMultiplier", &Self::ShieldDamageMultiplier);
}

void BattleCruiserLaser::Initialize(BattleCruiserController& owner)
{
    BattleCruiserMountedWeapon::Initialize(owner);
    LaserBeamObject->SetActive(false);
    Animator->Speed = AnimationSpeedMultiplier;
}

// --- A shot ---

void BattleCruiserLaser::onFireWeaponStarted(const Kinds& weaponsAlreadyFired)
{
    if (std::ranges::find(weaponsAlreadyFired, BattleCruiserWeaponType) == weaponsAlreadyFired.end())
        playBlast();
    LaserBeamObject->SetActive(true);
    Animator->Play("Fire");
    _currentAttackID = AttackManager::Instance()->GetNextAttackID();
    _owner->AddVelocity(_owner->Forward() * -OneLaserPushbackVelocity);
}

void BattleCruiserLaser::playBlast() const
{
    constexpr float carries = 45; // the sound has to carry far, because beams kill from a distance
    if (WorldAudioSource* blast = AudioManager::Instance()->PlayClipAtTransform(
            AudioLibrary::Instance()->BattleCruiserLaserBlast, _owner->Self()))
        blast->SetMinDistance(carries);
}

void BattleCruiserLaser::OnLaserAnimationFinished()
{
    LaserBeamObject->SetActive(false);
    _isFiringWeapon = false;
}

void BattleCruiserLaser::OnFrame()
{
    if (_isDamaged || !_owner)
        return tryRemoveImpactVFX();
    updateForwardDirectionFromReticuleTarget();
    const Quaternion before = std::exchange(_lastRotation, Rotation());
    if (!_isFiringWeapon)
    {
        tryRemoveImpactVFX();
        return;
    }
    if (tryHitShield() || sweepBodies(before))
        return;
    setReach(freeReach);
    tryRemoveImpactVFX();
}

bool BattleCruiserLaser::tryHitShield()
{
    const Hit hit =
        App::Current().Get<Physics>().First(Cast::Along(Position(), Forward(), beamRange)
                                                .In(static_cast<uint32_t>(PhysicsManager::GetBattlecruiserShieldMask()))
                                                .WithTriggers());
    if (!hit || !hit.Body)
        return false;
    Object& holder = hit.Body->Self();
    BattleCruiserController* ship = CacheManager::GetBattleCruiserController(holder);
    if (ship && ship != _owner.Get())
    {
        if (!ship->HasShields())
            return false;
        ship->DealShieldDamageFromLaser(ShieldDamageMultiplier);
        if (BattleCruiserShields* shields = CacheManager::GetBattleCruiserShields(hit.What()))
            shields->ShineAt(hit.Point);
        moveImpactVFX(hit.Point);
        emitShieldSparks(hit.Point);
        setReach(hit.Distance);
        return true;
    }
    BattleCruiserMissile* missile = CacheManager::GetBattlecruiserMissile(holder);
    if (!missile)
        return false;
    setReach(hit.Distance);
    missile->DetonateFromWeaponContact();
    return true;
}

bool BattleCruiserLaser::sweepBodies(const Quaternion& from)
{
    const Quaternion to = Rotation();
    const int steps = std::clamp(RoundToInt(Time().Delta * 60), 1, 6); // one for each 1/60 s, however long frames are
    for (int i = 1; i < steps; ++i)
    {
        Self().SetRotation(Slerp(from, to, static_cast<float>(i) / static_cast<float>(steps)));
        tryHitBodies();
    }
    Self().SetRotation(to);
    return tryHitBodies();
}

bool BattleCruiserLaser::tryHitBodies()
{
    std::array<Hit, 64> hits;
    const Cast beam = Cast::Along(Position(), Forward(), beamRange)
                          .In(static_cast<uint32_t>(PhysicsManager::GetBodyPartHitBoxMask()))
                          .WithTriggers();
    for (const Hit& hit : App::Current().Get<Physics>().All(beam, hits))
        if (tryCut(hit))
            return true;
    return false;
}

bool BattleCruiserLaser::tryCut(const Hit& hit)
{
    // The hit may be on the box around a part, or on its voxels.
    const Object* holder = hit.What().Parent();
    MechBodyPart* part = holder ? CacheManager::GetMechBodyPart(*holder) : nullptr;
    if (!part)
        part = MechBodyPart::TryGetFromCollider(*hit.Who);
    if (!part || !part->CanBeDamaged || part->GetOwner() == _owner.Get())
        return false;
    constexpr float margin = 2;
    const Vector3 forward = Forward();
    const bool isRobot = part->GetOwner();
    if (!part->TryStabVolume(
            hit.Point - forward * margin, hit.Point + forward * (hit.Who->Box().Size().Length() + margin),
            {_currentAttackID, _owner, DamageSourceType::BattleCruiserLaser}, isRobot ? 3 : 1,
            isRobot ? FireType::NoDamageDarkenAroundImpact : FireType::NoDamageDarkenAroundImpactWeak, true))
        return false;
    emitFire(hit.Point);
    moveImpactVFX(hit.Point);
    setReach(hit.Distance + 1);
    RigidBody* body = part->GetRigidbodyInParent();
    if (body && !body->IsKinematic())
        body->AddForceAt(forward * RigidBodyImpactForce, hit.Point);
    return true;
}

// --- Visuals ---

void BattleCruiserLaser::setReach(float length) { Self().SetLocalScale({beamWidth, beamWidth, length}); }

void BattleCruiserLaser::moveImpactVFX(const Vector3& position)
{
    _timeOfShowImpactVFX = Time().Now;
    if (!_impactVFX)
        _impactVFX = AttackManager::Instance()->CreateBattleCruiserLaserImpactVFX();
    if (_impactVFX)
        _impactVFX->SetPosition(position);
}

void BattleCruiserLaser::tryRemoveImpactVFX()
{
    constexpr double staysFor = 0.3;
    if (!_impactVFX || Time().Now <= _timeOfShowImpactVFX + staysFor)
        return;
    AttackManager::Instance()->DestroyBattleCruiserLaserImpactVFX(*_impactVFX);
    _impactVFX = nullptr;
}

void BattleCruiserLaser::emitShieldSparks(const Vector3& position)
{
    constexpr double betweenSparks = 0.1;
    if (Time().Now < _lastShieldVFXTime + betweenSparks)
        return;
    _lastShieldVFXTime = Time().Now;
    GlobalBattleCruiserParticleSystem::Instance()->EmitSingle(position, Forward());
    GlobalBattleCruiserParticleSystem::Instance()->EmitSingle(position, -Forward());
}

void BattleCruiserLaser::emitFire(const Vector3& position) const
{
    constexpr int flames = 7;
    constexpr float back = 5, aside = 2, lifeTime = 1;
    for (int i = 0; i < flames; ++i)
    {
        const float x = Chance().Float(-aside, aside), y = Chance().Float(-aside, aside),
                    z = Chance().Float(-aside, aside);
        GlobalFireParticleSystem::SpawnSingleBig(position, Forward() * -back + Vector3(x, y, z), lifeTime);
    }
}

void BattleCruiserLaser::OnDestroyed()
{
    BattleCruiserMountedWeapon::OnDestroyed();
    if (AttackManager* effects = _impactVFX ? AttackManager::Instance() : nullptr)
        effects->DestroyBattleCruiserLaserImpactVFX(*_impactVFX);
}

void BattleCruiserLaserAnimationCallbacks::Describe(TypeOf<BattleCruiserLaserAnimationCallbacks>& type)
{
    type.Field("Laser", &BattleCruiserLaserAnimationCallbacks::Laser);
    type.Method("OnLaserAnimationFinished", &BattleCruiserLaserAnimationCallbacks::OnLaserAnimationFinished)
        .ClipsMayCall();
}

} // namespace tarnwick
