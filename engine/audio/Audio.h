#pragma once
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/world/System.h"
#include <map>

namespace tarnwick
{

class Output;

/// All that sounds. Sources keep their time and end by the App's clock, with or without a device; the device only makes
/// them heard.
class Audio : public System
{
public:
    /// With `heard` false no device is opened. One that is missing costs a line in the log.
    explicit Audio(bool heard);
    ~Audio() override;

    /// Over everything.
    float MasterVolume = 1;
    void SetGroupVolume(const std::string& group, float volume) { _groups[group] = volume; }
    float GroupVolume(const std::string& group) const;

    /// How many sounds are heard at once; the others go on in silence until they matter more.
    int RealVoices = 32;
    /// How many may play at once, heard or not. Sounds that repeat belong to places, and always may.
    int VirtualVoices = 64;
    int PlayingCount() const { return static_cast<int>(_sources.size()); }
    const std::vector<Ref<SoundSource>>& Playing() const { return _sources; }
    int HeardCount() const;
    bool IsFull() const;
    bool HasDevice() const { return _output != nullptr; }
    /// In place of a device everything is mixed into memory from now on, and some groups a second time alone. Whoever
    /// asks for it takes the samples of each frame.
    Output& MixIntoMemory(const std::vector<std::string>& alone = {});

    /// The program sleeps and wakes: sounds halt and go on where they were. Never the end of one.
    void Suspend();
    void Resume();
    /// Real seconds without those that were slept.
    double Now() const;

    void OnAnswers() override;
    void OnDraw() override;

private:
    friend class SoundSource;
    friend class SoundListener;
    void place(SoundSource& source, double seconds);
    /// Gives the voices to those who matter most.
    void hear();
    /// Takes its voice away.
    void hush(SoundSource& source);
    /// No longer among those that play.
    void drop(SoundSource& source, bool ranOut);
    /// Headphones are pulled out and come back.
    void followDevice(double now);
    void forgetDevice();
    /// A place in a sound that repeats: several that begin at the same time shall not sound as one.
    double scatter(double length);

    std::unique_ptr<Output> _output;
    std::vector<Ref<SoundSource>> _sources;
    std::map<std::string, float> _groups;
    std::vector<SoundListener*> _listeners; // the enabled ones; the last hears
    Vector3 _earPlace, _earSpeed;
    Quaternion _earTurn;
    float _earReach = 1;
    std::optional<double> _suspendedAt;
    double _slept = 0;
    double _drawnAt = 0;
    double _deviceAskedAt = 0;
    bool _deviceIsLost = false;
    double _scattered = 0;
};

} // namespace tarnwick
