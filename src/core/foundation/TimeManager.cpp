/*
 * Derives the clock's scale from the stored base scale, slow motion, pause and pause override. The
 * setters store their value and then call apply, which works out the result afresh, so a pause and
 * a slow motion can overlap. OnFrame ends a slow motion when its time is up.
 */
#include "core/foundation/TimeManager.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GameRules.h"
#include "core/foundation/GlobalEventManager.h"

namespace tarnwick
{

void TimeManager::Describe(TypeOf<TimeManager>& type)
{
    type.Field("PausedTimeScale", &TimeManager::PausedTimeScale).AtLeast(0);
}

void TimeManager::OnCreated()
{
    Singleton::OnCreated();
    apply();
}

void TimeManager::apply()
{
    if (const GameRules* rules = Above<GameRules>(); rules && !rules->TimeScaleChangesAllowed())
        return;
    constexpr float slowEnoughForAPause = 0.1f;
    float& scale = Time().Scale;
    // With a base of 2 and a slow motion of 0.5 the clock runs at 1. If the game is paused during
    // a slow motion of 0.05, no branch applies, and the clock keeps its scale until
    // RestoreTimeScale calls apply again.
    if (!_isGamePaused)
        scale = _hasDistortedTimeScale ? _distortedTimeScale * _baseTimeScale : _baseTimeScale;
    else if (_pausedOverrideTimeScale > 0)
        scale = _pausedOverrideTimeScale;
    else if (!_hasDistortedTimeScale || _distortedTimeScale > slowEnoughForAPause)
        scale = PausedTimeScale;
}

void TimeManager::SetTimeScaleForSeconds(float timeScale, float waitBeforeRestore)
{
    _distortedTimeScale = timeScale;
    _hasDistortedTimeScale = true;
    _timeUntilTimescaleRestored = waitBeforeRestore;
    apply();
}

void TimeManager::RestoreTimeScale()
{
    _hasDistortedTimeScale = false;
    apply();
}

void TimeManager::SetBaseTimeScale(float baseTimeScale)
{
    _baseTimeScale = baseTimeScale;
    apply();
}

void TimeManager::OnGamePaused()
{
    // An override left from an earlier pause would keep the game running through this one.
    _pausedOverrideTimeScale = -1;
    _isGamePaused = true;
    apply();
    DispatchEvent(GlobalEvents::GamePaused);
}

void TimeManager::OnGameUnPaused()
{
    if (ErrorManager* errors = ErrorManager::Instance(); errors && errors->HasCrashed())
        return;
    _isGamePaused = false;
    apply();
    DispatchEvent(GlobalEvents::GameUnpaused);
}

void TimeManager::SetOverridePausedTimeScale(float value)
{
    _pausedOverrideTimeScale = value;
    apply();
}

int TimeManager::GetTavrinServerFrame()
{
    const Clocks& clocks = Time();
    return clocks.InSession ? clocks.ServerFrame : static_cast<int>(clocks.FrameCount);
}

void TimeManager::OnFrame()
{
    // The stored time moves on even without slow motion; otherwise the idle time before a later
    // one would count against it.
    double now = Time().RealNow(), passed = now - std::exchange(_lastRealTimeSinceStartup, now);
    if (_hasDistortedTimeScale && (_timeUntilTimescaleRestored -= passed) <= 0)
        RestoreTimeScale();
}

} // namespace tarnwick
