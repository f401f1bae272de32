#pragma once

namespace tarnwick
{

/// Calculates when the next frame is due and how much time passes in it. It neither sleeps nor reads a clock. All times
/// are in seconds.
///
/// If frames wait for the screen, the screen sets the pace, whatever its rate: 60 frames on 144 refreshes would judder.
/// Otherwise there are 60 frames a second, which keeps machines cool.
class FramePacer
{
public:
    explicit FramePacer(double now) : _last(now), _due(now) {}

    /// Sets how many frames per second the screen shows while frames wait for it. 0 if they do not wait, or if the rate
    /// is unknown.
    void SetScreenRate(double rate) { _screenRate = rate; }
    /// The earliest time at which the next frame may begin.
    double Due() const { return _due; }
    /// Call this when a frame begins. Returns the time that passes in it.
    double Begin(double now);

    /// Returns the frame, at most 1 % longer or shorter, so that pictures are fresh. Poses are drawn between the last
    /// two ticks, at `blend`, and with one picture per tick, that place stays what it happens to be: every picture can
    /// be a tick old. This slowly moves it close to the last tick. The game then follows a screen that is up to 1 %
    /// faster or slower than the ticks. At other rates, frames stay unchanged.
    static double Freshen(double frame, double tick, double blend);

private:
    double _screenRate = 0;
    double _last, _due;
    /// Time that has passed but has not been given to a frame yet.
    double _owed = 0;
};

} // namespace tarnwick
