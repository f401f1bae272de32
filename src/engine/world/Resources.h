#pragma once
#include "engine/describe/Asset.h"
#include "engine/describe/Value.h"
#include "engine/world/Callback.h"
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarnwick
{

class App;
class Object;
class Resources;

/// Templates to read in the background, a few files per frame. A template can need dozens of others, which together
/// would take longer than a frame, so it is read after them.
class TemplateQueue
{
public:
    TemplateQueue() = default;
    /// Reads what a file refers to.
    explicit TemplateQueue(const Node& tree);
    void Add(std::string path) { _paths.push_back(std::move(path)); }
    bool IsEmpty() const { return _next == _paths.size(); }
    float Progress() const { return IsEmpty() ? 1 : static_cast<float>(_next) / static_cast<float>(_paths.size()); }
    /// Reads one file, and then more until this much time has passed.
    void Advance(App& app, double seconds = 1.0 / 120);

private:
    struct Begun
    {
        std::string Path;
        /// True if everything that it needs has been added above it.
        bool HasNeeds = false;
    };
    /// Returns false if there was nothing to read yet.
    bool readOne(Resources& resources);

    std::vector<std::string> _paths;
    size_t _next = 0;
    /// The next template, and above it what is read before it.
    std::vector<Begun> _begun;
};

/// A template being read in the background.
class TemplateLoad
{
public:
    /// 0..1.
    float Progress() const { return _isDone ? 1.0f : 0.9f * _needs.Progress(); }
    bool IsDone() const { return _isDone; }
    /// Null until the load is done, or if the template is missing or broken.
    Object* Result() const { return _result; }

private:
    friend class Resources;
    std::string _path;
    TemplateQueue _needs;
    Callback<Object*> _whenDone;
    Object* _result = nullptr;
    bool _isDone = false;
};

/// The game's data, by path without extension: "robots/Player". Loaded once and shared. A missing file gives null
/// instead of an error, so that callers can try a second path. A broken file is logged and gives null too.
class Resources
{
public:
    explicit Resources(App& app) : _app(app) {}

    /// Data folders. If several have a file, the first one wins.
    std::vector<std::filesystem::path> Folders;

    /// The path on disk of a file such as "scenes/Logo.scene", or an empty path if there is none. Names can come from
    /// levels, so a name that leads out of the folders is rejected.
    std::filesystem::path FileOf(const std::string& name) const;
    std::optional<std::string> Text(const std::string& path, const char* extension = ".txt") const;
    /// All files with this extension in one folder, as paths for Load, sorted by name.
    std::vector<std::string> List(const std::string& folder, const char* extension) const;

    /// Registers how assets of a kind are read from a file.
    template <class T>
    void AddLoader(std::vector<std::string> extensions,
                   std::function<std::shared_ptr<T>(App&, const std::filesystem::path&)> load)
    {
        _loaders[KeyOf<T>()] = {std::move(extensions),
                                [load](App& app, const std::filesystem::path& file) -> std::shared_ptr<Asset>
                                { return load(app, file); }};
    }
    /// Registers assets that are described records, each in a file "….asset": { "$type": "a derived class", fields }.
    /// "$type" is optional, and the fields are read like those of a component.
    template <class T>
    void AddRecords();
    template <class T>
    std::shared_ptr<T> Load(const std::string& path)
    {
        return std::static_pointer_cast<T>(Load(KeyOf<T>(), path));
    }
    std::shared_ptr<Asset> Load(TypeKey kind, const std::string& path);

    /// The root of a template's tree, or null. It is never active: copy it with World::Instantiate, or only read its
    /// fields.
    Object* Template(const std::string& path);
    /// A component on a template's root, or null.
    template <class T>
    T* Template(const std::string& path);
    /// The same as Template, but loads while the game keeps running. Poll the result or pass a callback. The load never
    /// finishes inside this call.
    std::shared_ptr<const TemplateLoad> TemplateInBackground(const std::string& path, Callback<Object*> whenDone = {});

    /// Called by App::Frame.
    void AdvanceLoads();

    // Called by World between two scenes, so that no scene has to carry what only earlier ones needed.
    void ForgetTemplates();
    /// Frees the templates that the new scene was only built from, and the assets that nobody uses any more.
    void ForgetUnused();

private:
    friend class TemplateQueue;
    friend class TreeReader;
    struct Loader
    {
        std::vector<std::string> Extensions;
        std::function<std::shared_ptr<Asset>(App&, const std::filesystem::path&)> Load;
        /// Records outlive scenes, together with the templates that they refer to.
        bool ReadsRecords = false;
    };
    /// A template whose file is being read. Its root is set once all nodes exist, before references are filled in.
    struct Unfinished
    {
        std::string Path;
        Object* Root = nullptr;
        bool IsOnlyCopied = false;
    };
    struct Known
    {
        Object* Root = nullptr;
        /// True if it has only been copied into a scene, so nothing refers to it.
        bool IsOnlyCopied = false;
    };
    Unfinished* unfinished(const std::string& path);
    /// The same as Template, for a reader that only copies the tree.
    Object* base(const std::string& path);
    Object* known(const std::string& path, bool onlyCopied);
    /// Reads a record and returns it cast to `kind`.
    std::shared_ptr<void> readRecord(const TypeInfo& kind, const std::filesystem::path& file);

    App& _app;
    std::map<TypeKey, Loader> _loaders;
    std::map<std::pair<TypeKey, std::string>, std::shared_ptr<Asset>> _assets;
    std::map<std::string, Known> _templates;
    std::vector<Unfinished> _reading;
    std::vector<std::shared_ptr<TemplateLoad>> _loads;
};

} // namespace tarnwick
