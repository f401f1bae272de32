#pragma once
#include "tools/sounds/Mix.h"

namespace tarnwick
{

/// Effects and files of sox, with a fixed seed and without dither: the same sound gives the same bytes. Works inside
/// this program, which spares a start of sox for each of some ten thousand layers.
class Sox
{
public:
    Sox();
    ~Sox();
    Sox(const Sox&) = delete;
    Sox& operator=(const Sox&) = delete;

    /// Effects as on sox's command line: "fade", "l", "0.1", "reverb". Without a mix they begin with silence, which
    /// lasts until an effect ends it, or a minute.
    Mix Shape(const Mix& mix, const std::vector<std::string>& effects, int channels = 1, int rate = MixRate);
    /// As many channels a sample as the file has.
    Mix Read(const std::string& file);
    /// The ending says the format.
    void Write(const std::string& file, const Mix& mix, int channels = 1, int rate = MixRate);
};

} // namespace tarnwick
