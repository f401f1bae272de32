#pragma once
#include "core/audio/AudioClipDefinition.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Plays a sound when a loose object falls onto the level, but not while it rolls or rests.
class PlaySoundOnHitGround : public Component
{
public:
    void SetClip(const AudioClipDefinition& audioClipToPlay) { _audioClip = audioClipToPlay; }
    /// Plays a random one of these. They take precedence over a single clip.
    void SetClip(const std::vector<AudioClipDefinition>& audioClipsToPlay) { _audioClips = audioClipsToPlay; }
    /// Takes a name from the sound library.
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
