#pragma once
#include "engine/audio/Sound.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Plays one of its clips on start, through the SoundSource on the same object.
class PlayAudioOnce : public Component
{
public:
    std::vector<std::shared_ptr<Sound>> Clips;

    static void Describe(TypeOf<PlayAudioOnce>& type) { type.Field("Clips", &PlayAudioOnce::Clips); }
    void OnStarted() override;
};

} // namespace tarnwick
