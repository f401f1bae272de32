/*
 * Tells the App's Audio, where there is one, which listener was enabled last.
 */
#include "engine/audio/Audio.h"
#include "engine/world/App.h"

namespace tarnwick
{

void SoundListener::OnEnabled()
{
    if (Audio* audio = App::Current().Find<Audio>())
        audio->_listener = this;
}

} // namespace tarnwick
