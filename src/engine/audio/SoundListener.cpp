#include "engine/audio/Audio.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

void SoundListener::Describe(TypeOf<SoundListener>& type) { type.Field("Reach", &SoundListener::Reach).AtLeast(0.01f); }

void SoundListener::OnEnabled()
{
    if (Audio* audio = App::Current().Find<Audio>())
        audio->_listeners.push_back(this);
}

void SoundListener::OnDisabled()
{
    if (Audio* audio = App::Current().Find<Audio>())
        std::erase(audio->_listeners, this);
}

} // namespace tarnwick
