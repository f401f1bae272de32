#pragma once

namespace tarnwick
{

/// Says when the next frame is due and how long it counts. It neither sleeps nor reads a clock; all times are seconds.
///
/// A screen that pictures wait for sets the pace, whatever its rate: 60 pictures on 144 refreshes would limp. Without
/// one there are 60 frames a second, which keeps machines cool.
class FramePacer
{
public:
    explicit FramePacer(double now) : _last(now), _due(now) {}

    /// Pictures a second that the screen shows while each waits for its turn; 0 where none waits, or nobody knows.
    void SetScreenRate(double rate) { _screenRate = rate; }
    /// The next frame does not begin before.
    double Due() const { return _due; }
    /// A frame begins. Answers the time that passes in it.
    double Begin(double now);

private:
    double _screenRate = 0;
    double _last, _due;
    /// Time that has passed and was not yet given to a frame.
    double _owed = 0;
};

} // namespace tarnwick
