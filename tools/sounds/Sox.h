#pragma once
#include "tools/sounds/Mix.h"

namespace tarnwick
{

/// Effects and files of sox, with a fixed seed and without dither, so the same sound gives the same bytes. It runs
/// inside this program, which saves starting sox for each of about ten thousand layers.
class Sox
{
public:
    Sox();
    ~Sox();
    Sox(const Sox&) = delete;
    Sox& operator=(const Sox&) = delete;

    /// Takes effects as on sox's command line: "fade", "l", "0.1", "reverb". Without a mix they start with silence,
    /// which lasts until an effect ends it, or for a minute.
    Mix Shape(const Mix& mix, const std::vector<std::string>& effects, int channels = 1, int rate = MixRate);
    /// Returns interleaved samples, with as many channels as the file has.
    Mix Read(const std::string& file);
    /// The file extension selects the format.
    void Write(const std::string& file, const Mix& mix, int channels = 1, int rate = MixRate);
};

} // namespace tarnwick
