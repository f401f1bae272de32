#include "robot/walkers/MortarWalker.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/ExplodeWhenCut.h"
#include "combat/projectiles/BulletProjectile.h"
#include "combat/projectiles/Grenade.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/ParticleSystem.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/walkers/SpiderBodyBalancer.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageTarget.h"
#include "upgrades/ArmorManager.h"

namespace tarnwick
{

namespace
{
/// How many degrees the head can look to the side before the body follows.
constexpr float neckRoom = 10;
/// How long it goes on firing after it has lost its last leg.
constexpr float longestLifeWithoutLegs = 20;
constexpr double shockWaveDelay = 0.3;
constexpr float shockWaveRange = 15, shockWaveSpeed = 50;

void setActive(Object* object, bool active)
{
    if (object)
        object->SetActive(active);
}

bool isGone(const MechBodyPart* tube) { return !tube || tube->HasLostAllConnectionPointsToParent(); }
} // namespace

void MortarWalker::Describe(TypeOf<MortarWalker>& type)
{
    type.Base<Character>();
    type.Field("Head", &MortarWalker::Head);
    type.Field("ProjectileSpawnPoint", &MortarWalker::ProjectileSpawnPoint);
    type.Field("HeadRotationSpeed", &MortarWalker::HeadRotationSpeed);
    type.Field("HeadRotationRestoreSpeed", &MortarWalker::HeadRotationRestoreSpeed);
    type.Field("FireVFX", &MortarWalker::FireVFX);
    type.Field("MachineGunFireVFX", &MortarWalker::MachineGunFireVFX);
    type.Field("MachineGunWarmupVFX", &MortarWalker::MachineGunWarmupVFX);
    type.Field("MachineGunWarmupTime", &MortarWalker::MachineGunWarmupTime);
    type.Field("ResetRotation", &MortarWalker::ResetRotation);
    type.Field("TimeBetweenRotations", &MortarWalker::TimeBetweenRotations);
    type.Field("TimeToRotate", &MortarWalker::TimeToRotate);
    type.Field("NumProjectiles", &MortarWalker::NumProjectiles);
    type.Field("NumProjectilesBeforeNextFireLocation", &MortarWalker::NumProjectilesBeforeNextFireLocation);
    type.Field("WaitBetweenProjectiles", &MortarWalker::WaitBetweenProjectiles);
    type.Field("VelocityOffset", &MortarWalker::VelocityOffset);
    type.Field("DefaultVelocity", &MortarWalker::DefaultVelocity);
    type.Field("HeadBodyPart", &MortarWalker::HeadBodyPart);
    type.Field("CentralBodyPartForExplosion", &MortarWalker::CentralBodyPartForExplosion);
    type.Field("FireYVelocity", &MortarWalker::FireYVelocity);
    type.Field("MachineGunRotationSpeed", &MortarWalker::MachineGunRotationSpeed);
    type.Field("MachineGunBarrel", &MortarWalker::MachineGunBarrel);
    type.Field("RootBodyTransform", &MortarWalker::RootBodyTransform);
    type.Field("EnergyCrystals", &MortarWalker::EnergyCrystals);
    type.Field("KillOnAllEnergyCrystalsDestroyed", &MortarWalker::KillOnAllEnergyCrystalsDestroyed);
    type.Field("WaitBetweenMachineGunBullets", &MortarWalker::WaitBetweenMachineGunBullets);
    type.Field("CreateExplosionOnDeath", &MortarWalker::CreateExplosionOnDeath);
    type.Field("ExplosionSpawnPoint", &MortarWalker::ExplosionSpawnPoint);
    type.Field("BodyPartsToFireGrenadesFrom", &MortarWalker::BodyPartsToFireGrenadesFrom);
    type.Field("UseMindSpaceGrenade", &MortarWalker::UseMindSpaceGrenade);
}

void MortarWalker::OnCreated()
{
    Character::OnCreated();
    _bodyBalancer = Find<SpiderBodyBalancer>();
    _characterController = Find<CharacterCapsule>();
    _projectileVelocity = DefaultVelocity;
}

void MortarWalker::OnStarted()
{
    Character::OnStarted();
    const std::optional<Vector3> underside = HeadBodyPart ? HeadBodyPart->GetLocalPositionOfMinLocalY() : std::nullopt;
    if (underside)
        _lastHeadMinLocalYDistance = underside->Y;
}

void MortarWalker::OnDestroyed()
{
    stopMachineGun();
    Character::OnDestroyed();
}

void MortarWalker::Attached()
{
    Character::Attached();
    _state = &dynamic_cast<MortarWalkerState&>(*State());
    _state->Transform.Bind(&Self());
    _state->RootRotation.AddCallback(this, &MortarWalker::onRootRotationChanged);
    _state->HeadRotation.AddCallback(this, &MortarWalker::onHeadRotationChanged);
    if (!TheSession().IsServer())
    {
        if (_bodyBalancer)
            _bodyBalancer->SetEnabled(false);
        _state->FiredProjectileCount.AddCallback(this, &MortarWalker::onFiredProjectileCountChanged);
    }
    const bool isArmoured =
        !IsPlayerTeam && ChallengeManager::Instance()->HasGameplayModifier(GameplayModifierType::EnemiesHaveArmor);
    if (isArmoured || _state->SpawnWithArmor)
        ArmorManager::Instance()->ApplyArmorTo(*this, false);
}

// --- A tick ---

void MortarWalker::SimulateOwner()
{
    if (!IsAttachedAndAlive())
        return;
    if (_attackKeyDown)
        fireVolley();
    simulateMachineGun();
    walk();
    if (ResetRotation)
        turnBodyAfterHead();
    placeHead();
    _state->RootRotation = Rotation();
    if (Head)
        _state->HeadRotation = Head->LocalRotation();
    ClearSeenKeys();
    dieWithoutLegs();
}

/// Otherwise a fight might never end: its bombs can keep everybody away from its crystals without hurting anybody.
void MortarWalker::dieWithoutLegs()
{
    if (!_bodyBalancer)
        return;
    // Each volley makes it hop, so it may seem to stand or to lie for a moment.
    const float step = _bodyBalancer->IsBrokenDown() ? Time().Step : -Time().Step;
    _secondsBrokenDown = std::max(0.0f, _secondsBrokenDown + step);
    if (_secondsBrokenDown > longestLifeWithoutLegs)
        Kill(_lastAttacker, DamageSourceType::Sword, -1);
}

void MortarWalker::walk()
{
    if (!_bodyBalancer)
        return;
    const Vector3 wish = Vector3(_horizontalMovement, 0, _verticalMovement);
    const Vector3 way = Quaternion::AroundAxis(Self().LocalEuler().Y, Vector3::Up()) * wish;
    _bodyBalancer->SetWalkVelocity(way * (MaxSpeed / std::max(1.0f, wish.Length())));
}

void MortarWalker::turnBodyAfterHead()
{
    const double now = Time().Now;
    if (now > _lastRotationTime && now < _lastRotationTime + TimeToRotate)
    {
        const Vector3 angles = Self().LocalEuler();
        Self().SetLocalEuler({angles.X, angles.Y + _rotationSpeed * Time().Step, angles.Z});
    }
    if (std::abs(_relativeHeadRotationY) > neckRoom && now > _lastRotationTime + TimeBetweenRotations)
    {
        _lastRotationTime = now;
        _rotationSpeed = _relativeHeadRotationY / TimeToRotate;
    }
}

void MortarWalker::placeHead()
{
    const Vector3 body = Self().LocalEuler();
    if (Head) // upright, no matter how the body leans
        Head->SetLocalEuler({_relativeHeadRotationX - body.X, _relativeHeadRotationY, -body.Z});
    if (!ResetRotation)
        return;
    const float kept = 1 - Time().Step * HeadRotationRestoreSpeed;
    _relativeHeadRotationX *= kept;
    _relativeHeadRotationY *= kept;
}

void MortarWalker::RotateHeadTowards(float relativeRotationX, float relativeRotationY)
{
    const float share = Time().Delta * HeadRotationSpeed;
    _relativeHeadRotationX += share * DeltaAngle(_relativeHeadRotationX, relativeRotationX);
    _relativeHeadRotationY += share * DeltaAngle(_relativeHeadRotationY, relativeRotationY);
}

// --- Bombs ---

void MortarWalker::fireVolley()
{
    Start(fireProjectiles());
    if (_bodyBalancer)
        _bodyBalancer->AddYVelocity(FireYVelocity);
    _state->FiredProjectileCount = _state->FiredProjectileCount + 1;
    playFireEffect();
}

void MortarWalker::playFireEffect()
{
    if (FireVFX)
        FireVFX->Play();
    AudioManager::Instance()->PlayClipAtTransform(AudioLibrary::Instance()->MortarFire, *ProjectileSpawnPoint);
}

MechBodyPart* MortarWalker::launchTube() const
{
    // Skips tubes that have come off since it was their turn.
    const size_t count = BodyPartsToFireGrenadesFrom.size();
    for (size_t i = 0; i < count; ++i)
        if (MechBodyPart* tube =
                BodyPartsToFireGrenadesFrom[(static_cast<size_t>(_bodyPartGrenadeFireIndex) + i) % count];
            !isGone(tube))
            return tube;
    return nullptr;
}

void MortarWalker::goToNextLaunchTube()
{
    std::erase_if(BodyPartsToFireGrenadesFrom, isGone);
    if (++_bodyPartGrenadeFireIndex >= std::ssize(BodyPartsToFireGrenadesFrom))
        _bodyPartGrenadeFireIndex = 0;
}

Vector3 MortarWalker::GetFireDirection() const
{
    const MechBodyPart* tube = launchTube();
    return tube ? tube->Forward() : ProjectileSpawnPoint->Up();
}

Routine MortarWalker::fireProjectiles()
{
    _projectileFireCount = 0;
    goToNextLaunchTube();
    for (int i = 0; i < NumProjectiles; ++i)
    {
        if (++_projectileFireCount > NumProjectilesBeforeNextFireLocation)
        {
            goToNextLaunchTube();
            _projectileFireCount = 0;
        }
        const float share = VelocityOffset + static_cast<float>(i + 1) / static_cast<float>(NumProjectiles);
        createBomb(GetFireDirection() * _projectileVelocity * share);
        co_await Seconds(WaitBetweenProjectiles);
    }
}

void MortarWalker::createBomb(const Vector3& fireVector)
{
    if (!IsAlive())
        return;
    const MechBodyPart* tube = launchTube();
    const Object& muzzle = tube ? tube->Self() : *ProjectileSpawnPoint;
    ProjectileManager& projectiles = *ProjectileManager::Instance();
    Grenade& bomb =
        UseMindSpaceGrenade ? projectiles.CreateShockwaveGrenade(this) : projectiles.CreateMortarProjectile(this);
    bomb.Self().SetPose(muzzle.Position(), muzzle.Rotation());
    bomb.Throw(fireVector);
}

// --- The gun ---

void MortarWalker::simulateMachineGun()
{
    if (!_secondAttackKeyHeld || _hasDamagedMachineGun || !MachineGunBarrel)
        return stopMachineGun();
    const double now = Time().Now;
    if (_startMachineGunFireTime < 0)
    {
        _startMachineGunFireTime = now;
        setActive(MachineGunWarmupVFX, true);
        AudioManager::Instance()->PlayClipAtTransform(
            *AudioLibrary::Instance()->GetAudioClip("Vozadizara7000MachineGunChargeUp"), *MachineGunBarrel, 0, false,
            2);
    }
    if (now >= _startMachineGunFireTime + MachineGunWarmupTime &&
        now > _lastMachineGunFireTime + WaitBetweenMachineGunBullets)
        fireBullet();
    MachineGunBarrel->SetLocalEuler(MachineGunBarrel->LocalEuler() + MachineGunRotationSpeed * Time().Step);
}

void MortarWalker::fireBullet()
{
    if (!_machineGunAudioSource)
        _machineGunAudioSource = AudioManager::Instance()->PlayClipAtTransform(
            *AudioLibrary::Instance()->GetAudioClip("BattleCruiserGatlingFireLoop"), *ProjectileSpawnPoint, 0, true, 3);
    BulletProjectile& bullet = ProjectileManager::Instance()->CreateVozadizaraBullet(
        ProjectileSpawnPoint->Position(), ProjectileSpawnPoint->Forward(), this, *ProjectileSpawnPoint);
    bullet.IsMindSpaceBullet = UseMindSpaceGrenade;
    setActive(MachineGunFireVFX, true);
    setActive(MachineGunWarmupVFX, false);
    _lastMachineGunFireTime = Time().Now;
}

void MortarWalker::stopMachineGun()
{
    _startMachineGunFireTime = -1;
    setActive(MachineGunFireVFX, false);
    setActive(MachineGunWarmupVFX, false);
    if (WorldAudioSource* loop = std::exchange(_machineGunAudioSource, nullptr))
        loop->StopPlaying();
}

// --- On other peers ---

void MortarWalker::onRootRotationChanged()
{
    if (!HasLocalControl() && !IsDetached())
        Self().SetRotation(_state->RootRotation);
}

void MortarWalker::onHeadRotationChanged()
{
    if (!HasLocalControl() && !IsDetached() && Head)
        Head->SetLocalRotation(_state->HeadRotation);
}

void MortarWalker::onFiredProjectileCountChanged()
{
    if (!IsDetached() && _state->FiredProjectileCount > 0)
        playFireEffect();
}

// --- Damage ---

bool MortarWalker::isPowerCrystalAmong(const BaseBodyPart& damaged,
                                       std::span<const Ref<BaseBodyPart>> disconnected) const
{
    auto isCrystal = [](const BaseBodyPart* part) { return part && part->PartType == MechBodyPartType::PowerCrystal; };
    return isCrystal(&damaged) || std::ranges::any_of(disconnected, isCrystal);
}

void MortarWalker::OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart,
                                      std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                                      const Vector3& impactDirection, int attackID, bool knockbackOnImpact,
                                      Character* damageOrigin, DamageSourceType damageSourceType)
{
    Character::OnBodyPartsDamaged(damagedBodyPart, disconnectedBodyParts, impactDirection, attackID, knockbackOnImpact,
                                  damageOrigin, damageSourceType);
    if (damageOrigin)
        _lastAttacker = damageOrigin;
    if (_bodyBalancer)
        _bodyBalancer->RefreshLegConnectionToBodyNextFrame();
    for (BaseBodyPart* part : disconnectedBodyParts)
        if (part && part->PartType == MechBodyPartType::PowerCrystal)
            if (ExplodeWhenCut* crystal = part->Find<ExplodeWhenCut>())
                crystal->Explode(attackID, impactDirection, damageOrigin, damageSourceType);
    _hasDamagedMachineGun = _hasDamagedMachineGun || !HasAttachedBodyPart(MechBodyPartType::MachineGun);
    if (KillOnAllEnergyCrystalsDestroyed && isPowerCrystalAmong(damagedBodyPart, disconnectedBodyParts) &&
        !HasAttachedBodyPart(MechBodyPartType::PowerCrystal))
        Kill(damageOrigin, damageSourceType, attackID);
    if (IsAttachedAndAlive())
        followUndersideOfHead();
}

