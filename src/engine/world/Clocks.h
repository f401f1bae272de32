#pragma once
#include <chrono>
#include <cstdint>

namespace tarnwick
{

/// The App's clocks, in seconds. Never mix them.
class Clocks
{
public:
    /// Game time: scaled, constant within a frame, not reset by a scene load. Stops while Scale is 0.
    double Now = 0;
    float Delta = 0;
    /// Keeps running in pause; constant within a frame.
    double UnscaledNow = 0;
    float UnscaledDelta = 0;
    int64_t FrameCount = 0;
    /// Physics steps since the App began.
    int64_t TickCount = 0;

    /// Slows down physics, ticks, animation, tweens and delays, but not sound, input or the interface.
    float Scale = 1;
    /// Length of a physics step, which is one session tick.
    float Step = 1.0f / 60;
    /// If above zero, every frame lasts this long, however long it really takes (clips, tests).
    float FixedFrame = 0;

    /// Counts ticks. Restarts with each session.
    int ServerFrame = 0;
    bool InSession = false;
    /// ServerFrame × Step. Without a session, returns game time.
    float ServerTime() const
    {
        return InSession ? static_cast<float>(ServerFrame * static_cast<double>(Step)) : static_cast<float>(Now);
    }

    /// Reads the real clock, so two reads in one frame differ. While FixedFrame is set, it follows the frames instead.
    double RealNow() const { return FixedFrame > 0 ? UnscaledNow + _ahead : sinceStart(); }
    /// Called once per frame, so that real time does not jump when FixedFrame is set or cleared.
    void Settle()
    {
        using Clock = std::chrono::steady_clock;
        if (FixedFrame > 0)
            _start =
                Clock::now() - std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(RealNow()));
        else
            _ahead = sinceStart() - UnscaledNow;
    }

    /// True inside physics steps.
    bool InStep = false;
    /// Position of the current frame between the last two ticks, 0..1. Poses are interpolated with it.
    float Blend = 1;

private:
    double sinceStart() const
    {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - _start).count();
    }
    double _ahead = 0; // how far RealNow() is ahead of UnscaledNow
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

} // namespace tarnwick
