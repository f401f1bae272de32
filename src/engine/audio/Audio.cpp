/*
 * Keeps a list of playing sources and decides in each frame which of them get one of the few real
 * voices of the Output. OnAnswers advances the sources and ends those that are finished, with or
 * without a device. OnDraw looks after the device, then updates the listener, then the gain and
 * pitch of each source, and finally hands out voices; each step uses results of the one before.
 * Devices are opened through a future, so the game goes on meanwhile.
 */
#include "engine/audio/Audio.h"
#include "engine/audio/AudioTypes.h"
#include "engine/audio/Output.h"
#include "engine/audio/SpeechSynthesiser.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
constexpr float SpeedOfSound = 343;
/// A faster movement counts as a jump.
constexpr float FastestMove = 200;
// Sources at or below this gain give up their voice, but their time runs on.
constexpr float Inaudible = 0.0005f;
} // namespace

void AddAudioTypes(Types& types) { types.Add<SoundSource, SoundListener, SpeechSynthesiser>(); }

Audio::Audio(bool heard) : _wantsDevice(heard)
{
    App& app = App::Current();
    app.Resources.AddLoader<Sound>({".flac", ".ogg", ".wav"},
                                   [](App&, const std::filesystem::path& file) { return Sound::Read(file); });
    if (heard)
        _opening = Output::OpenDevice();
}

Audio::~Audio()
{
    if (!_wantsDevice && !_output)
        return;
    _opening = {}; // if a device is still opened, it is closed at once
    // The wait is limited, so that a device that hangs cannot keep the game from ending.
    Output::Close(std::move(_output)).wait_for(LongestWaitAtEnd);
}

Output& Audio::MixIntoMemory(const std::vector<std::string>& alone)
{
    forgetDevice();
    _output = std::make_unique<Output>(alone);
    return *_output;
}

float Audio::GroupVolume(const std::string& group) const
{
    auto known = _groups.find(group);
    return known == _groups.end() ? 1 : known->second;
}

int Audio::HeardCount() const
{
    return static_cast<int>(std::count_if(_sources.begin(), _sources.end(),
                                          [](const auto& source) { return source && source->_voice >= 0; }));
}

bool Audio::IsFull() const
{
    // The second count leaves out loops, so many loops alone do not make it full.
    return PlayingCount() >= VirtualVoices &&
           std::count_if(_sources.begin(), _sources.end(),
                         [](const auto& source) { return source && !source->Loops; }) >= VirtualVoices;
}

// Stands still while suspended. If the game sleeps from 100 to 160, _slept grows by 60 and the
// time continues from 100, so sounds do not skip ahead.
double Audio::Now() const { return (_suspendedAt ? *_suspendedAt : Time().RealNow()) - _slept; }

void Audio::Suspend()
{
    if (_suspendedAt)
        return;
    _suspendedAt = Time().RealNow();
    if (_output)
        _output->Pause(true);
}

void Audio::Resume()
{
    if (!_suspendedAt)
        return;
    _slept += Time().RealNow() - *_suspendedAt;
    _suspendedAt.reset();
    if (_output)
        _output->Pause(false);
}

// Takes away the voice only. The source stays in the list and can get another voice later.
void Audio::hush(SoundSource& source)
{
    if (source._voice >= 0 && _output)
        _output->Stop(source._voice);
    source._voice = -1;
}

void Audio::drop(SoundSource& source, bool ranOut)
{
    // Leave takes the voice number away from the source, so the hush below does not cut off the
    // end of the sound.
    if (ranOut && source._voice >= 0 && _output)
        _output->Leave(std::exchange(source._voice, -1)); // the device is slightly behind
    hush(source);
    std::erase_if(_sources, [&](const Ref<SoundSource>& playing) { return !playing || playing.Get() == &source; });
}

void Audio::OnAnswers()
{
    double now = Now();
    auto playing = _sources; // a copy, because listeners may start and stop other sounds
    for (const Ref<SoundSource>& source : playing)
        if (source && source->_playing && source->advance(now))
        {
            // A source that has faded to 0 is cut; others have run out. The fade must be read
            // before it is reset, and all of this must precede Ended, whose listeners may play the
            // same source again.
            drop(*source, source->_fade.To != 0);
            source->_playing.reset();
            source->_fade = {};
            source->Ended();
        }
}

void Audio::place(SoundSource& source, double seconds)
{
    Vector3 place = source.Self().Drawn().Origin;
    // A source is often moved to its position only after it has begun to play.
    bool isNew = std::exchange(source._isNew, false);
    // A new source has no previous place to measure from. With the listener's own speed, the
    // Doppler shift comes out as 1.
    Vector3 speed = isNew ? _earSpeed : seconds > 0 ? (place - source._place) / static_cast<float>(seconds) : Vector3();
    source._place = place;
    Vector3 way = place - _earPlace;
    float distance = way.Length() / _earReach;

    // The limits keep the divisions below away from 0, even if both distances are equal or 0.
    float nearest = std::max(source.MinDistance, 0.01f), farthest = std::max(source.MaxDistance, nearest * 1.001f);
    // With distances from 1 to 10, a source at 2 gets (10 - 2) / 9 = 0.89 if linear, otherwise
    // (0.5 - 0.1) / 0.9 = 0.44. Both curves run from 1 at the nearest distance to 0 at the
    // farthest.
    float near = 1;
    if (distance >= farthest)
        near = 0;
    else if (distance > nearest)
        near = source.Attenuation == RollOff::Linear
                   ? (farthest - distance) / (farthest - nearest)
                   : (nearest / distance - nearest / farthest) / (1 - nearest / farthest);
    source._gain = source.IsMuted || source._wait > 0 ? 0
                                                      : MasterVolume * GroupVolume(source.Group) * source.Volume *
                                                            source._fade.Now() * Lerp(1, near, source.Spatial);

    auto towards = [&](const Vector3& moves) { // speed along the line from the source to the listener
        float share = moves.Length() > FastestMove ? 0 : -Dot(moves, way.Unit());
        return std::clamp(share * source.Doppler * source.Spatial, -SpeedOfSound / 2, SpeedOfSound / 2);
    };
    // A source approaching a resting listener at 34.3 gives 343 / 308.7 = 1.11, a higher pitch. As
    // both speeds are clamped to half the speed of sound, the result stays between 1/3 and 3.
    source._shift = (SpeedOfSound - towards(_earSpeed)) / (SpeedOfSound - towards(speed));
}