void MortarWalker::followUndersideOfHead()
{
    const std::optional<Vector3> underside = HeadBodyPart ? HeadBodyPart->GetLocalPositionOfMinLocalY() : std::nullopt;
    if (!underside || !_characterController)
        return;
    const float rise = underside->Y - std::exchange(_lastHeadMinLocalYDistance, underside->Y);
    if (rise != 0)
        _characterController->SetCentre(_characterController->Centre() + Vector3::Up() * rise);
}

// --- Death ---

void MortarWalker::onDeath(Character* killer, DamageSourceType damageSourceType, int attackID)
{
    Character::onDeath(killer, damageSourceType, attackID);
    stopMachineGun();
    if (CreateExplosionOnDeath)
        explode();
    // The robot's own object has nothing left to show or to collect.
    GarbageTarget* garbage = Find<GarbageTarget>();
    (garbage ? *garbage : Self().Add<GarbageTarget>()).State = GarbageState::DestroyOnCollectStart;
    if (_rigidBody)
        _rigidBody->SetKinematic(true);
    if (_characterController)
        _characterController->SetEnabled(false);
    if (GameModeManager::ShouldDetachBodyParts() && RootBodyTransform)
        leaveWreck();
}

void MortarWalker::explode()
{
    const Vector3 place = ExplosionSpawnPoint ? ExplosionSpawnPoint->Position() : Position();
    AttackManager::Instance()->CreateMindspaceVozadizaraExplosionVFX(place);
    AudioManager::Instance()->PlayAt("MindSpaceSpiderExplosion", place);
    After(shockWaveDelay,
          [place] { GarbageManager::Instance()->SendGarbageFlyingAround(place, shockWaveRange, shockWaveSpeed); });
}

