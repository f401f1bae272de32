#include "engine/audio/Output.h"
#include "engine/base/Worker.h"
#define AL_ALEXT_PROTOTYPES // for loopback devices
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#if defined(__linux__) && !defined(__ANDROID__)
#include <dlfcn.h>
#endif

namespace tarnwick
{

namespace
{
/// Longer sounds are decoded while they play.
constexpr double LongSound = 6;
constexpr double PieceLength = 0.5;
constexpr int Pieces = 4;
/// How long music fades after it was stopped.
constexpr double LongFade = 0.5;
/// How long a voice is kept after it was silenced. The device follows only when it computes its next samples. If the
/// voice were gone by then, the sound would end with a click.
constexpr double Silence = 0.1;

void saysNothing(const char*, int, const char*, int, const char*, ...) {}

/// Opens and closes devices. Never deleted, because it may wait for a sound server forever.
Worker& porter()
{
    static Worker& worker = *new Worker;
    return worker;
}

/// A missing sound card is reported in one line of ours instead of a dozen of the libraries'.
void chooseSettings()
{
#if defined(__linux__) && !defined(__ANDROID__)
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    // Newer versions of OpenAL prefer PipeWire, but never notice when it ends. They do notice that its PulseAudio
    // service ends. This is the order of the older versions; what is not listed follows.
    setenv("ALSOFT_DRIVERS", "jack,pulse,", 0);
#endif
}

void prepareAlsa()
{
#if defined(__linux__) && !defined(__ANDROID__)
    if (void* library = dlopen("libasound.so.2", RTLD_NOW))
    {
        if (auto set = reinterpret_cast<int (*)(decltype(&saysNothing))>(dlsym(library, "snd_lib_error_set_handler")))
            set(saysNothing);
        // Its settings depend on whether a sound server is running, which may have changed since the last try.
        if (auto forgetSettings = reinterpret_cast<int (*)()>(dlsym(library, "snd_config_update_free_global")))
            forgetSettings();
    }
#endif
}

ALCdevice* device(void* handle) { return static_cast<ALCdevice*>(handle); }

ALCcontext* context(void* handle) { return static_cast<ALCcontext*>(handle); }

std::vector<int> inMemory(bool isLimited)
{
    return {ALC_FORMAT_CHANNELS_SOFT,
            ALC_STEREO_SOFT,
            ALC_FORMAT_TYPE_SOFT,
            ALC_FLOAT_SOFT,
            ALC_FREQUENCY,
            Output::MixRate,
            ALC_HRTF_SOFT,
            ALC_FALSE,
            ALC_OUTPUT_LIMITER_SOFT,
            isLimited};
}

ALenum formatOf(const Sound& sound) { return sound.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16; }
} // namespace

std::future<std::unique_ptr<Output>> Output::OpenDevice()
{
    chooseSettings(); // here, because no other thread may change the environment
    return porter().Ask([] { return std::unique_ptr<Output>(new Output); });
}

std::future<void> Output::Close(std::unique_ptr<Output> output)
{
    alcSetThreadContext(nullptr); // the library keeps a device open while a thread uses it
    return porter().Ask([output = std::move(output)]() mutable { output.reset(); });
}

Output::Output()
{
    prepareAlsa();
    // Without the limiter, devices with floating-point output would cut off many simultaneous sounds at full scale.
    open(alcOpenDevice(nullptr), {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE});
}

Output::Output(const std::vector<std::string>& apart)
{
    open(alcLoopbackOpenDeviceSOFT(nullptr), inMemory(true));
    for (const std::string& group : apart)
        _apart.emplace(group, std::unique_ptr<Output>(new Output(InMemory())));
}

Output::Output(InMemory) { open(alcLoopbackOpenDeviceSOFT(nullptr), inMemory(false)); }

void Output::open(void* opened, std::vector<int> attributes)
{
    _device = opened;
    if (!_device)
        throw std::runtime_error("there is no sound device");
    attributes.push_back(0);
    _context = alcCreateContext(device(_device), attributes.data());
    if (!_context || !alcSetThreadContext(context(_context)))
    {
        if (_context)
            alcDestroyContext(context(_context));
        alcCloseDevice(device(_device));
        throw std::runtime_error("the sound device does not respond");
    }
    alDistanceModel(AL_NONE); // Audio computes the volume of each voice
    alcSetThreadContext(nullptr);
}

Output::~Output()
{
    use();
    for (Voice& voice : _voices)
    {
        release(voice);
        alDeleteSources(1, &voice.Source);
    }
    for (auto& [sound, whole] : _wholes)
        alDeleteBuffers(1, &whole.Buffer);
    alcSetThreadContext(nullptr);
    alcDestroyContext(context(_context));
    alcCloseDevice(device(_device));
}

void Output::use() const
{
    if (alcGetThreadContext() != _context)
        alcSetThreadContext(context(_context));
}

void Output::Mix(std::span<float> into)
{
    alcRenderSamplesSOFT(device(_device), into.data(), static_cast<ALCsizei>(into.size() / 2));
}

unsigned Output::bufferOf(const std::shared_ptr<Sound>& sound)
{
    if (auto known = _wholes.find(sound.get()); known != _wholes.end())
    {
        if (!known->second.Of.expired())
            return known->second.Buffer;
        alDeleteBuffers(1, &known->second.Buffer); // of a deleted sound that had the same address
        _wholes.erase(known);
    }
    std::vector<int16_t> samples(static_cast<size_t>(sound->Frames() * sound->Channels()));
    SoundReader(sound).Read(samples);
    unsigned buffer = 0;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, formatOf(*sound), samples.data(), static_cast<ALsizei>(samples.size() * 2), sound->Rate());
    _wholes[sound.get()] = {sound, buffer};
    return buffer;
}

