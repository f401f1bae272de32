#pragma once
#include <cstdint>

namespace tarnwick
{

/// How much of the game's work belongs in a frame, so that machines that draw slowly play the same game. It is a
/// Kept<FramePace>() of the App.
class FramePace
{
public:
    /// Set this while others play on at full speed, as in a match. After long frames, the game then catches up with
    /// more ticks, as long as they take less time than drawing. Otherwise, it slows down.
    bool KeepsUp = false;
    /// The number of ticks that are still to come in this frame, including the current one.
    int TicksLeft = 0;

    /// Call this in each frame in which somebody plays, because loading must not make long frames even longer then.
    /// Otherwise, it takes the same part of every frame, however long the frame is.
    void NotePlay();
    /// How many times the loading work of a frame of 1/60 s fits into this one: 1 or more.
    static int LoadingRoom();

    // Called by App::Frame.
    /// The most ticks that a frame may have after one of that length. Time for further ticks is dropped.
    int MostTicks(double seconds) const;
    void NoteTicks(int count, double seconds);

private:
    /// An average, since a single tick may have to build something.
    double _secondsPerTick = 0;
    int64_t _lastPlayedFrame = -2;
};

} // namespace tarnwick
