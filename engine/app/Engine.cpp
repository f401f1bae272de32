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
            leaving->Add([&app] { app.Preferences.Flush(); });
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
    constexpr double target = 1.0 / 60;
    using Clock = std::chrono::steady_clock;
    Clock::time_point last = Clock::now();
    while (!app.Quits())
    {
        // Sleeping to the target keeps phones cool; a display that waits for its own refresh makes this a matter of
        // microseconds.
        std::this_thread::sleep_until(
            last + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(target)));
        Clock::time_point now = Clock::now();
        // A phone that slept for an hour did not play for an hour.
        double passed = std::min(1.0, std::chrono::duration<double>(now - last).count());
        last = now;
        app.Frame(passed);
    }
}

} // namespace tarnwick
