#pragma once
#include "engine/base/Log.h"
#include "engine/base/Preferences.h"
#include "engine/base/Random.h"
#include "engine/describe/Record.h"
#include "engine/world/Clocks.h"
#include "engine/world/Layers.h"
#include "engine/world/RefValue.h"
#include "engine/world/Resources.h"
#include "engine/world/Routine.h"
#include "engine/world/System.h"
#include "engine/world/World.h"
#include <filesystem>

namespace tarnwick
{

/// What an App has to know when it begins.
struct AppSettings
{
    /// Where the game's data lies; see Resources::Folders.
    std::vector<std::filesystem::path> Data;
    /// Where saves and preferences go; created when something is written.
    std::string Saves = "saves";
    /// Without one, chance is new at each start.
    std::optional<uint64_t> Seed;
    /// Command-line values by name: "--level 3" reads as "level" → "3".
    std::map<std::string, std::string> Arguments;
    /// The same as they were given, without the program's own name.
    std::vector<std::string> CommandLine;
    /// Tools that bake templates run in an App that is editing, not playing.
    bool IsEditing = false;
    bool IsQuiet = false;
};

/// One running game. Everything hangs on it, so that one process can hold several: a server and two clients in a test.
class App
{
public:
    explicit App(AppSettings settings = {});
    virtual ~App();
    App(const App&) = delete;

    /// The one this thread is stepping or setting up. Throws when there is none.
    static App& Current();
    static App* CurrentIfAny();

    const AppSettings Settings;
    tarnwick::Log Log;
    tarnwick::Types Types;
    Clocks Time;
    Random Chance;
    tarnwick::Preferences Preferences;
    tarnwick::Resources Resources;
    tarnwick::Layers Layers;
    tarnwick::Routines Routines;
    tarnwick::World World;

    /// What outlives every scene load: made at the first question, gone with the App.
    template <class T>
    T& Kept()
    {
        return *static_cast<T*>(kept(
            KeyOf<T>(), []() -> void* { return new T(); }, [](void* one) { delete static_cast<T*>(one); }));
    }

    /// Systems are called in the order in which they were added.
    template <class S, class... A>
    S& Add(A&&... arguments)
    {
        Entered here(*this);
        auto system = std::make_unique<S>(std::forward<A>(arguments)...);
        S& added = *system;
        _systems.push_back({KeyOf<S>(), std::move(system), &added});
        return added;
    }
    /// Null when this App has none: an App without a window has no renderer.
    template <class S>
    S* Find() const
    {
        for (const Entry& entry : _systems)
            if (entry.Key == KeyOf<S>())
                return static_cast<S*>(entry.As);
        return nullptr;
    }
    template <class S>
    S& Get() const
    {
        if (S* system = Find<S>())
            return *system;
        throw MissingReference("this App lacks the system that was asked for");
    }

    /// One frame after so many real seconds.
    void Frame(double seconds);
    /// Brings preferences and what was saved onto the disk: at the end, and when the program may be ended unasked.
    void FlushSaves();
    /// Ends the program after this frame.
    void Quit() { _quits = true; }
    bool Quits() const { return _quits; }

    /// Makes an App the current one while this lives.
    class Entered
    {
    public:
        explicit Entered(App& app);
        ~Entered();
        Entered(const Entered&) = delete;

    private:
        friend class App;
        App& _app;
        Entered* _before;
    };

    /// Called by World between two scenes.
    void SceneGone();

    /// The callbacks that are running, innermost last.
    struct Trace
    {
        std::string_view Type;
        const char* Callback;
    };
    std::vector<Trace> Trail;
    /// Runs `call` under that name in the trail. What it throws is logged, and the answer is false.
    template <class F>
    bool Guard(std::string_view type, const char* callback, F&& call)
    {
        bool succeeded = true;
        Trail.push_back({type, callback});
        try
        {
            call();
        }
        catch (...)
        {
            LogFailure();
            succeeded = false;
        }
        Trail.pop_back();
        return succeeded;
    }
    /// Logs the exception being handled.
    void LogFailure();

private:
    struct Entry
    {
        TypeKey Key;
        std::unique_ptr<System> Owned;
        void* As;
    };
    void* kept(TypeKey key, void* (*make)(), void (*end)(void*));
    void tick();
    template <class F>
    void each(F call);

    std::vector<Entry> _systems;
    std::unordered_map<TypeKey, std::shared_ptr<void>> _kept;
    double _untilTick = 0;
    bool _quits = false;
};

/// The clocks of the current App.
inline Clocks& Time() { return App::Current().Time; }
inline Random& Chance() { return App::Current().Chance; }
inline Log& TheLog() { return App::Current().Log; }

template <class F>
void World::Guard(Component& component, const char* callback, F&& call)
{
    _app.Guard(component.Type().Name, callback, call);
}

template <class T>
T* Resources::Template(const std::string& path)
{
    Object* root = Template(path);
    return root ? static_cast<T*>(root->Find<T>()) : nullptr;
}

template <class T>
void Resources::AddRecords()
{
    _loaders[KeyOf<T>()] = {{".asset"}, [](App& app, const std::filesystem::path& file) -> std::shared_ptr<Asset> {
                                return std::static_pointer_cast<T>(app.Resources.readRecord(app.Types.Of<T>(), file));
                            }};
}

template <class T>
T& Object::Add()
{
    return static_cast<T&>(Add(App::Current().Types.Of<T>()));
}

} // namespace tarnwick
