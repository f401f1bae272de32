#include "engine/app/Engine.h"
#include "engine/animation/Animation.h"
#include "engine/animation/AnimationTypes.h"
#include "engine/app/FramePacer.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioTypes.h"
#include "engine/input/Input.h"
#include "engine/input/InputTypes.h"
#include "engine/input/Window.h"
#include "engine/keyring/Keyring.h"
#include "engine/navigation/NavigationTypes.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsTypes.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Renderer.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTypes.h"
#include "engine/ui/Interface.h"
#include "engine/ui/UiTypes.h"
#include "engine/web/Web.h"
#include <thread>
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace tarnwick
{

// The build writes these two; see CMakeLists.txt.
const char* WrittenData();
const char* BakedData();

std::vector<std::filesystem::path> DataFolders() { return {WrittenData(), BakedData()}; }

void AddEngine(App& app, const EngineOptions& options)
{
    App::Entered here(app);
#ifdef __GLIBC__
    // Levels and pictures, and most of all a software rasteriser, ask for megabytes and soon return them. Getting them
    // anew from the system each time would cost more than what is done with them.
    mallopt(M_TRIM_THRESHOLD, 512 << 20);
    mallopt(M_TOP_PAD, 64 << 20);
    mallopt(M_MMAP_THRESHOLD, 64 << 20);
    mallopt(M_ARENA_MAX, 1); // what one thread has returned, another one may use
#endif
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
    app.Add<Web>();
    app.Add<Keyring>();
    AddPhysicsTypes(app.Types);
    app.Add<Physics>();
    AddNavigationTypes(app.Types);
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
            app.Add<Renderer>(
                app, RendererSettings{window->NativeHandle(), window->Width(), window->Height(), options.Mobile});
        }
        catch (const std::exception& error)
        {
            app.Log.Warning(std::string("The game runs without a picture: ") + error.what());
        }
    }
}

void RunLoop(App& app)
{
    using Seconds = std::chrono::duration<double>;
    const auto now = [start = std::chrono::steady_clock::now()]
    { return Seconds(std::chrono::steady_clock::now() - start).count(); };
    const Window* window = app.Find<Window>();
    Renderer* renderer = app.Find<Renderer>();
    FramePacer pacer(now());
    while (!app.Quits())
    {
        const bool waits = window && renderer && window->VSync > 0;
        pacer.SetScreenRate(waits ? static_cast<double>(window->RefreshRate()) / window->VSync : 0);
        if (renderer)
            renderer->Present(pacer.Due() - now());
        std::this_thread::sleep_for(Seconds(pacer.Due() - now()));
        app.Frame(pacer.Begin(now()));
    }
}

} // namespace tarnwick
