#include "combat/projectiles/GrenadeKinds.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/AttackManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/audio/AudioManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "level/hazards/Magnet.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
std::vector<FirstPersonMover*> robotsAround(const Grenade& grenade, float range)
{
    return CharacterTracker::Instance()->GetLivingUprightNonRiderCharactersAround(grenade.Position(), range);
}

void soundExplosion(const Grenade& grenade) { AudioManager::Instance()->PlayAt("MortarExplosion", grenade.Position()); }

void shootBurningArrows(const Grenade& grenade, float range)
{
    const Vector3 start = grenade.Position() + Vector3::Up();
    for (const FirstPersonMover* robot : robotsAround(grenade, range))
        ProjectileManager::Instance()->CreateInactiveArrow(true).StartFlying(
            start, (robot->GetCenterOfChestPosition() - start).Unit(), true, grenade.GetOwner(), true,
            Time().ServerFrame, 0);
}
} // namespace

void ArrowGrenade::Describe(TypeOf<ArrowGrenade>& type)
{
    type.Base<Grenade>();
    type.Field("ExplosionRadius", &ArrowGrenade::ExplosionRadius);
}

void ArrowGrenade::CreateDetonationEffect()
{
    soundExplosion(*this);
    shootBurningArrows(*this, ExplosionRadius);
}

void FireGrenade::Describe(TypeOf<FireGrenade>& type)
{
    type.Base<Grenade>();
    type.Field("ExplosionRadius", &FireGrenade::ExplosionRadius);
}

void FireGrenade::CreateDetonationEffect()
{
    AttackManager::Instance()->CreateEnergyBeamExplosionVFX(Position(), true);
    soundExplosion(*this);
    shootBurningArrows(*this, ExplosionRadius);
}

void ShockwaveGrenade::Describe(TypeOf<ShockwaveGrenade>& type)
{
    type.Base<Grenade>();
    type.Field("KnockbackRange", &ShockwaveGrenade::KnockbackRange);
    type.Field("ForceMultiplier", &ShockwaveGrenade::ForceMultiplier);
}

void ShockwaveGrenade::CreateDetonationEffect()
{
    for (FirstPersonMover* robot : robotsAround(*this, KnockbackRange))
        robot->SendFalling((robot->Position() - Position()).Unit(), ForceMultiplier, 1, 0.5f, nullptr);
    AttackManager::Instance()->CreateEmperorWeaponEnvironmentImpactVFX(Position());
    soundExplosion(*this);
}

void StunGrenade::Describe(TypeOf<StunGrenade>& type)
{
    type.Base<Grenade>();
    type.Field("Range", &StunGrenade::Range);
    type.Field("StunDuration", &StunGrenade::StunDuration);
    type.Field("KnockbackVelocity", &StunGrenade::KnockbackVelocity);
    type.Field("KnockbackDistance", &StunGrenade::KnockbackDistance);
}

void StunGrenade::CreateDetonationEffect()
{
    AttackManager::Instance()->CreateEMPExplosionVFX(Position());
    for (FirstPersonMover* robot : robotsAround(*this, Range))
    {
        Vector3 away = (robot->GetCenterOfChestPosition() - Position()).Unit();
        away.Y = 0;
        robot->DestroyAllArmor(away);
        robot->SetStunned(StunDuration);
        robot->KnockBackCharacter(away * KnockbackVelocity, KnockbackDistance);
    }
}

void MagnetGrenade::Describe(TypeOf<MagnetGrenade>& type)
{
    type.Base<Grenade>();
    type.Field("MagnetRange", &MagnetGrenade::MagnetRange);
    type.Field("AccelerationPerPulse", &MagnetGrenade::AccelerationPerPulse);
    type.Field("OverrideVelocityEachPulse", &MagnetGrenade::OverrideVelocityEachPulse);
    type.Field("WaitBetweenPulses", &MagnetGrenade::WaitBetweenPulses);
    type.Field("TimeToLive", &MagnetGrenade::TimeToLive);
}

void MagnetGrenade::CreateDetonationEffect()
{
    Session& session = TheSession();
    if (!session.IsServer())
        return;
    Magnet& magnet = *session.Instantiate(EntityTemplateTable::Magnet, Placement(Position())).Find<Magnet>();
    MagnetState& state = *magnet.State();
    state.IsActive = true;
    state.Range = MagnetRange;
    state.Acceleration = AccelerationPerPulse;
    state.OverrideVelocityEachPulse = OverrideVelocityEachPulse;
    magnet.Initialize(AccelerationPerPulse, WaitBetweenPulses, TimeToLive);
}

void SpawnAllyGrenade::Describe(TypeOf<SpawnAllyGrenade>& type)
{
    type.Base<Grenade>();
    type.Field("EnemyType", &SpawnAllyGrenade::EnemyType);
}

void SpawnAllyGrenade::CreateDetonationEffect()
{
    if (!TheSession().IsServer()) // the server's robot appears on all peers
        return;
    const Vector3 heading = body() ? body()->Velocity() : Vector3();
    const Object* made = EnemyFactory::Instance()->SpawnEnemy(EnemyType, Position(), Position() + heading);
    if (Character* ally = made ? made->Find<Character>() : Found<Character>())
        ally->IsPlayerTeam = true;
}

void TeleportGrenade::CreateDetonationEffect()
{
    if (Character* owner = GetOwner(); owner && owner->IsAlive())
        owner->Self().SetPosition(Position());
}

void HackingGrenade::CreateDetonationEffect() { TheLog().Message("TODO!"); }

} // namespace tarnwick
