#pragma once
#include "core/audio/AudioClipDefinition.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/audio/SoundSource.h"

namespace tarnwick
{

/// Plays one sound for AudioManager, then waits in its pool for the next. The caller who was given this source can
/// stop, fade and change the sound. When the sound has ended, the source is reused for others, so drop your pointer
/// then (see SetDoneCallback).
class WorldAudioSource : public Component
{
public:
    /// The sound cannot be heard beyond this distance, times the caller's multiplier.
    float MaxDistance = 500;

    static void Describe(TypeOf<WorldAudioSource>& type);

    /// Follows `targetTransform` if there is one. If the target is destroyed, the sound stays where it was.
    void Initialize(Object* targetTransform, const AudioClipDefinition& audioClip, float delay, bool loop,
                    float maxDistanceMultiplier = 1, float pitchMultiplier = 1, float startTime = 0);
    void SetVolume(float volume);
    void SetDopplerLevel(float dopplerLevel);
    /// The sound has its full volume up to this distance.
    void SetMinDistance(float minDistance);
    void SetPitchOffset(float offset);
    void VaryPitch(float variation);
    /// Jumps to a random time between these two, in seconds.
    void SetRandomTime(float min, float max);
    void SetMixerGroup(const std::string& mixerGroup);
    /// Called once, when this sound has ended or was stopped.
    void SetDoneCallback(std::function<void()> doneCallback) { _doneCallback = std::move(doneCallback); }
    /// Fades to silence, then ends the sound. Uses game time, so the fade stops while the game is paused.
    void FadeOut(float duration);
    bool IsFadingOut() const { return _isFadingOut; }
    void StopPlaying();

    void OnCreated() override;
    void OnFrame() override;

private:
    void fade();
    void runDoneCallback();

    Ref<Object> _targetTransform;
    Ref<SoundSource> _audioSource;
    Ref<PooledObject> _pooledObject;
    std::function<void()> _doneCallback;
    float _ownDoppler = 1, _ownMinDistance = 1;
    bool _isFadingOut = false;
    float _fadeOutTimeLeft = 0;
    float _fadeOutTargetVolume = 0;
};

} // namespace tarnwick
