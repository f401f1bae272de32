/*
 * Sprays fire while switched on, combining a particle jet and a looped-over-time stream of
 * projectiles. StartIncinerating and StopIncincerating set the flag that OnFrame checks before it
 * spawns anything. The sound reference is cleared when the clip is done, so stopping fades only a
 * sound that is still held.
 */
#include "upgrades/RepairIncinerator.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/projectiles/BulletProjectile.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/session/Session.h"

namespace tarnwick
{

void RepairIncinerator::Describe(TypeOf<RepairIncinerator>& type)
{
    // The lower bound keeps the rate above zero, because OnFrame divides by it.
    type.Field("FlameProjectilesPerSecond", &RepairIncinerator::FlameProjectilesPerSecond).AtLeast(0.01);
    type.Field("FlameJetParticleSystem", &RepairIncinerator::FlameJetParticleSystem);
}

void RepairIncinerator::StartIncinerating()
{
    _isSprayingFire = true;
    FlameJetParticleSystem->Self().SetActive(true);
    FlameJetParticleSystem->Play();
    _currentTrapAudio =
        AudioManager::Instance()->PlayClipAtTransform(AudioLibrary::Instance()->FireTrapIgnition, Self());
    if (_currentTrapAudio)
        _currentTrapAudio->SetDoneCallback(Callback<>(*this, [this] { _currentTrapAudio = nullptr; }));
}

void RepairIncinerator::StopIncincerating()
{
    _isSprayingFire = false;
    FlameJetParticleSystem->Stop();
    if (_currentTrapAudio)
        _currentTrapAudio->FadeOut(0.25f);
}

void RepairIncinerator::Disable() { FlameJetParticleSystem->Self().SetActive(false); }

void RepairIncinerator::OnFrame()
{
    if (!_isSprayingFire || !TheSession().IsRunning() || Time().Now <= _nextProjectileSpawnTime)
        return;
    // Counts from the current time, not from the missed due time, so a slow frame lowers the rate
    // instead of causing a burst. At 4 per second, the next projectile comes after more than 0.25
    // seconds, and a frame spawns at most one.
    _nextProjectileSpawnTime = Time().Now + 1 / FlameProjectilesPerSecond;
    const Projectile& flame = ProjectileManager::Instance()->CreateRepairFlameProjectile(Position(), Forward());
    for (int i = 0; i < 3; ++i)
        GlobalFireParticleSystem::SpawnSingleBig(Position(), Forward() * 10, flame.TimeToLive * 1.5f);
}

} // namespace tarnwick
