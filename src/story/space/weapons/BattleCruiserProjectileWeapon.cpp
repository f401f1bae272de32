#include "story/space/weapons/BattleCruiserProjectileWeapon.h"
#include "ai/CharacterTracker.h"
#include "combat/ProjectileManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/util/WorldQueries.h"
#include "engine/animation/Animator.h"
#include "flow/GameModeManager.h"
#include "story/space/BattleCruiserController.h"

namespace tarnwick
{

void BattleCruiserProjectileWeapon::Describe(TypeOf<BattleCruiserProjectileWeapon>& type)
{
    using Self = BattleCruiserProjectileWeapon;
    type.Base<BattleCruiserMountedWeapon>();
    type.Field("ProjectilesPerSecond", &Self::ProjectilesPerSecond);
    type.Field("AutoAimRoot", &Self::AutoAimRoot);
    type.Field("AutoAimTrackingSpeed", &Self::AutoAimTrackingSpeed);
    type.Field("AutoAimXBounds", &Self::AutoAimXBounds);
}

void BattleCruiserProjectileWeapon::OnCreated() { _animator = Find<Animator>(); }

void BattleCruiserProjectileWeapon::onFireWeaponStarted(const Kinds&)
{
    if (_animator)
        _animator->SetBool("IsFiring", true);
    if (_fireAudioSource)
        return;
    if (const AudioClipDefinition* clip = GetLoopingFireClip())
        _fireAudioSource = AudioManager::Instance()->PlayClipAtTransform(*clip, Self(), 0, true);
}

void BattleCruiserProjectileWeapon::endFire()
{
    if (_fireAudioSource)
        _fireAudioSource->StopPlaying();
    _fireAudioSource = nullptr;
    if (_animator)
        _animator->SetBool("IsFiring", false);
}

void BattleCruiserProjectileWeapon::StopFiringWeapon()
{
    _isFiringWeapon = false;
    endFire();
}

void BattleCruiserProjectileWeapon::SetDamaged()
{
    BattleCruiserMountedWeapon::SetDamaged();
    StopFiringWeapon();
}

void BattleCruiserProjectileWeapon::OnDisabled() { endFire(); }

void BattleCruiserProjectileWeapon::OnFrame()
{
    if (_isDamaged || !_owner)
        return;
    updateTargeting();
    updateAutoAim();
    if (!_isFiringWeapon)
        return;
    const float drain = EnergyDrainPerSecond * Time().Delta;
    if (!isAttackKeyHeld() || !_owner->CanAffordEnergyCost(drain))
    {
        StopFiringWeapon();
        return;
    }
    _owner->ConsumeEnergy(drain);
    _fireTimeToTurnIntoProjectiles += Time().Delta;
    const int shots = CutToInt(_fireTimeToTurnIntoProjectiles * ProjectilesPerSecond);
    if (shots < 1)
        return;
    _fireTimeToTurnIntoProjectiles -= static_cast<float>(shots) / ProjectilesPerSecond;
    for (int i = 0; i < shots; ++i)
        createProjectile();
}

void BattleCruiserProjectileWeapon::updateAutoAim()
{
    if (!AutoAimRoot)
        return;
    if (!_autoAimTargetCharacter || !_autoAimTargetCharacter->IsAlive())
        _autoAimTargetCharacter = CharacterTracker::Instance()->GetClosestLivingActiveOpponentOf(*_owner, false);
    if (!_autoAimTargetCharacter)
        return;
    const bool isEasy = GameModeManager::ShouldReduceSpaceCombatDifficulty();
    Vector3 aimPoint = _autoAimTargetCharacter->Position();
    if (!isEasy)
        aimPoint += _autoAimTargetCharacter->GetVelocity() *
                    (Distance(aimPoint, Position()) /
                     ProjectileManager::Instance()->GetBattleCrusierGatlingProjectileVelocity());

    Object& mount = *AutoAimRoot;
    const Vector3 way = mount.PointToLocal(aimPoint);
    const float part = isEasy ? AutoAimTrackingSpeed * Time().Delta : 1;
    const Vector3 turned =
        mount.LocalEuler() + Vector3(DeltaAngle(0, WorldQueries::GetRotationXFromDirection(way)),
                                     DeltaAngle(0, WorldQueries::GetRotationYFromDirection(way)), 0) *
                                 part;
    const float pitch = DeltaAngle(0, turned.X);
    const bool isBounded = pitch < AutoAimXBounds.Min || pitch > AutoAimXBounds.Max;
    mount.SetLocalEuler(
        {isBounded ? std::clamp(pitch, AutoAimXBounds.Min, AutoAimXBounds.Max) : turned.X, turned.Y, turned.Z});
}

// --- The gatling gun ---

void BattleCruiserGatlingGun::Describe(TypeOf<BattleCruiserGatlingGun>& type)
{
    type.Base<BattleCruiserProjectileWeapon>();
}

void BattleCruiserGatlingGun::createProjectile()
{
    ProjectileManager::Instance()->CreateBattleCruiserGatlingGunProjectile(Position(), Forward(), *_owner);
}

const AudioClipDefinition* BattleCruiserGatlingGun::GetLoopingFireClip() const
{
    return &AudioLibrary::Instance()->BattleCruiserGatlingFireLoop;
}

} // namespace tarnwick