bool Output::fill(Voice& voice, unsigned buffer)
{
    const Sound& sound = *voice.Playing;
    std::vector<int16_t> samples(static_cast<size_t>(PieceLength * sound.Rate()) *
                                 static_cast<size_t>(sound.Channels()));
    size_t filled = 0;
    for (bool rewound = false; filled < samples.size();)
    {
        int64_t read = voice.Reader->Read(std::span(samples).subspan(filled));
        filled += static_cast<size_t>(read * sound.Channels());
        if (read == 0)
        {
            if (!voice.Loops || rewound)
                break;
            voice.Reader->Seek(0);
        }
        rewound = read == 0;
    }
    if (filled > 0)
        alBufferData(buffer, formatOf(sound), samples.data(), static_cast<ALsizei>(filled * 2), sound.Rate());
    return filled > 0;
}

int Output::Start(const std::shared_ptr<Sound>& sound, double at, const Shape& shape)
{
    if (at >= sound->Length() && !shape.Loops) // the library would play it from the beginning
        return -1;
    use();
    auto free = std::find_if(_voices.begin(), _voices.end(), [](const Voice& voice) { return voice.IsFree; });
    if (free == _voices.end())
    {
        Voice fresh;
        alGetError();
        alGenSources(1, &fresh.Source);
        if (alGetError() != AL_NO_ERROR)
            return -1;
        free = _voices.insert(free, std::move(fresh));
    }
    Voice& voice = *free;
    int number = static_cast<int>(free - _voices.begin());
    voice.Playing = sound;
    voice.Loops = shape.Loops;
    voice.IsLeft = false;
    voice.IsFree = false;
    voice.Fades = 0;
    voice.FreedIn = 0;
    alSourcei(voice.Source, AL_SOURCE_RELATIVE, AL_TRUE);
    if (sound->Length() <= LongSound)
    {
        alSourcei(voice.Source, AL_BUFFER, static_cast<ALint>(bufferOf(sound)));
        alSourcef(voice.Source, AL_SEC_OFFSET, static_cast<float>(at));
    }
    else
    {
        voice.Reader = std::make_unique<SoundReader>(sound);
        voice.Reader->Seek(static_cast<int64_t>(at * sound->Rate()));
        voice.Queue.resize(Pieces);
        alGenBuffers(Pieces, voice.Queue.data());
        for (unsigned buffer : voice.Queue)
            if (fill(voice, buffer))
                alSourceQueueBuffers(voice.Source, 1, &buffer);
    }
    voice.Apart = nullptr;
    Change(number, shape);
    if (at > 0) // starting in the middle of a wave would click; the next frame sets the volume
        alSourcef(voice.Source, AL_GAIN, 0);
    alSourcePlay(voice.Source);
    if (auto apart = _apart.find(shape.Group); apart != _apart.end())
    {
        voice.Apart = apart->second.get();
        voice.Twin = voice.Apart->Start(sound, at, shape);
    }
    return number;
}

