/*
 * Converts between float mixes and libsox's integer samples, and runs its effects and file formats
 * inside this process. Shape builds a chain from a source that reads memory, the named effects and
 * a sink that collects the result; Read and Write do the same conversion at the edge of a file.
 * libsox keeps its settings and its noise seed in globals, so a Sox object must be alive during
 * these calls, and they must not run at the same time.
 */
#include "tools/sounds/Sox.h"
#include "tools/sounds/Recipe.h"
#include <algorithm>
#include <cmath>
#include <memory>
#include <sox.h>
#include <stdexcept>

namespace tarnwick
{

namespace
{
void check(bool isDone, const std::string& what)
{
    if (!isDone)
        throw std::runtime_error("sox failed at '" + what + "'");
}

// Values beyond -1 to 1 are clipped to the range of sox's samples. The macro counts them in clips,
// which is dropped here, so a caller that wants no distortion has to lower the peak first.
std::vector<sox_sample_t> toSamples(const Mix& mix)
{
    SOX_SAMPLE_LOCALS;
    size_t clips = 0;
    std::vector<sox_sample_t> samples;
    samples.reserve(mix.size());
    for (float each : mix)
        samples.push_back(SOX_FLOAT_32BIT_TO_SAMPLE(each, clips));
    return samples;
}

void append(Mix& mix, const sox_sample_t* samples, size_t count)
{
    SOX_SAMPLE_LOCALS;
    size_t clips = 0;
    for (size_t i = 0; i < count; ++i)
        mix.push_back(static_cast<float>(SOX_SAMPLE_TO_FLOAT_32BIT(samples[i], clips)));
}

/// The input and output of a chain of effects.
struct Ends
{
    std::vector<sox_sample_t> From;
    size_t At = 0;
    Mix To;
};
// The private data of both ends is a single pointer, which AddEnd fills in, hence the two levels
// of indirection.
Ends& endsOf(sox_effect_t* effect) { return **static_cast<Ends**>(effect->priv); }

// libsox calls this until it returns SOX_EOF. On entry *count is the room in the buffer, on return
// the number of samples delivered. It is first rounded down to whole frames: with two channels and
// room for 8191 samples, 8190 are given, so left and right cannot swap.
int give(sox_effect_t* effect, sox_sample_t* samples, size_t* count)
{
    Ends& ends = endsOf(effect);
    *count -= *count % effect->out_signal.channels;
    if (ends.From.empty())
    {
        constexpr size_t longest = 60 * MixRate; // used if no effect ends the sound
        std::fill_n(samples, *count, 0);
        // During silence At counts the samples delivered so far. With a mix it is the position in
        // From.
        ends.At += *count;
        return ends.At < longest ? SOX_SUCCESS : SOX_EOF;
    }
    *count = std::min(*count, ends.From.size() - ends.At);
    std::copy_n(ends.From.begin() + static_cast<ptrdiff_t>(ends.At), *count, samples);
    ends.At += *count;
    return *count > 0 ? SOX_SUCCESS : SOX_EOF;
}

// Leaving *read unchanged tells libsox that the whole block was consumed. Nothing is written, as
// no effect follows.
int take(sox_effect_t* effect, const sox_sample_t* samples, sox_sample_t*, size_t* read, size_t* written)
{
    append(endsOf(effect).To, samples, *read);
    *written = 0;
    return SOX_SUCCESS;
}

// SOX_EFF_MCHAN makes one instance handle all channels interleaved. Without it libsox would run a
// separate instance for each channel, and their samples would no longer arrive in order.
constexpr sox_effect_handler_t source{
    .name = "source", .flags = SOX_EFF_MCHAN, .drain = give, .priv_size = sizeof(Ends*)};
constexpr sox_effect_handler_t sink{.name = "sink", .flags = SOX_EFF_MCHAN, .flow = take, .priv_size = sizeof(Ends*)};

// Now describes the signal at the current end of the chain, and sox_add_effect updates it as
// effects are added. End is what has to come out. The source and sink keep the address of Samples,
// so a Chain must not be copied or moved.
struct Chain
{
    sox_signalinfo_t Now, End;
    Ends Samples;
    sox_encodinginfo_t Encoding{.encoding = SOX_ENCODING_FLOAT, .bits_per_sample = 32};
    // Has to be declared after Encoding, because members are initialised in that order and the
    // chain keeps the address.
    sox_effects_chain_t* Effects = sox_create_effects_chain(&Encoding, &Encoding);

    explicit Chain(const sox_signalinfo_t& signal) : Now(signal), End(signal) {}
    ~Chain() { sox_delete_effects_chain(Effects); }

