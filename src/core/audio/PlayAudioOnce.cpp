/*
 * Draws a random clip for each start; without clips, the object's SoundSource is left untouched.
 */
#include "core/audio/PlayAudioOnce.h"
#include "engine/audio/SoundSource.h"
#include "engine/world/App.h"

namespace tarnwick
{

void PlayAudioOnce::OnStarted()
{
    if (Clips.empty())
        return;
    SoundSource& source = *Self().Find<SoundSource>();
    source.Clip = Chance().Pick(Clips);
    source.Play();
}

} // namespace tarnwick
