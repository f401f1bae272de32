#pragma once
#include "engine/audio/Output.h"
#include "engine/world/Ref.h"
#include "engine/world/System.h"
#include "tests/support/Loudness.h"
#include <fstream>
#include <list>
#include <map>

namespace tarnwick
{

class SoundSource;

/// Hears what the pilot's player would hear, and records it. Reports how loud it was, whether speech stood out, and
/// which speakers were cut off or talked over each other.
class PilotEars : public System
{
public:
    /// Records to a WAV file.
    explicit PilotEars(const std::string& file);
    ~PilotEars() override;
    void OnDraw() override;

    std::vector<std::string> Report() const;

private:
    struct Sentence
    {
        std::string Name;
        double Begin = 0, End = 0, Length = 0;
        double Said = 0; // seconds of it that were spoken
        float Volume = 0, LastVolume = 0;
        bool IsOver = false;
        Ref<SoundSource> Speaker;
        std::map<std::string, float> Others; // what else was audible at the time, and how much
    };
    void listen();
    void hear(size_t samples);
    float powerOf(const std::shared_ptr<Sound>& sound);
    double now() const { return static_cast<double>(_heard) / Output::MixRate; }

    Output& _output;
    std::ofstream _file;
    double _begun;
    size_t _heard = 0; // samples per channel
    float _peak = 0, _unlimitedPeak = 0;
    Loudness _whole, _speech, _rest, _music, _effects;
    std::list<Sentence> _sentences;
    std::map<std::string, float> _powers; // by the sound's name
};

} // namespace tarnwick
