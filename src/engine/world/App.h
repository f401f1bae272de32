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

/// Settings that an App needs at construction.
struct AppSettings
{
    /// Folders with the game's data; see Resources::Folders.
    std::vector<std::filesystem::path> Data;
    /// Folder for saves and preferences. Created when something is first written.
    std::string Saves = "saves";
    /// Without a seed, random numbers differ at each start.
    std::optional<uint64_t> Seed;
    /// Command-line values by name: "--level 3" is stored as "level" → "3".
    std::map<std::string, std::string> Arguments;
    /// The arguments as they were given, without the program's name.
    std::vector<std::string> CommandLine;
    /// True for tools that bake templates: their App edits instead of playing.
    bool IsEditing = false;
    bool IsQuiet = false;
};

/// One running game. All state belongs to it, so one process can run several: for example, a server and two clients in
/// a test.
class App
{
public:
    explicit App(AppSettings settings = {});
    virtual ~App();
    App(const App&) = delete;

    /// The App that this thread is stepping or setting up. Throws if there is none.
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

    /// Returns an object that outlives every scene load. It is created on first use and deleted with the App.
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
    /// Null if this App has no such system: an App without a window has no renderer.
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
        throw MissingReference("this App does not have the requested system");
    }

    /// Runs one frame, `seconds` of real time after the last one.
    void Frame(double seconds);
    /// Writes preferences and saves to disk. Called at the end, and whenever the system may kill the program without
    /// notice.
    void FlushSaves();
    /// The same, but the game does not wait for the disk.
    void FlushSavesSoon();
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
    /// Runs `call` under that name in the trail. If it throws, logs the exception and returns false.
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
    void writePreferences();
    template <class F>
    void each(F call);

    std::vector<Entry> _systems;
    std::unordered_map<TypeKey, std::shared_ptr<void>> _kept;
    double _untilTick = 0;
    bool _quits = false;
};

/// The clocks, random numbers and log of the current App.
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
    _loaders[KeyOf<T>()] = {{".asset"},
                            [](App& app, const std::filesystem::path& file) -> std::shared_ptr<Asset>
                            { return std::static_pointer_cast<T>(app.Resources.readRecord(app.Types.Of<T>(), file)); },
                            true};
}

template <class T>
T& Object::Add()
{
    return static_cast<T&>(Add(App::Current().Types.Of<T>()));
}

} // namespace tarnwick
