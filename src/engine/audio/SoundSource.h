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
    Natural, ///< halves with each doubling of the distance; silent at MaxDistance
    Linear
};

/// Plays one sound at a time at the position of its object. Playback advances whether or not the sound is audible, and
/// follows real time, not the time scale. Disabling the source stops it.
class SoundSource : public Component
{
public:
    /// The sound for the next call of Play.
    std::shared_ptr<Sound> Clip;
    /// "Music", "Effects", "Speech", …; see Audio::SetGroupVolume. Empty for the default output.
    std::string Group;
    bool Loops = false;
    /// Also plays each time that the source is enabled again.
    bool PlaysAtStart = false;
    /// A muted source continues to play silently.
    bool IsMuted = false;
    float Volume = 1;
    /// Also changes the speed.
    float Pitch = 1;
    /// How much movement changes the pitch; 1 is natural.
    float Doppler = 1;
    /// The sound has its full volume up to MinDistance, and is silent from MaxDistance on.
    float MinDistance = 1, MaxDistance = 500;
    /// If there are more sounds than voices, those with lower numbers are heard first. Among equal numbers, the louder
    /// ones are.
    int Priority = 128;
    /// 0 sounds the same everywhere; 1 comes from the object's position.
    float Spatial = 1;
    RollOff Attenuation = RollOff::Natural;

    /// Plays from the beginning, or from the time just set with SetClipTime. A sound that is still playing ends first.
    /// Returns false if nothing starts: there is no clip, the object is inactive, there are too many sounds, or a
    /// listener of Ended has started another sound.
    bool Play();
    /// Plays after a delay. The source counts as playing from now on.
    bool PlayAfter(double seconds);
    void Stop();
    /// Becomes false only when the sound has ended or was stopped.
    bool IsPlaying() const { return _playing != nullptr; }
    /// The volume at which the sound reached the listener in the last frame, 0..1. It includes all volumes and the
    /// distance.
    float HeardVolume() const { return _playing ? _gain : 0; }
    /// The position in the clip, in seconds.
    double ClipTime() const;
    void SetClipTime(double seconds);
    /// Fades to silence, then ends the sound.
    void FadeOut(double seconds);
    bool IsFadingOut() const { return _fade.To == 0 && _fade.Length > 0; }

    /// Raised once for each sound that was played, when it ends or is stopped.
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
    /// Returns true if the sound is over.
    bool advance(double now);
    float speed() const { return std::max(Pitch, 0.01f) * _shift; }

    std::shared_ptr<Sound> _playing;
    double _time = 0; // position in the clip
    double _from = 0; // where it started, or the position that was set last
    double _wait = 0;
    std::optional<double> _startAt;
    Fade _fade;
    double _seen = 0; // the time of the last update, by Audio's clock
    Vector3 _place;
    bool _isNew = true; // has no position yet
    bool _hasStarted = false;
    float _shift = 1; // the change of pitch due to movement
    float _gain = 0;
    int _voice = -1;
};

} // namespace tarnwick
