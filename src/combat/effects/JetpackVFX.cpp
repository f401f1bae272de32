/*
 * Switches the flames, objects and sounds of a jetpack together. SetVFXActive changes the state
 * and handles the sounds, while show only applies the stored state and can be repeated at will.
 */
#include "combat/effects/JetpackVFX.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/audio/WorldAudioSource.h"
#include "engine/render/ParticleSystem.h"

namespace tarnwick
{

void JetpackVFX::Describe(TypeOf<JetpackVFX>& type)
{
    type.Field("ParticleSystems", &JetpackVFX::ParticleSystems);
    type.Field("EnabledObjects", &JetpackVFX::EnabledObjects);
    type.Field("DisableVFXForEnemies", &JetpackVFX::DisableVFXForEnemies);
}

void JetpackVFX::SetVFXActive(bool active)
{
    // Sounds react only to a real change, so calling this each frame with the same value does not
    // restart them.
    if (std::exchange(_isActive, active) != active)
    {
        AudioManager& sounds = *AudioManager::Instance();
        // Runs in both directions, so a loop left from before cannot overlap with a new one.
        stopLoop();
        sounds.PlayOn(active ? "JetpackActivate" : "JetpackDisengage", Self());
        if (active)
            _jetpackSoundLoop =
                sounds.PlayClipAtTransform(*AudioLibrary::Instance()->GetAudioClip("JetpackLoop"), Self(), 0, true);
    }
    show();
}

void JetpackVFX::show()
{
    for (Object* object : EnabledObjects)
        if (object)
            object->SetActive(_isActive);
    for (ParticleSystem* particles : ParticleSystems)
        if (particles)
            _isActive ? particles->Play() : particles->Stop();
}

void JetpackVFX::stopLoop()
{
    if (WorldAudioSource* loop = std::exchange(_jetpackSoundLoop, {}))
        loop->StopPlaying();
}

// Clears the state, so that the jetpack stays off when the object is enabled again. No disengage
// sound is played.
void JetpackVFX::OnDisabled()
{
    _isActive = false;
    // The audio manager may already be gone, for example while a scene is taken down.
    if (AudioManager::Instance())
        stopLoop();
}

} // namespace tarnwick
