#include "engine/app/Engine.h"
#include "engine/animation/Animation.h"
#include "engine/animation/AnimationTypes.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioTypes.h"
#include "engine/input/Input.h"
#include "engine/input/InputTypes.h"
#include "engine/input/Window.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsTypes.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Renderer.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTypes.h"
#include "engine/ui/Interface.h"
#include "engine/ui/UiTypes.h"
#include <thread>

namespace tarnwick
{

std::vector<std::filesystem::path> DataFolders() { return {TARNWICK_DATA, TARNWICK_BAKED}; }

void AddEngine(App& app, const EngineOptions& options)
{
    App::Entered here(app);
    AddRenderTypes(app.Types);
    AddRenderLoaders(app);
    if (options.Window)
    {
        try
        {
            app.Add<Window>(options.Title, options.Width, options.Height);
        }
        catch (const std::exception& error)
        {
            app.Log.Warning(std::string("The game runs without a picture: ") + error.what());
        }
    }
    AddInputTypes(app.Types);
    app.Add<Input>();
    AddSessionTypes(app.Types);
    app.Add<Session>();
    AddPhysicsTypes(app.Types);
    app.Add<Physics>();
    AddAnimationTypes(app.Types);
    app.Add<Animation>(app);
    AddUiTypes(app.Types);
    AddUiLoaders(app);
    app.Add<Interface>(app);
    AddAudioTypes(app.Types);
    Audio& audio = app.Add<Audio>(options.Sound);
    if (Window* window = app.Find<Window>())
    {
        window->Suspended.Add(&audio, &Audio::Suspend);
        window->Resumed.Add(&audio, &Audio::Resume);
        // A phone may end a program that sleeps without another word.
        for (Signal<>* leaving : {&window->FocusLost, &window->Suspended})
            leaving->Add([&app] { app.FlushSaves(); });
        try
        {
            app.Add<Renderer>(app, RendererSettings{window->NativeHandle(), window->Width(), window->Height()});
        }
        catch (const std::exception& error)
        {
            app.Log.Warning(std::string("The game runs without a picture: ") + error.what());
        }
    }
}

void RunLoop(App& app)
{
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::nanoseconds target(1'000'000'000 / 60);
    Clock::time_point last = Clock::now(), due = last;
    while (!app.Quits())
    {
        // Sleeping keeps phones cool. Each frame is due a sixtieth after the last one was due, not after it began:
        // sleep always lasts a little longer than asked, and that would add up to a missed picture every few seconds.
        std::this_thread::sleep_until(due);
        Clock::time_point now = Clock::now();
        due = std::max(due + target, now + target / 2);
        // A phone that slept for an hour did not play for an hour.
        double passed = std::min(1.0, std::chrono::duration<double>(now - last).count());
        last = now;
        app.Frame(passed);
    }
}

} // namespace tarnwick
