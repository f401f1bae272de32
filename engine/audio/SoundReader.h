#pragma once
#include "engine/audio/Sound.h"

namespace tarnwick
{

/// Reads the samples of a sound piece by piece. One whose file is gone has none.
class SoundReader
{
public:
    explicit SoundReader(std::shared_ptr<const Sound> sound);
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;

    void Seek(int64_t frame);
    /// Fills `into` with interleaved samples; returns how many frames there still were.
    int64_t Read(std::span<int16_t> into);

private:
    std::shared_ptr<const Sound> _sound;
    void* _file = nullptr; // as libsndfile sees it
    int64_t _next = 0;
};

} // namespace tarnwick
