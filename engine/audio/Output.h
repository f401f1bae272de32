#pragma once
#include "engine/audio/SoundReader.h"
#include "engine/base/Vector.h"
#include <map>
#include <memory>
#include <string>

namespace tarnwick
{

/// The sound device, or a mix in memory. Voices are numbers; one that ran out falls silent by itself.
class Output
{
public:
    /// Throws std::runtime_error when there is no device.
    Output();
    /// Mixes into memory what a device would play. The named groups are mixed a second time, each alone.
    explicit Output(const std::vector<std::string>& apart);
    ~Output();

    struct Shape
    {
        float Gain, Pitch;
        /// Seen from the listener: +x right, +y up, +z ahead. Zero is everywhere.
        Vector3 Direction;
        /// Its radius at that distance of one: 0 comes from a point, 2 from nearly all around.
        float Spread;
        bool Loops;
        std::string_view Group;
    };
    /// Returns -1 when it cannot be played.
    int Start(const std::shared_ptr<Sound>& sound, double at, const Shape& shape);
    void Change(int voice, const Shape& shape);
    /// Within some 30 ms, for a sudden end would click.
    void Stop(int voice);
    /// Nobody follows it any more; what is left of it is heard to the end.
    void Leave(int voice);

    /// Once a frame: feeds long sounds and frees voices.
    void Pump();
    void Pause(bool pause);
    /// False once headphones or the card are gone.
    bool IsConnected() const;

    static constexpr int MixRate = 48000;
    /// Of a mix in memory, what comes next: samples for left and right in turn. Each Alone takes its own, as many.
    void Mix(std::span<float> into);
    /// Without the limiter, which holds the whole below full scale.
    Output& Alone(const std::string& group) { return *_apart.at(group); }

private:
    struct InMemory
    {
    };
    explicit Output(InMemory);
    void open(void* device, std::vector<int> attributes);
    /// The library speaks to one at a time.
    void use() const;

    struct Voice
    {
        unsigned Source = 0;
        bool IsFree = true;
        bool IsLeft = false;
        bool Loops = false;
        int Fades = 0; // frames until it is free
        std::shared_ptr<Sound> Playing;
        std::unique_ptr<SoundReader> Reader; // of a long sound
        std::vector<unsigned> Queue;         // its buffers
        Output* Apart = nullptr;             // where its group is mixed alone
        int Twin = -1;                       // its voice there
    };
    struct Whole
    {
        std::weak_ptr<Sound> Of;
        unsigned Buffer;
    };
    unsigned bufferOf(const std::shared_ptr<Sound>& sound);
    bool fill(Voice& voice, unsigned buffer);
    void release(Voice& voice);

    void* _device = nullptr; // these two as OpenAL sees them
    void* _context = nullptr;
    std::vector<Voice> _voices;
    std::map<const Sound*, Whole> _wholes;
    std::map<std::string, std::unique_ptr<Output>, std::less<>> _apart;
};

} // namespace tarnwick
