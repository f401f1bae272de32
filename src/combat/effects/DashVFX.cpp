/*
 * Plays the dash burst on a pooled object and keeps it at the position of whatever dashes. PlayVFX
 * must come first: it starts the countdown to the pool and sets the target that OnFrame then
 * follows.
 */
#include "combat/effects/DashVFX.h"
#include "core/audio/AudioManager.h"
#include "core/util/DestroyPooledAfterWait.h"
#include "engine/render/ParticleSystem.h"
#include "presentation/effects/LightExplosion.h"

namespace tarnwick
{

void DashVFX::Describe(TypeOf<DashVFX>& type)
{
    type.Field("TimeToLive", &DashVFX::TimeToLive);
    type.Field("ParticleSystem", &DashVFX::ParticleSystem);
    type.Field("LightExplosion", &DashVFX::LightExplosion);
    type.Field("DestroyPooled", &DashVFX::DestroyPooled);
}

void DashVFX::PlayVFX(Object& transformToFollow)
{
    DestroyPooled->StartCountdown(TimeToLive);
    // A pooled effect can still hold the state of its last use, so it rewinds before it plays.
    ParticleSystem->Rewind();
    ParticleSystem->Play();
    LightExplosion->PlayExplosion();
    _transformToFollow = transformToFollow;
    AudioManager::Instance()->PlayOn("DashActivate", Self());
}

void DashVFX::OnFrame()
{
    // If the target is gone, the burst stays where it was last.
    if (_transformToFollow)
        Self().SetPosition(_transformToFollow->Position());
}

} // namespace tarnwick
