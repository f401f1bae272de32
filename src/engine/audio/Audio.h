#pragma once
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/world/System.h"
#include <future>
#include <map>

namespace tarnwick
{

class Output;

/// Manages all sounds. Sources advance and end by the App's clock, with or without a sound device. The device only
/// makes them audible.
class Audio : public System
{
public:
    static constexpr std::chrono::seconds LongestWaitAtEnd{1};

    /// If `heard` is false, no device is opened. Without a device, the game logs a warning, and goes on looking for
    /// one.
    explicit Audio(bool heard);
    ~Audio() override;

    /// Applies to all sounds.
    float MasterVolume = 1;
    void SetGroupVolume(const std::string& group, float volume) { _groups[group] = volume; }
    float GroupVolume(const std::string& group) const;

    /// The maximum number of sounds that are audible at once. The others continue silently until they become more
    /// important.
    int RealVoices = 32;
    /// The maximum number of sounds that play at once, audible or not. Looping sounds are exempt, because they belong
    /// to places.
    int VirtualVoices = 64;
    int PlayingCount() const { return static_cast<int>(_sources.size()); }
    const std::vector<Ref<SoundSource>>& Playing() const { return _sources; }
    int HeardCount() const;
    bool IsFull() const;
    /// From now on, mixes everything into memory instead of playing it on a device. The groups in `alone` are
    /// additionally mixed separately. The caller must fetch the samples of each frame.
    Output& MixIntoMemory(const std::vector<std::string>& alone = {});

    /// Called when the program is suspended and resumed. Sounds pause and continue where they were; none ends because
    /// of it.
    void Suspend();
    void Resume();
    /// Real seconds, excluding the time while the program was suspended.
    double Now() const;

    void OnAnswers() override;
    void OnDraw() override;

private:
    friend class SoundSource;
    friend class SoundListener;
    void place(SoundSource& source, double seconds);
    /// Assigns the voices to the most important sources.
    void hear();
    /// Takes the source's voice away.
    void hush(SoundSource& source);
    /// Removes the source from the list of playing ones.
    void drop(SoundSource& source, bool ranOut);
    /// Opens a device once there is one again, for example after headphones were unplugged, or for the first time.
    void followDevice(double now);
    void forgetDevice();
    void reportSilence(const std::string& reason);
    /// Returns a position in a looping sound, so that several that start at the same time do not sound like one.
    double scatter(double length);

    const bool _wantsDevice;
    std::unique_ptr<Output> _output;
    std::future<std::unique_ptr<Output>> _opening; // valid until it has a result
    bool _isSilenceReported = false;               // until there is a device
    std::vector<Ref<SoundSource>> _sources;
    std::map<std::string, float> _groups;
    std::vector<SoundListener*> _listeners; // the enabled ones; the last one is in use
    Vector3 _earPlace, _earSpeed;
    Quaternion _earTurn;
    float _earReach = 1;
    std::optional<double> _suspendedAt;
    double _slept = 0;
    double _drawnAt = 0;
    double _deviceAskedAt = 0;
    double _scattered = 0;
};

} // namespace tarnwick
