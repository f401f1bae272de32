#pragma once
#include "engine/audio/Sound.h"
#include "engine/world/Callback.h"
#include "engine/world/Component.h"
#include <algorithm>
#include <optional>

namespace tarnwick
{

template <class T>
class TypeOf;

enum class RollOff
{
    Natural, ///< halves with each doubling of the distance, and is gone at the farthest
    Linear
};

/// Plays one sound at a time, where its object is. It keeps its time whether or not it can be heard, and follows real
/// time, not the time scale. Switching it off stops it.
class SoundSource : public Component
{
public:
    /// What the next Play plays.
    std::shared_ptr<Sound> Clip;
    /// "Music", "Effects", "Speech", …; see Audio::SetGroupVolume. Empty for the default output.
    std::string Group;
    bool Loops = false;
    /// And each time that it is switched on again.
    bool PlaysAtStart = false;
    /// A muted source keeps running.
    bool IsMuted = false;
    float Volume = 1;
    /// Also the speed.
    float Pitch = 1;
    /// How much movement changes the pitch; 1 is natural.
    float Doppler = 1;
    /// Full volume up to the nearest distance, none from the farthest.
    float MinDistance = 1, MaxDistance = 500;
    /// When there are more sounds than voices, lower numbers are heard first, and among them the louder ones.
    int Priority = 128;
    /// 0 sounds the same everywhere, 1 comes from the object's place.
    float Spatial = 1;
    RollOff Attenuation = RollOff::Natural;

    /// From the beginning, or from where SetClipTime just put it. Something still playing ends first. False when
    /// nothing starts: no clip, an inactive object, too many sounds, or whoever heard of that end has played another.
    bool Play();
    /// Counts as playing from now on.
    bool PlayAfter(double seconds);
    void Stop();
    /// False only once the sound has ended or was stopped.
    bool IsPlaying() const { return _playing != nullptr; }
    /// What of it reached the ears in the last frame, 0..1: with all volumes, and less by its way.
    float HeardVolume() const { return _playing ? _gain : 0; }
    /// The place in the clip, in seconds.
    double ClipTime() const;
    void SetClipTime(double seconds);
    /// From silence to the full volume; starts nothing.
    void FadeIn(double seconds);
    /// To silence, and then the sound ends.
    void FadeOut(double seconds);
    bool IsFadingOut() const { return _fade.To == 0 && _fade.Length > 0; }

    /// Once for each sound that was played, at its end or when it is stopped.
    Signal<> Ended;

    static void Describe(TypeOf<SoundSource>& type);
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Audio;
    struct Fade
    {
        float From = 1, To = 1;
        double Length = 0, Passed = 0;
        float Now() const
        {
            return Length > 0 ? From + (To - From) * static_cast<float>(std::min(1.0, Passed / Length)) : To;
        }
    };
    void playAtStart();
    /// True when the sound is over.
    bool advance(double now);
    float speed() const { return std::max(Pitch, 0.01f) * _shift; }

    std::shared_ptr<Sound> _playing;
    double _time = 0; // in the clip
    double _from = 0; // where it began, or was set to
    double _wait = 0;
    std::optional<double> _startAt;
    Fade _fade;
    double _seen = 0; // by Audio's clock
    Vector3 _place;
    bool _isNew = true; // has no place yet
    bool _hasStarted = false;
    float _shift = 1; // of the pitch, by movement
    float _gain = 0;
    int _voice = -1;
};

} // namespace tarnwick