void Audio::hear()
{
    // Lower priority numbers come first. A voice with gain 0.5 counts as 0.6, so a newcomer at
    // 0.55 does not replace it, but one at 0.65 does.
    auto louder = [](const SoundSource* a, const SoundSource* b)
    {
        if (a->Priority != b->Priority)
            return a->Priority < b->Priority;
        // A source with a voice keeps it unless another is clearly louder. Otherwise, two equally loud ones would keep
        // taking it from each other.
        return a->_gain * (a->_voice >= 0 ? 1.2f : 1.0f) > b->_gain * (b->_voice >= 0 ? 1.2f : 1.0f);
    };
    std::vector<SoundSource*> order;
    for (const Ref<SoundSource>& source : _sources)
        if (source)
            order.push_back(source);
    auto silent = std::stable_partition(order.begin(), order.end(),
                                        [](const SoundSource* source) { return source->_gain > Inaudible; });
    std::stable_sort(order.begin(), silent, louder);
    auto last = order.begin() + std::min<ptrdiff_t>(silent - order.begin(), std::max(0, RealVoices));
    // Voices are given up before new ones are started, so that the number in use stays within
    // RealVoices.
    for (auto source = last; source != order.end(); ++source)
        hush(**source);
    for (auto at = order.begin(); at != last; ++at)
    {
        SoundSource& source = **at;
        Vector3 way = source._place - _earPlace;
        // The direction is relative to the listener's head. Spread falls from 2 to 0.7 over the
        // first unit of distance, so a fully spatial source that passes through the listener does
        // not switch sides abruptly.
        Output::Shape shape{.Gain = source._gain,
                            .Pitch = source.speed(),
                            .Direction = source.Spatial > 0 ? _earTurn.Inverse() * way.Unit() : Vector3(),
                            // Even a sound directly to the left reaches the right ear.
                            .Spread = 2 - 1.3f * source.Spatial * std::min(1.0f, way.Length()),
                            .Loops = source.Loops,
                            .Group = source.Group};
        if (source._voice >= 0)
            _output->Change(source._voice, shape);
        else // the beginning of a sound is never skipped
            source._voice = _output->Start(
                source._playing, std::abs(source._time - source._from) < 0.1 ? source._from : source._time, shape);
    }
}

void Audio::OnDraw()
{
    double now = Now(), seconds = now - std::exchange(_drawnAt, now);
    followDevice(now);
    // The last listener in the list counts. Without any, the previous place and rotation remain in
    // use.
    if (!_listeners.empty())
    {
        const Matrix& ear = _listeners.back()->Self().Drawn();
        _earSpeed = seconds > 0 ? (ear.Origin - _earPlace) * static_cast<float>(1 / seconds) : Vector3();
        _earPlace = ear.Origin;
        _earTurn = _listeners.back()->Rotation();
        _earReach = std::max(_listeners.back()->Reach, 0.01f);
    }
    for (const Ref<SoundSource>& source : _sources)
        if (source)
            place(*source, seconds);
    if (_output && !_suspendedAt)
    {
        hear();
        _output->Pump(seconds);
    }
}

double Audio::scatter(double length)
{
    // Steps by the golden ratio keep successive results far apart: after 0 come 0.618, 0.236 and
    // 0.854 of the length.
    _scattered = std::fmod(_scattered + 0.618, 1);
    return _scattered * length;
}

void Audio::forgetDevice()
{
    _opening = {};
    if (_output)
        Output::Close(std::move(_output));
    // Voice numbers belong to the old output. The sources play on, and hear gives them voices of
    // the next one at their current time.
    for (const Ref<SoundSource>& source : _sources)
        if (source)
            source->_voice = -1;
}

void Audio::reportSilence(const std::string& reason)
{
    if (!std::exchange(_isSilenceReported, true))
        App::Current().Log.Warning("The game runs without sound: " + reason);
}

void Audio::followDevice(double now)
{
    constexpr double betweenTries = 2, longestOpening = 5;
    if (_opening.valid() && _opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
    {
        try
        {
            // get empties the future even if it throws, which allows another try below.
            _output = _opening.get();
            _isSilenceReported = false;
        }
        catch (const std::exception& error)
        {
            reportSilence(error.what());
        }
    }
    const double waited = now - _deviceAskedAt;
    // This only reports. While an attempt is pending, no second one is started.
    if (_opening.valid() && waited > longestOpening)
        reportSilence("the sound server does not respond");
    if (!_wantsDevice || _opening.valid() || waited < betweenTries)
        return;
    // Also set while the device works, so the connection is checked every two seconds.
    _deviceAskedAt = now;
    if (_output && _output->IsConnected())
        return;
    forgetDevice();
    _opening = Output::OpenDevice();
}

} // namespace tarnwick
