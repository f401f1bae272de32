#pragma once
#include "engine/audio/SoundReader.h"
#include "engine/base/Vector.h"
#include <future>
#include <map>
#include <memory>
#include <string>

namespace tarnwick
{

/// The sound device, or a mix in memory. Voices are identified by number. A voice whose sound has ended falls silent by
/// itself.
class Output
{
public:
    /// Opens the device on another thread, because a sound server that hangs keeps it waiting. The result is a
    /// std::runtime_error if there is no device.
    static std::future<std::unique_ptr<Output>> OpenDevice();
    /// Closes the output on the same thread, for the same reason.
    static std::future<void> Close(std::unique_ptr<Output> output);

    /// Mixes into memory what a device would play. In addition, each of the named groups is mixed separately.
    explicit Output(const std::vector<std::string>& apart);
    ~Output();

    struct Shape
    {
        float Gain, Pitch;
        /// Relative to the listener: +x is right, +y up, +z ahead. Zero comes from everywhere.
        Vector3 Direction;
        /// The radius of the sound at a distance of one: 0 is a point, 2 surrounds the listener almost completely.
        float Spread;
        bool Loops;
        std::string_view Group;
    };
    /// Returns the voice, or -1 if the sound cannot be played.
    int Start(const std::shared_ptr<Sound>& sound, double at, const Shape& shape);
    void Change(int voice, const Shape& shape);
    /// Fades out within about 30 ms, because a sudden end would click. Long loops are music, and take half a second.
    void Stop(int voice);
    /// Gives up control of the voice. The rest of its sound plays to the end.
    void Leave(int voice);

    /// Called once per frame, with its length. Refills the buffers of long sounds and frees voices.
    void Pump(double seconds);
    void Pause(bool pause);
    /// False once the headphones or the sound card have been disconnected.
    bool IsConnected() const;

    static constexpr int MixRate = 48000;
    /// For a mix in memory: writes the next samples, alternating between left and right. Each output returned by Alone
    /// must be read separately, with the same number of samples.
    void Mix(std::span<float> into);
    /// The separate mix of a group. Unlike the whole mix, it has no limiter, so it may exceed full scale.
    Output& Alone(const std::string& group) { return *_apart.at(group); }

private:
    struct InMemory
    {
    };
    explicit Output(InMemory);
    /// Opens the device.
    Output();
    void open(void* device, std::vector<int> attributes);
    /// Makes this output the current one of this thread, because the library has only one at a time.
    void use() const;

    struct Voice
    {
        unsigned Source = 0;
        bool IsFree = true;
        bool IsLeft = false;
        bool Loops = false;
        float Gain = 0;
        double Fades = 0;   // seconds until it is silent
        double FreedIn = 0; // seconds, once it is silent
        std::shared_ptr<Sound> Playing;
        std::unique_ptr<SoundReader> Reader; // of a long sound
        std::vector<unsigned> Queue;         // the buffers of a long sound
        Output* Apart = nullptr;             // the separate mix of its group
        int Twin = -1;                       // its voice in that mix
    };
    struct Whole
    {
        std::weak_ptr<Sound> Of;
        unsigned Buffer;
    };
    unsigned bufferOf(const std::shared_ptr<Sound>& sound);
    bool fill(Voice& voice, unsigned buffer);
    void fade(Voice& voice, double seconds);
    void release(Voice& voice);

    void* _device = nullptr; // these two are OpenAL's types
    void* _context = nullptr;
    std::vector<Voice> _voices;
    std::map<const Sound*, Whole> _wholes;
    std::map<std::string, std::unique_ptr<Output>, std::less<>> _apart;
};

} // namespace tarnwick
