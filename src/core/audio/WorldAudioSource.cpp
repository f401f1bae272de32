/*
 * Drives one SoundSource through many sounds in turn. OnCreated looks up the source and must have
 * run before Initialize, which loads the next sound's settings and starts it. OnFrame moves the
 * object along with its target, advances a fade, and ends the sound once the source has gone
 * quiet; StopPlaying ends it early. Both ways run the done callback before the object goes back to
 * its pool.
 */
#include "core/audio/WorldAudioSource.h"
#include "engine/world/App.h"

namespace tarnwick
{

void WorldAudioSource::Describe(TypeOf<WorldAudioSource>& type)
{
    type.Field("MaxDistance", &WorldAudioSource::MaxDistance).AtLeast(0);
}

void WorldAudioSource::OnCreated()
{
    _audioSource = Self().Find<SoundSource>();
    _pooledObject = Self().Find<PooledObject>();
    _ownDoppler = _audioSource->Doppler;
    _ownMinDistance = _audioSource->MinDistance;
}

void WorldAudioSource::Initialize(Object* targetTransform, const AudioClipDefinition& audioClip, float delay, bool loop,
                                  float maxDistanceMultiplier, float pitchMultiplier, float startTime)
{
    _targetTransform = targetTransform;
    SoundSource& source = *_audioSource;
    source.Clip = audioClip.Clip;
    source.Group = audioClip.MixerGroup;
    source.Loops = loop;
    source.MaxDistance = MaxDistance * maxDistanceMultiplier;
    source.Volume = 1;
    source.Doppler = _ownDoppler; // the previous sound may have changed these
    source.MinDistance = _ownMinDistance;
    // Starts within the first second at most: a startTime of 3 becomes 0.99.
    source.SetClipTime(std::clamp(startTime, 0.0f, 0.99f));
    source.Pitch = pitchMultiplier;
    // The variation scales the caller's pitch: a multiplier of 2 with a variation of 0.1 gives 1.8
    // to 2.2.
    if (audioClip.HasPitchVariation())
        source.Pitch *= Chance().Float(1 - audioClip.PitchVariation, 1 + audioClip.PitchVariation);
    // A sound can end in the middle of its fade, which leaves this set; the next sound would then
    // fade too.
    _isFadingOut = false;
    source.PlayAfter(delay);
}

void WorldAudioSource::SetVolume(float volume)
{
    if (_audioSource)
        _audioSource->Volume = volume;
}

void WorldAudioSource::SetDopplerLevel(float dopplerLevel)
{
    if (_audioSource)
        _audioSource->Doppler = dopplerLevel;
}

void WorldAudioSource::SetMinDistance(float minDistance)
{
    if (_audioSource)
        _audioSource->MinDistance = minDistance;
}

void WorldAudioSource::SetPitchOffset(float offset)
{
    // Replaces the pitch, including the multiplier and variation from Initialize: 0.2 gives 1.2.
    if (_audioSource)
        _audioSource->Pitch = 1 + offset;
}

void WorldAudioSource::VaryPitch(float variation)
{
    if (_audioSource)
        _audioSource->Pitch = Chance().Float(1 - variation, 1 + variation);
}

void WorldAudioSource::SetRandomTime(float min, float max) { _audioSource->SetClipTime(Chance().Float(min, max)); }

void WorldAudioSource::SetMixerGroup(const std::string& mixerGroup) { _audioSource->Group = mixerGroup; }

void WorldAudioSource::FadeOut(float duration)
{
    _isFadingOut = true;
    _fadeOutTimeLeft = duration;
    _fadeOutTargetVolume = 0;
}

void WorldAudioSource::StopPlaying()
{
    _audioSource->Stop();
    runDoneCallback();
    Self().Find<PooledTemplateReference>()->DestroyOrReturnToPool();
}

void WorldAudioSource::OnFrame()
{
    if (_targetTransform) // uses the drawn position, because the steps between ticks would make the pitch flutter
        Self().SetPosition(_targetTransform->Drawn().Origin);
    if (_pooledObject->IsActivated() && !_audioSource->IsPlaying())
    {
        runDoneCallback();
        Self().Find<PooledTemplateReference>()->DestroyOrReturnToPool();
    }
    // fade() can end the sound itself, so it must not run for one that has just ended above.
    if (_isFadingOut && _audioSource->IsPlaying())
        fade();
}

void WorldAudioSource::fade()
{
    float passed = Time().Delta;
    if (_fadeOutTimeLeft < passed)
    {
        _isFadingOut = false;
        StopPlaying();
        return;
    }
    float& volume = _audioSource->Volume;
    // Dividing by the time left makes the steps even: from volume 1 with 1 s left, frames of 0.25
    // s give 0.75, 0.5, 0.25 and 0. The test avoids 0 / 0 when no time passes.
    if (_fadeOutTimeLeft > 0)
        volume -= (volume - _fadeOutTargetVolume) * (passed / _fadeOutTimeLeft);
    _fadeOutTimeLeft -= passed;
}

void WorldAudioSource::runDoneCallback()
{
    // Cleared first, because the callback may end up in here again.
    if (auto done = std::exchange(_doneCallback, nullptr))
        done();
}

} // namespace tarnwick
