#pragma once
#include "core/audio/AudioClipDefinition.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Lets a loose thing be heard when it falls onto the level, but not while it rolls or rests.
class PlaySoundOnHitGround : public Component
{
public:
    void SetClip(const AudioClipDefinition& audioClipToPlay) { _audioClip = audioClipToPlay; }
    /// One of these; they go before a single one.
    void SetClip(const std::vector<AudioClipDefinition>& audioClipsToPlay) { _audioClips = audioClipsToPlay; }
    /// As the library names it.
    void SetClip(const std::string& name);

    void OnContactBegin(const Contact& contact) override;

private:
    AudioClipDefinition _audioClip;
    std::vector<AudioClipDefinition> _audioClips;
    Vector3 _positionOfLastCollision;
    bool _hasCollided = false;
    double _lastTimePlayedSound = 0;
};

} // namespace tarnwick
