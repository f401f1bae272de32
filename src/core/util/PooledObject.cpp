/*
 * Plays or stops particles and sounds and turns lights and other objects on or off together, so
 * that a pooled instance can go quiet while its own object stays active. Activate and Deactivate
 * only guard against a repeated switch, which is logged and otherwise ignored. Both then use one
 * shared function for the actual work.
 */
#include "core/util/PooledObject.h"
#include "engine/audio/SoundSource.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "engine/world/App.h"

namespace tarnwick
{

void PooledObject::Describe(TypeOf<PooledObject>& type)
{
    type.Field("ParticlesToStop", &PooledObject::ParticlesToStop);
    type.Field("AudioToStop", &PooledObject::AudioToStop);
    type.Field("LightToDisable", &PooledObject::LightToDisable);
    type.Field("ObjectsToDisable", &PooledObject::ObjectsToDisable);
}

void PooledObject::Activate()
{
    if (_isActivated)
        TheLog().Message("Trying to activate an already activated object.");
    else
        switchTo(true);
}

void PooledObject::Deactivate()
{
    if (!_isActivated)
        TheLog().Message("Trying to deactivate an already deactivated object.");
    else
        switchTo(false);
}

void PooledObject::switchTo(bool activated)
{
    // Stored first, so that whatever is called below already gets the new state from IsActivated.
    _isActivated = activated;
    for (const Ref<ParticleSystem>& particles : ParticlesToStop)
        if (particles)
            activated ? particles->Play() : particles->Stop();
    for (const Ref<SoundSource>& sound : AudioToStop)
        if (sound)
            activated ? static_cast<void>(sound->Play()) : sound->Stop();
    for (const Ref<Light>& light : LightToDisable)
        if (light)
            light->SetEnabled(activated);
    for (const Ref<Object>& object : ObjectsToDisable)
        if (object)
            object->SetActive(activated);
    // Comes last, so that listeners find the effects and objects already switched.
    OnActivate(activated);
}

} // namespace tarnwick
