#pragma once
#include "engine/describe/Asset.h"
#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

namespace tarnwick
{

/// A recorded or computed sound. One from a file (.flac, .ogg, .wav) knows its length at once and is decoded when it is
/// heard, so a library of hundreds costs next to nothing.
class Sound : public Asset
{
public:
    /// Interleaved samples.
    static std::shared_ptr<Sound> Make(int channels, int rate, std::vector<int16_t> samples);
    /// Throws std::runtime_error when the file is no sound.
    static std::shared_ptr<Sound> Read(const std::filesystem::path& file);

    int Channels() const { return _channels; }
    /// Samples a second, per channel.
    int Rate() const { return _rate; }
    /// Samples per channel.
    int64_t Frames() const { return _frames; }
    /// In seconds.
    double Length() const { return static_cast<double>(_frames) / _rate; }
    /// All samples, -1..1, interleaved; decoded at each call.
    std::vector<float> Samples() const;

private:
    friend class SoundReader;
    int _channels = 1, _rate = 44100;
    int64_t _frames = 0;
    std::filesystem::path _file;
    std::vector<int16_t> _samples; // of one without a file
};

} // namespace tarnwick
