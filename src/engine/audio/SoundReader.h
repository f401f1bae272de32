#pragma once
#include "engine/audio/Sound.h"

namespace tarnwick
{

/// Reads the samples of a sound piece by piece. If the sound's file no longer exists, there are no samples.
class SoundReader
{
public:
    explicit SoundReader(std::shared_ptr<const Sound> sound);
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;

    void Seek(int64_t frame);
    /// Fills `into` with interleaved samples. Returns the number of frames read.
    int64_t Read(std::span<int16_t> into);

private:
    std::shared_ptr<const Sound> _sound;
    void* _file = nullptr; // libsndfile's handle
    int64_t _next = 0;
};

} // namespace tarnwick
