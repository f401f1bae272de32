#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Controls the speed of game time: a base scale, short bursts of slow motion, and the pause, which overrides both. In
/// multiplayer games it keeps track of all this, but does not change the clock.
class TimeManager : public Singleton<TimeManager>
{
public:
    /// The time scale while paused. Does not have to be 0.
    float PausedTimeScale = 0;

    static void Describe(TypeOf<TimeManager>& type);
    /// Resets time to normal speed, whatever the previous scene did to it.
    void OnCreated() override;

    /// Slow motion: multiplies the base scale by `timeScale` for `waitBeforeRestore` real seconds. Replaces any slow
    /// motion in progress.
    void SetTimeScaleForSeconds(float timeScale, float waitBeforeRestore);
    void RestoreTimeScale();
    /// The time scale when there is neither slow motion nor a pause.
    void SetBaseTimeScale(float baseTimeScale);
    float GetBaseTimeScale() const { return _baseTimeScale; }
    bool HasModifiedBaseTimeScale() const { return _baseTimeScale != 1; }

    void OnGamePaused();
    /// Does nothing if an error has stopped the game.
    void OnGameUnPaused();
    /// Also false while photo mode runs a paused game in slow motion.
    bool IsGamePaused() const { return _isGamePaused && _pausedOverrideTimeScale <= 0; }
    /// While the game is paused, a value above 0 makes it run at that scale anyway.
    void SetOverridePausedTimeScale(float value);
    void RestoreOverridePausedTimeScale() { SetOverridePausedTimeScale(-1); }

    /// The clock that all players of a session share. Without a session it is the game's own clock.
    static float GetTavrinServerTime() { return Time().ServerTime(); }
    static int GetTavrinServerFrame();

    void OnFrame() override;

private:
    void apply();

    float _baseTimeScale = 1;
    float _distortedTimeScale = 1;
    float _pausedOverrideTimeScale = -1;
    double _timeUntilTimescaleRestored = 0;
    double _lastRealTimeSinceStartup = 0;
    bool _hasDistortedTimeScale = false;
    bool _isGamePaused = false;
};

} // namespace tarnwick
