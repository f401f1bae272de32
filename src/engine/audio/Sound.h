#pragma once
#include "engine/describe/Asset.h"
#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

namespace tarnwick
{

/// A recorded or computed sound. A sound from a file (.flac, .ogg, .wav) knows its length at once, but is only decoded
/// when it is played. A library of hundreds of sounds therefore costs almost nothing.
class Sound : public Asset
{
public:
    /// Creates a sound from interleaved samples.
    static std::shared_ptr<Sound> Make(int channels, int rate, std::vector<int16_t> samples);
    /// Throws std::runtime_error if the file is not a sound.
    static std::shared_ptr<Sound> Read(const std::filesystem::path& file);

    int Channels() const { return _channels; }
    /// Samples per second, per channel.
    int Rate() const { return _rate; }
    /// Samples per channel.
    int64_t Frames() const { return _frames; }
    /// In seconds.
    double Length() const { return static_cast<double>(_frames) / _rate; }
    /// Returns all samples, -1..1, interleaved. They are decoded on each call.
    std::vector<float> Samples() const;

private:
    friend class SoundReader;
    int _channels = 1, _rate = 44100;
    int64_t _frames = 0;
    std::filesystem::path _file;
    std::vector<int16_t> _samples; // only for a sound without a file
};

} // namespace tarnwick
