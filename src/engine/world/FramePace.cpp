#include "engine/world/FramePace.h"
#include "engine/world/App.h"

namespace tarnwick
{

void FramePace::NotePlay() { _lastPlayedFrame = Time().FrameCount; }

int FramePace::LoadingRoom()
{
    constexpr int most = 4; // even longer frames would look as if the game had crashed
    App& app = App::Current();
    const bool isPlayed = app.Kept<FramePace>()._lastPlayedFrame >= app.Time.FrameCount - 1;
    return isPlayed ? 1 : std::clamp(static_cast<int>(std::lround(app.Time.UnscaledDelta * 60)), 1, most);
}

int FramePace::MostTicks(double seconds) const
{
    constexpr int usual = 3, mostToKeepUp = 15;
    if (!KeepsUp)
        return usual;
    // If ticks took more than half of each frame, they would make the next frame longer, which would need more ticks.
    return _secondsPerTick * mostToKeepUp <= seconds / 2
               ? mostToKeepUp
               : std::max(usual, static_cast<int>(seconds / 2 / _secondsPerTick));
}

void FramePace::NoteTicks(int count, double seconds)
{
    constexpr double weight = 1.0 / 30;
    if (count > 0)
        _secondsPerTick +=
            (seconds / count - _secondsPerTick) * (_secondsPerTick > 0 ? std::min(1.0, weight * count) : 1);
}

} // namespace tarnwick
