#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Decides how fast game time runs: a base scale, short bursts of slow motion, and the pause above both. In games with
/// other players it keeps account of all that and leaves the clock alone.
class TimeManager : public Singleton<TimeManager>
{
public:
    /// The scale in pause; need not be 0.
    float PausedTimeScale = 0;

    static void Describe(TypeOf<TimeManager>& type);
    /// Time runs as usual again, whatever stopped it in the scene before.
    void OnCreated() override;

    /// Slow motion: this times the base scale, for so many real seconds. Replaces the one that is running.
    void SetTimeScaleForSeconds(float timeScale, float waitBeforeRestore);
    void RestoreTimeScale();
    /// What holds when nothing else does.
    void SetBaseTimeScale(float baseTimeScale);
    float GetBaseTimeScale() const { return _baseTimeScale; }
    bool HasModifiedBaseTimeScale() const { return _baseTimeScale != 1; }

    void OnGamePaused();
    /// An error that has stopped the game keeps it stopped.
    void OnGameUnPaused();
    /// False also while photo mode lets a paused game run slowly.
    bool IsGamePaused() const { return _isGamePaused && _pausedOverrideTimeScale <= 0; }
    /// While paused, a scale above 0 lets the game run all the same.
    void SetOverridePausedTimeScale(float value);
    void RestoreOverridePausedTimeScale() { SetOverridePausedTimeScale(-1); }

    /// The clock that all players of a session share; without a session the game's own.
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