    // Takes the words by value because libsox wants writable char pointers. They point into this
    // copy, which lives until the effect has parsed them.
    void Add(const std::string& name, std::vector<std::string> words = {})
    {
        const sox_effect_handler_t* handler = sox_find_effect(name.c_str());
        check(handler, name);
        std::vector<char*> arguments;
        for (std::string& word : words)
            arguments.push_back(word.data());
        add(*handler,
            [&](sox_effect_t* effect)
            {
                const bool fit =
                    sox_effect_options(effect, static_cast<int>(words.size()), arguments.data()) == SOX_SUCCESS;
                if (!fit)
                    free(effect->priv); // no chain will own it
                check(fit, name);
            });
    }
    void AddEnd(const sox_effect_handler_t& end)
    {
        add(end, [&](sox_effect_t* effect) { *static_cast<Ends**>(effect->priv) = &Samples; });
    }

private:
    template <class Prepare>
    void add(const sox_effect_handler_t& handler, const Prepare& prepare)
    {
        // sox_add_effect copies the structure into the chain, so this one is freed on every path.
        // The private data is not copied: it then belongs to the chain.
        std::unique_ptr<sox_effect_t, decltype(&free)> effect(sox_create_effect(&handler), free);
        prepare(effect.get());
        check(sox_add_effect(Effects, effect.get(), &Now, &End) == SOX_SUCCESS, handler.name);
    }
};
} // namespace

Sox::Sox()
{
    sox_init();
    sox_format_init();
    sox_get_globals()->repeatable = sox_true;
    sox_get_globals()->verbosity = 1;
}

Sox::~Sox()
{
    sox_format_quit();
    sox_quit();
}

Mix Sox::Shape(const Mix& mix, const std::vector<std::string>& effects, int channels, int rate)
{
    sox_get_globals()->ranqd1 = 0; // noise always starts the same
    Chain chain({.rate = static_cast<double>(rate),
                 .channels = static_cast<unsigned>(channels),
                 .precision = 24,
                 .length = mix.size()});
    chain.Samples.From = toSamples(mix);
    chain.AddEnd(source);
    // Each effect takes the words up to the next effect name: "fade", "l", "0.1", "reverb" adds
    // fade with two arguments, then reverb with none. The first word is taken as a name without
    // asking IsEffect; if sox does not know it, Add throws.
    for (auto name = effects.begin(); name != effects.end();)
    {
        const auto next = std::find_if(name + 1, effects.end(), IsEffect);
        chain.Add(*name, {name + 1, next});
        name = next;
    }
    // An effect may have changed the channels or the rate. Without arguments, these two effects
    // convert to what End asks for.
    if (chain.Now.channels != chain.End.channels)
        chain.Add("channels");
    if (chain.Now.rate != chain.End.rate)
        chain.Add("rate");
    chain.AddEnd(sink);
    sox_flow_effects(chain.Effects, nullptr, nullptr); // the return value only says that an effect wanted no more input
    return std::move(chain.Samples.To);
}

Mix Sox::Read(const std::string& file)
{
    std::unique_ptr<sox_format_t, decltype(&sox_close)> from(sox_open_read(file.c_str(), nullptr, nullptr, nullptr),
                                                             sox_close);
    check(from != nullptr, file);
    Mix mix;
    std::vector<sox_sample_t> samples(65536);
    while (const size_t count = sox_read(from.get(), samples.data(), samples.size()))
        append(mix, samples.data(), count);
    return mix;
}

void Sox::Write(const std::string& file, const Mix& mix, int channels, int rate)
{
    const bool isPacked = file.ends_with(".ogg");
    const sox_signalinfo_t signal{.rate = static_cast<double>(rate),
                                  .channels = static_cast<unsigned>(channels),
                                  .precision = 16,
                                  .length = mix.size()};
    // HUGE_VAL asks libsox for the format's default compression.
    const sox_encodinginfo_t encoding{.encoding = isPacked ? SOX_ENCODING_VORBIS : SOX_ENCODING_FLAC,
                                      .bits_per_sample = isPacked ? 0u : 16u,
                                      .compression = isPacked ? 3.0 : HUGE_VAL};
    sox_format_t* to = sox_open_write(file.c_str(), &signal, &encoding, nullptr, nullptr, nullptr);
    check(to, file);
    const std::vector<sox_sample_t> samples = toSamples(mix);
    constexpr size_t block = 8192; // larger blocks slow down the music encoder
    size_t done = 0;
    // Starts with a count of 1 just to enter the loop. A write that accepts nothing ends it, and
    // the check below then sees that done is too small.
    for (size_t count = 1; count > 0 && done < samples.size(); done += count)
        count = sox_write(to, samples.data() + done, std::min(block, samples.size() - done));
    // Closing comes first in the condition, so the file is closed even if samples are missing, and
    // its last data is written before Read opens it again.
    check(sox_close(to) == SOX_SUCCESS && done == samples.size(), file);
    if (Read(file).size() < mix.size()) // the encoders do not notice a full disk
        throw std::runtime_error("cannot write " + file);
}

} // namespace tarnwick
