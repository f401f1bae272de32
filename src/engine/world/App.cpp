#include "engine/world/App.h"
#include "engine/base/Files.h"
#include "engine/base/Worker.h"
#include "engine/world/FramePace.h"
#include <random>

namespace tarnwick
{

namespace
{
thread_local App::Entered* innermost = nullptr;
} // namespace

App::Entered::Entered(App& app) : _app(app), _before(std::exchange(innermost, this)) {}
App::Entered::~Entered()
{
    // Usually this is the innermost, but the Apps of two tests may end in any order.
    for (Entered** link = &innermost; *link; link = &(*link)->_before)
        if (*link == this)
        {
            *link = _before;
            return;
        }
}

App& App::Current()
{
    if (!innermost)
        throw std::logic_error("no App is running on this thread");
    return innermost->_app;
}

App* App::CurrentIfAny() { return innermost ? &innermost->_app : nullptr; }

App::App(AppSettings settings)
    : Settings(std::move(settings)), Chance(Settings.Seed.value_or(std::random_device()())),
      Preferences(Settings.Saves + "/preferences"), Resources(*this), World(*this)
{
    Entered here(*this);
    Log.Echo = !Settings.IsQuiet;
    Log.Trail = [this]
    {
        std::string text;
        for (size_t i = Trail.size(); i-- > 0;)
            text.append(Trail[i].Type).append(".").append(Trail[i].Callback).append(i ? "\n" : "");
        return text;
    };
    Resources.Folders = Settings.Data;
    Layers.Load(*this);
}

App::~App()
{
    // Objects that are destroyed here may still use any part of the App that is destroyed later.
    Entered here(*this);
    World.Clear();
    Routines.Clear();
    while (!_systems.empty()) // in reverse order of adding
        _systems.pop_back();
    World.ClearTemplates();
    FlushSaves();
    auto last = std::move(_kept);
}

void* App::kept(TypeKey key, void* (*make)(), void (*end)(void*))
{
    std::shared_ptr<void>& one = _kept[key];
    if (!one)
        one.reset(make(), end);
    return one.get();
}

void App::FlushSaves()
{
    writePreferences();
    Files::Flush(Settings.Saves);
}

void App::FlushSavesSoon()
{
    writePreferences();
    Worker::Helper().DoSoon([folder = Settings.Saves] { Files::Flush(folder); });
}

void App::writePreferences()
{
    try
    {
        Preferences.Flush();
    }
    catch (const std::exception& error)
    {
        Log.Warning(error.what());
    }
}

void App::LogFailure()
{
    try
    {
        throw;
    }
    catch (const std::exception& error)
    {
        Log.Write(LogKind::Exception, error.what());
    }
    catch (...)
    {
        Log.Write(LogKind::Exception, "something other than a std::exception was thrown");
    }
}

void detail::LogFailure() { App::Current().LogFailure(); }

template <class F>
void App::each(F call)
{
    for (size_t i = 0; i < _systems.size(); ++i)
    {
        try
        {
            call(*_systems[i].Owned);
        }
        catch (...)
        {
            LogFailure();
        }
    }
}

void App::SceneGone()
{
    each([](System& system) { system.OnSceneGone(); });
}

void App::tick()
{
    World.RunStarts();
    Time.InStep = true;
    ++Time.TickCount;
    ++Time.ServerFrame;
    each([](System& system) { system.OnReceive(); });
    World.RunSteps(World::Step::Physics);
    each([](System& system) { system.OnSimulate(); });
    each([](System& system) { system.OnTickAnimators(); });
    each([](System& system) { system.OnSolve(); });
    each([](System& system) { system.OnReport(); });
    Routines.RunDue(Wait::Kind::PhysicsStep);
    each([](System& system) { system.OnTickEnd(); });
    Time.InStep = false;
}

void App::Frame(double seconds)
{
    Entered here(*this);
    if (Time.FixedFrame > 0)
        seconds = Time.FixedFrame;
    ++Time.FrameCount;
    Time.UnscaledDelta = static_cast<float>(seconds);
    Time.UnscaledNow += seconds;
    Time.Settle();
    _untilTick += seconds * Time.Scale;
    double dropped = 0;
    // Sixty frames of 1/60 s must give sixty ticks, whatever the rounding errors.
    const double almostAStep = Time.Step * 0.9999;
    FramePace& pace = Kept<FramePace>();
    if (double most = pace.MostTicks(seconds) * static_cast<double>(Time.Step); _untilTick >= most + almostAStep)
    {
        dropped = _untilTick - most;
        _untilTick = most;
    }
    double passed = std::max(0.0, seconds * Time.Scale - dropped);
    Time.Delta = static_cast<float>(passed);
    Time.Now += passed;

    const int ticks = static_cast<int>((_untilTick + Time.Step - almostAStep) / Time.Step);
    pace.TicksLeft = ticks;
    each([](System& system) { system.OnInput(); });
    World.RunStarts();
    // Before the ticks; otherwise a touch would wait a whole frame for the next one.
    each([](System& system) { system.OnPointer(); });
    const double began = Time.RealNow();
    for (; pace.TicksLeft > 0; --pace.TicksLeft)
    {
        _untilTick = std::max(0.0, _untilTick - Time.Step);
        tick();
    }
    pace.NoteTicks(ticks, Time.RealNow() - began);
    Time.Blend = static_cast<float>(std::clamp(_untilTick / Time.Step, 0.0, 1.0));
    each([](System& system) { system.OnAnswers(); });
    Resources.AdvanceLoads();
    World.RunStarts();
    World.RunPostStarts();
    World.RunSteps(World::Step::Frame);
    Routines.RunDue(Wait::Kind::NextFrame);
    each([](System& system) { system.OnAnimate(); });
    World.RunStarts();
    World.RunSteps(World::Step::LateFrame);
    each([](System& system) { system.OnDraw(); });
    World.DestroyDoomed();
    Routines.RunDue(Wait::Kind::EndOfFrame);
    World.DestroyDoomed();
    each([](System& system) { system.OnFrameEnd(); });
    World.AdvanceLoads();
    World.SwitchScene();
}

} // namespace tarnwick
