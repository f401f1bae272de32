#include "engine/audio/SoundSource.h"
#include "engine/audio/Audio.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

void SoundSource::Describe(TypeOf<SoundSource>& type)
{
    type.Field("Clip", &SoundSource::Clip);
    type.Field("Group", &SoundSource::Group);
    type.Field("Loops", &SoundSource::Loops);
    type.Field("PlaysAtStart", &SoundSource::PlaysAtStart);
    type.Field("IsMuted", &SoundSource::IsMuted);
    type.Field("Volume", &SoundSource::Volume).Range(0, 1).Animatable();
    type.Field("Pitch", &SoundSource::Pitch).Range(0, 10).Animatable();
    type.Field("Doppler", &SoundSource::Doppler).AtLeast(0);
    type.Field("MinDistance", &SoundSource::MinDistance).AtLeast(0);
    type.Field("MaxDistance", &SoundSource::MaxDistance).AtLeast(0);
    type.Field("Priority", &SoundSource::Priority).Range(0, 256);
    type.Field("Spatial", &SoundSource::Spatial).Range(0, 1);
    type.Field("Attenuation", &SoundSource::Attenuation);
    type.Method("Play", &SoundSource::Play).ClipsMayCall();
    type.Method("Stop", &SoundSource::Stop).ClipsMayCall();
}

void SoundSource::OnStarted()
{
    _hasStarted = true;
    playAtStart();
}

void SoundSource::OnEnabled()
{
    if (_hasStarted)
        playAtStart();
}

void SoundSource::playAtStart()
{
    if (!PlaysAtStart || _playing)
        return;
    if (Audio* audio = App::Current().Find<Audio>(); audio && Loops && Clip)
        SetClipTime(audio->scatter(Clip->Length()));
    Play();
}

void SoundSource::OnDisabled() { Stop(); }

bool SoundSource::Play() { return PlayAfter(0); }

bool SoundSource::PlayAfter(double seconds)
{
    auto from = std::exchange(_startAt, std::nullopt);
    Stop();
    Audio* audio = App::Current().Find<Audio>();
    if (!audio || !Clip || _playing || !IsActiveAndEnabled() || (!Loops && audio->IsFull()))
        return false;
    _playing = Clip;
    _time = _from = std::clamp(from.value_or(0), 0.0, Clip->Length());
    _wait = std::max(0.0, seconds);
    _seen = audio->Now();
    _isNew = true;
    _shift = 1;
    audio->_sources.push_back(this);
    return true;
}

void SoundSource::Stop()
{
    if (!_playing)
        return;
    if (Audio* audio = App::Current().Find<Audio>())
        audio->drop(*this, false);
    _playing.reset();
    _fade = {};
    Ended();
}

double SoundSource::ClipTime() const
{
    if (!_playing)
        return _startAt.value_or(0);
    const Audio& audio = App::Current().Get<Audio>();
    double time = _time + std::max(0.0, audio.Now() - _seen - _wait) * speed();
    return Loops && _playing->Length() > 0 ? std::fmod(time, _playing->Length()) : std::min(time, _playing->Length());
}

void SoundSource::SetClipTime(double seconds)
{
    if (_playing)
    {
        Audio& audio = App::Current().Get<Audio>();
        audio.hush(*this);
        advance(audio.Now());
        _time = _from = std::clamp(seconds, 0.0, _playing->Length());
    }
    _startAt = seconds; // in case Play is called next
}

void SoundSource::FadeOut(double seconds)
{
    if (seconds <= 0)
        Stop();
    else if (_playing)
        _fade = {.From = _fade.Now(), .To = 0, .Length = seconds};
}

bool SoundSource::advance(double now)
{
    double passed = std::max(0.0, now - std::exchange(_seen, now));
    _startAt.reset();
    if (_wait > 0)
    {
        double waited = std::min(passed, _wait);
        _wait -= waited, passed -= waited;
    }
    _time += passed * speed();
    if (_fade.Length > 0 && (_fade.Passed += passed) >= _fade.Length)
    {
        if (_fade.To == 0)
            return true;
        _fade = {};
    }
    // Due to rounding, the sum of all frames may miss the length by less than a sample.
    double length = _playing->Length();
    if (_time < length - 1e-6)
        return false;
    if (!Loops || length <= 0)
        return true;
    _time = std::fmod(_time, length);
    return false;
}

} // namespace tarnwick