void Output::Change(int number, const Shape& shape)
{
    Voice& voice = _voices[static_cast<size_t>(number)];
    if (voice.Apart && voice.Twin >= 0)
        voice.Apart->Change(voice.Twin, shape);
    use();
    unsigned source = voice.Source;
    voice.Loops = shape.Loops;
    voice.Gain = shape.Gain;
    alSourcei(source, AL_LOOPING, shape.Loops && !voice.Reader);
    alSourcef(source, AL_GAIN, shape.Gain);
    alSourcef(source, AL_PITCH, shape.Pitch);
    alSource3f(source, AL_POSITION, shape.Direction.X, shape.Direction.Y, -shape.Direction.Z); // OpenAL looks along -z
    alSourcef(source, AL_SOURCE_RADIUS, shape.Spread);
}

void Output::Stop(int number)
{
    Voice& voice = _voices[static_cast<size_t>(number)];
    if (voice.Apart && voice.Twin >= 0)
        voice.Apart->Stop(voice.Twin);
    use();
    voice.Fades = voice.Reader && voice.Loops ? LongFade : 0;
    fade(voice, 0);
}

void Output::fade(Voice& voice, double seconds)
{
    // A long frame, for example while a level loads, must not swallow the fade.
    voice.Fades = std::max(0.0, voice.Fades - std::min(seconds, LongFade / 5));
    alSourcef(voice.Source, AL_GAIN, voice.Gain * static_cast<float>(voice.Fades / LongFade));
    if (voice.Fades == 0)
        voice.FreedIn = Silence;
}

void Output::Leave(int number)
{
    Voice& voice = _voices[static_cast<size_t>(number)];
    if (voice.Apart && voice.Twin >= 0)
        voice.Apart->Leave(voice.Twin);
    voice.IsLeft = true;
}

void Output::release(Voice& voice)
{
    alSourceStop(voice.Source);
    alSourcei(voice.Source, AL_BUFFER, 0);
    if (!voice.Queue.empty())
        alDeleteBuffers(static_cast<ALsizei>(voice.Queue.size()), voice.Queue.data());
    voice.Queue.clear();
    voice.Reader.reset();
    voice.Playing.reset();
    voice.IsFree = true;
}

void Output::Pump(double seconds)
{
    for (auto& [group, apart] : _apart)
        apart->Pump(seconds);
    use();
    for (Voice& voice : _voices)
    {
        // Even after a long frame, a voice must outlive the frame in which it was stopped.
        if (voice.Fades > 0)
            fade(voice, seconds);
        else if (voice.FreedIn > 0 && (voice.FreedIn -= std::min(seconds, Silence / 2)) <= 0)
            release(voice);
        if (voice.IsFree)
            continue;
        ALint state, done = 0;
        alGetSourcei(voice.Source, AL_SOURCE_STATE, &state);
        if (voice.Reader)
        {
            alGetSourcei(voice.Source, AL_BUFFERS_PROCESSED, &done);
            bool fed = false;
            while (done-- > 0)
            {
                unsigned buffer;
                alSourceUnqueueBuffers(voice.Source, 1, &buffer);
                if (fill(voice, buffer))
                    alSourceQueueBuffers(voice.Source, 1, &buffer), fed = true;
            }
            // The frame lasted longer than all buffered pieces. What was fading is over by now.
            if (fed && state == AL_STOPPED && voice.Fades == 0 && voice.FreedIn == 0)
            {
                alSourcePlay(voice.Source);
                state = AL_PLAYING;
            }
        }
        if (state == AL_STOPPED && voice.IsLeft)
            release(voice);
    }
    std::erase_if(_wholes,
                  [](auto& known)
                  {
                      if (!known.second.Of.expired())
                          return false;
                      alDeleteBuffers(1, &known.second.Buffer);
                      return true;
                  });
}

void Output::Pause(bool pause)
{
    if (!alcIsExtensionPresent(device(_device), "ALC_SOFT_pause_device"))
        return;
    using Call = void (*)(ALCdevice*);
    if (auto call = reinterpret_cast<Call>(
            alcGetProcAddress(device(_device), pause ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT")))
        call(device(_device));
}

bool Output::IsConnected() const
{
    ALCint connected = 1;
    if (alcIsExtensionPresent(device(_device), "ALC_EXT_disconnect"))
        alcGetIntegerv(device(_device), ALC_CONNECTED, 1, &connected);
    return connected != 0;
}

} // namespace tarnwick