void MortarWalker::leaveWreck()
{
    for (MechBodyPart* part : GetAllBodyParts())
        part->SetMeshColliderEnabledAndNotTrigger();
    GarbageManager::Instance()->UnparentTransformAndMakeIntoGarbage(*RootBodyTransform);
}

MechBodyPart* MortarWalker::GetCentralBodyPartForExplosion() const
{
    return CentralBodyPartForExplosion ? CentralBodyPartForExplosion.Get()
                                       : Character::GetCentralBodyPartForExplosion();
}

// --- Where others aim ---

Vector3 MortarWalker::GetPositionForAIToAimAt(bool isRangedAttack) const
{
    if (!isRangedAttack && _bodyBalancer)
        if (const std::optional<Vector3> leg = _bodyBalancer->GetLegPositionForAIToAimAt())
            return *leg;
    for (const ExplodeWhenCut* crystal : EnergyCrystals)
        if (crystal && !crystal->HasExploded())
            return crystal->Position();
    const MechBodyPart* crystal = EnergyCrystals.empty() ? GetBodyPart(MechBodyPartType::PowerCrystal) : nullptr;
    return crystal ? crystal->Position() : Character::GetPositionForAIToAimAt(isRangedAttack);
}

Vector3 MortarWalker::GetPositionForCharacterCollisionRadiusCheck(const Character& askingCharacter) const
{
    return _bodyBalancer ? _bodyBalancer->GetGroundedPointClosestTo(askingCharacter.Position())
                         : Character::GetPositionForCharacterCollisionRadiusCheck(askingCharacter);
}

// --- Moving ---

bool MortarWalker::IsHeadOnGround() const { return _bodyBalancer && _bodyBalancer->IsHeadOnGround(); }

float MortarWalker::GetHeadDistanceToGround() const
{
    return _bodyBalancer ? _bodyBalancer->GetHeadDistanceToGround() : 0;
}

void MortarWalker::SetMovementSimulationDisabled(bool value)
{
    if (_bodyBalancer && TheSession().IsServer())
        _bodyBalancer->SetEnabled(!value);
}

void MortarWalker::SetVelocity(const Vector3& value)
{
    if (_bodyBalancer)
        _bodyBalancer->SetVelocity(value);
}

void MortarWalker::AddVelocity(const Vector3& velocityToAdd)
{
    if (_bodyBalancer)
        _bodyBalancer->AddVelocity(velocityToAdd);
}

Vector3 MortarWalker::GetVelocity() const { return _bodyBalancer ? _bodyBalancer->GetVelocity() : Vector3(); }

} // namespace tarnwick
