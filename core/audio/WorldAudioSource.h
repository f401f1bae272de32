#pragma once
#include "core/audio/AudioClipDefinition.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/audio/SoundSource.h"

namespace tarnwick
{

/// Plays one sound for AudioManager, and waits in its pool between two of them. Whoever was given one may stop, fade
/// and change that sound; once it has ended the same object serves others, so let go of it then (see SetDoneCallback).
class WorldAudioSource : public Component
{
public:
    /// How far it is heard, before the caller's own factor.
    float MaxDistance = 500;

    static void Describe(TypeOf<WorldAudioSource>& type);

    /// Follows the target, if there is one; where that ends, the sound stays.
    void Initialize(Object* targetTransform, const AudioClipDefinition& audioClip, float delay, bool loop,
                    float maxDistanceMultiplier = 1, float pitchMultiplier = 1, float startTime = 0);
    void SetVolume(float volume);
    void SetDopplerLevel(float dopplerLevel);
    /// Up to there it has its full volume.
    void SetMinDistance(float minDistance);
    void SetPitchOffset(float offset);
    void VaryPitch(float variation);
    /// Goes on from somewhere between these seconds.
    void SetRandomTime(float min, float max);
    void SetMixerGroup(const std::string& mixerGroup);
    /// Called once, when this sound has ended or was stopped.
    void SetDoneCallback(std::function<void()> doneCallback) { _doneCallback = std::move(doneCallback); }
    /// To silence, and then it ends. Follows game time: a paused game holds it.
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
