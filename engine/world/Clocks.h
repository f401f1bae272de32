#pragma once
#include <chrono>
#include <cstdint>

namespace tarnwick
{

/// The App's times, in seconds. Never mix them.
class Clocks
{
public:
    /// Game time: scaled, constant within a frame, not reset by a scene load. Stands while Scale is 0.
    double Now = 0;
    float Delta = 0;
    /// Goes on in pause; constant within a frame.
    double UnscaledNow = 0;
    float UnscaledDelta = 0;
    /// Game time since the scene was loaded.
    double SinceSceneLoad() const { return Now - SceneLoadedAt; }
    double SceneLoadedAt = 0;
    int64_t FrameCount = 0;
    /// Physics steps since the App began.
    int64_t TickCount = 0;

    /// Slows physics, ticks, animation, tweens and delays; sound, input and interface do not follow it.
    float Scale = 1;
    /// Length of a physics step, which is one session tick.
    float Step = 1.0f / 60;
    /// Above zero: every frame lasts this long whatever the machine does (clips, tests).
    float FixedFrame = 0;

    /// Counts ticks; begins anew with each session.
    int ServerFrame = 0;
    bool InSession = false;
    /// ServerFrame × Step. Without a session it answers game time.
    float ServerTime() const
    {
        return InSession ? static_cast<float>(ServerFrame * static_cast<double>(Step)) : static_cast<float>(Now);
    }

    /// Read live: two reads in one frame differ. Follows the frames instead while their length is fixed.
    double RealNow() const { return FixedFrame > 0 ? UnscaledNow + _ahead : sinceStart(); }
    /// Called once a frame, so that real time goes on evenly when frames get a fixed length or lose it.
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
    /// How far the present frame lies between the last two ticks, 0..1: poses are drawn there.
    float Blend = 1;

private:
    double sinceStart() const
    {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - _start).count();
    }
    double _ahead = 0; // of UnscaledNow
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

} // namespace tarnwick
