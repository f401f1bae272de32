#include "engine/audio/SoundReader.h"
#include <algorithm>
#include <sndfile.h>
#include <stdexcept>
#include <utility>

namespace tarnwick
{

std::shared_ptr<Sound> Sound::Make(int channels, int rate, std::vector<int16_t> samples)
{
    auto sound = std::make_shared<Sound>();
    sound->_channels = channels;
    sound->_rate = rate;
    sound->_frames = static_cast<int64_t>(samples.size()) / channels;
    sound->_samples = std::move(samples);
    return sound;
}

std::shared_ptr<Sound> Sound::Read(const std::filesystem::path& file)
{
    SF_INFO info{};
    SNDFILE* opened = sf_open(file.c_str(), SFM_READ, &info);
    if (!opened)
        throw std::runtime_error(file.string() + " is not a sound file: " + sf_strerror(nullptr));
    sf_close(opened);
    if (info.channels < 1 || info.channels > 2 || info.samplerate < 1 || info.frames < 0)
        throw std::runtime_error(file.string() + " must have one or two channels");
    auto sound = std::make_shared<Sound>();
    sound->_channels = info.channels;
    sound->_rate = info.samplerate;
    sound->_frames = info.frames;
    sound->_file = file;
    return sound;
}

std::vector<float> Sound::Samples() const
{
    std::vector<int16_t> whole(static_cast<size_t>(_frames * _channels));
    SoundReader reader(std::shared_ptr<const Sound>(std::shared_ptr<const Sound>(), this)); // for this call only
    reader.Read(whole);
    std::vector<float> samples(whole.size());
    std::transform(whole.begin(), whole.end(), samples.begin(),
                   [](int16_t sample) { return static_cast<float>(sample) / 32768; });
    return samples;
}

SoundReader::SoundReader(std::shared_ptr<const Sound> sound) : _sound(std::move(sound))
{
    if (_sound->_file.empty())
        return;
    SF_INFO info{};
    _file = sf_open(_sound->_file.c_str(), SFM_READ, &info);
    if (_file && info.channels != _sound->_channels) // the file was replaced, and its samples would not fit
        sf_close(static_cast<SNDFILE*>(std::exchange(_file, nullptr)));
}

SoundReader::~SoundReader()
{
    if (_file)
        sf_close(static_cast<SNDFILE*>(_file));
}

void SoundReader::Seek(int64_t frame)
{
    _next = std::clamp<int64_t>(frame, 0, _sound->_frames);
    if (_file)
        sf_seek(static_cast<SNDFILE*>(_file), _next, SEEK_SET);
}

int64_t SoundReader::Read(std::span<int16_t> into)
{
    auto channels = static_cast<int64_t>(_sound->_channels);
    int64_t count = std::min(static_cast<int64_t>(into.size()) / channels, _sound->_frames - _next);
    if (_file)
        count = sf_readf_short(static_cast<SNDFILE*>(_file), into.data(), count);
    else if (_sound->_samples.empty())
        count = 0;
    else
        std::copy_n(_sound->_samples.begin() + _next * channels, count * channels, into.begin());
    _next += count;
    return count;
}

} // namespace tarnwick
