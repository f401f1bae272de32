/*
 * Keeps the running tweens and advances them once per call of Advance. Start, Stop and StopAll may
 * be called from callbacks in the middle of that, so stopped tweens are only marked and are erased
 * at the end. Each tween waits for its delay, creates its Way, and then calls Go until its time is
 * up.
 */
#include "engine/animation/Tweens.h"

namespace tarnwick
{

void Tweens::Start(Object& owner, std::string_view kind, const TweenSettings& settings,
                   std::function<Way(Object&)> begin, Callback<> done)
{
    Stop(owner, kind);
    auto tween = std::make_unique<Running>();
    tween->Owner = owner;
    tween->Kind = kind;
    tween->Settings = settings;
    tween->Begin = std::move(begin);
    tween->Done = std::move(done);
    _running.push_back(std::move(tween));
}

void Tweens::Stop(const Object& owner, std::string_view kind)
{
    for (auto& tween : _running)
        if (tween->Owner == &owner && tween->Kind == kind)
        {
            // Must come before the mark, because undo skips tweens that are over.
            undo(*tween);
            tween->IsOver = true;
        }
}

void Tweens::StopAll(const Object& owner)
{
    for (auto& tween : _running)
        if (tween->Owner == &owner)
        {
            undo(*tween);
            tween->IsOver = true;
        }
}

void Tweens::Advance(const Clocks& time)
{
    // This includes inactive objects, which therefore rest at their unshaken place.
    for (auto& tween : _running)
        undo(*tween);
    const size_t count = _running.size(); // tweens started by callbacks begin in the next frame
    for (bool shakes : {false, true})
        for (size_t i = 0; i < count; ++i)
        {
            // The reference survives a Start from a callback: the vector may grow, but each tween
            // stays where it was allocated.
            Running& tween = *_running[i];
            if (tween.IsOver || !tween.Owner || !tween.Owner->IsActive() || (tween.Kind == Shake) != shakes)
                continue;
            try
            {
                advance(tween, time);
            }
            catch (...)
            {
                tween.IsOver = true;
                detail::LogFailure();
            }
        }
    std::erase_if(_running, [](const auto& tween) { return tween->IsOver || !tween->Owner; });
}

void Tweens::undo(Running& tween)
{
    if (tween.Path.Undo && tween.Owner && !tween.IsOver)
        tween.Path.Undo();
}

void Tweens::advance(Running& tween, const Clocks& time)
{
    TweenSettings& settings = tween.Settings;
    tween.Passed += settings.IgnoresTimeScale ? time.UnscaledDelta : time.Delta;
    double passed = tween.Passed - std::max(settings.Delay, 0.0f);
    if (passed < 0)
        return;
    if (!tween.Path.Go)
    {
        tween.Path = tween.Begin(*tween.Owner);
        if (settings.Speed > 0)
            settings.Time = tween.Path.Length / settings.Speed;
    }
    // A Time of 0 ends here at once, so the division below is not reached with it.
    bool ends = passed >= settings.Time;
    tween.Path.Go(EaseAt(settings.Ease, ends ? 1 : static_cast<float>(passed / settings.Time)));
    // Go may have run a callback that stopped this tween or destroyed its owner; then Done must
    // not be called.
    if (!ends || tween.IsOver || !tween.Owner)
        return;
    tween.IsOver = true; // before the callback, which may start another tween of this kind
    tween.Done();
}

} // namespace tarnwick
