/*
 * Times the writing of a save-like text and the unpacking of compressed voxels. writeSave and
 * flushSave write the same text to the same path by two different calls, so that their figures can
 * be compared, and each deletes the directory when it is done. readVoxels touches no file.
 */
#include "benches/Figure.h"
#include "benches/OnceAFrame.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include <benchmark/benchmark.h>

using namespace tarnwick;

namespace
{

std::string save()
{
    std::string text;
    // Stops after the entry that reaches 50,000 characters, so the text is slightly longer.
    for (int i = 0; text.size() < 50'000; ++i)
        text += Format("{\"$type\":\"HighScoreData, Tarnwick\",\"Level\":{0},\"Time\":{1}}", i, i * 0.37f);
    return text;
}

const std::string Path = "/tmp/tarnwick-bench/save.json";

/// A save of typical size. The game writes one at every sentence, which may take only a small part of a frame.
void writeSave(benchmark::State& state)
{
    std::string text = save();
    TimeOnceAFrame(state, [&] { Files::WriteText(Path, text); });
    Files::Delete("/tmp/tarnwick-bench");
}
BENCHMARK(writeSave)->Name(FIGURE("writing a file of 50 KB | 0.5 ms"))->UseManualTime()->Iterations(100);

void flushSave(benchmark::State& state)
{
    std::string text = save();
    for (auto _ : state)
        Files::SaveText(Path, text);
    Files::Delete("/tmp/tarnwick-bench");
}
BENCHMARK(flushSave)->Name(FIGURE("the same, waiting for the disk"))->Unit(benchmark::kMillisecond)->UseRealTime();

void readVoxels(benchmark::State& state)
{
    Bytes voxels(32 * 32 * 32 * 6);
    // Gives long repeating stretches to compress: byte 2003 becomes 2 * 5 = 10.
    for (size_t i = 0; i < voxels.size(); ++i)
        voxels[i] = static_cast<uint8_t>(i / 1000 * (i % 6));
    Bytes stream = Gzip(voxels, GzipLevel::Fastest);
    for (auto _ : state)
        benchmark::DoNotOptimize(GunzipInto(stream, voxels));
}
BENCHMARK(readVoxels)->Name(FIGURE("unpacking 32x32x32 stored voxels | 0.5 ms"));

} // namespace
