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

/// The templates that a file names. They are the long part of reading it, so loads in the background read them first, a
/// few in each frame.
class TemplateQueue
{
public:
    TemplateQueue() = default;
    explicit TemplateQueue(const Node& tree) { collect(tree); }
    bool IsEmpty() const { return _next == _paths.size(); }
    float Progress() const { return IsEmpty() ? 1 : static_cast<float>(_next) / static_cast<float>(_paths.size()); }
    /// Reads one, and more while half a frame is not over.
    void Advance(App& app);

private:
    void collect(const Node& node);

    std::vector<std::string> _paths;
    size_t _next = 0;
};

/// A template being read in the background.
class TemplateLoad
{
public:
    /// 0..1.
    float Progress() const { return _isDone ? 1.0f : 0.9f * _needs.Progress(); }
    bool IsDone() const { return _isDone; }
    /// Null until it is done, and for a template that is missing or broken.
    Object* Result() const { return _result; }

private:
    friend class Resources;
    std::string _path;
    TemplateQueue _needs;
    Callback<Object*> _whenDone;
    Object* _result = nullptr;
    bool _isDone = false;
};

/// The game's data, by path without extension: "robots/Player". Loaded once and shared. What is missing reads as none,
/// not as an error: callers try a second path. What is there but broken is logged, and reads as none too.
class Resources
{
public:
    explicit Resources(App& app) : _app(app) {}

    /// Folders that hold data; the first that has a file wins.
    std::vector<std::filesystem::path> Folders;

    /// The file's own path for "scenes/Logo.scene", or nothing. Names come from levels too: none leads out of the
    /// folders.
    std::filesystem::path FileOf(const std::string& name) const;
    std::optional<std::string> Text(const std::string& path, const char* extension = ".txt") const;
    /// Files of one folder and extension, as paths for Load, in order of name.
    std::vector<std::string> List(const std::string& folder, const char* extension) const;

    /// Says how assets of a kind are read from a file.
    template <class T>
    void AddLoader(std::vector<std::string> extensions,
                   std::function<std::shared_ptr<T>(App&, const std::filesystem::path&)> load)
    {
        _loaders[KeyOf<T>()] = {std::move(extensions),
                                [load](App& app, const std::filesystem::path& file) -> std::shared_ptr<Asset>
                                { return load(app, file); }};
    }
    /// Assets of this kind are described records, each in a file "….asset": { "$type": "a derived class", fields }. The
    /// type may be left out, and the fields are read as those of a component.
    template <class T>
    void AddRecords();
    template <class T>
    std::shared_ptr<T> Load(const std::string& path)
    {
        return std::static_pointer_cast<T>(Load(KeyOf<T>(), path));
    }
    std::shared_ptr<Asset> Load(TypeKey kind, const std::string& path);

    /// The root of a template's tree, or null. It is never active: copy it with World::Instantiate, or read its fields.
    Object* Template(const std::string& path);
    /// A component on a template's root, or null.
    template <class T>
    T* Template(const std::string& path);
    /// The same while the game goes on: ask the answer now and then, or be told. Never done inside this call.
    std::shared_ptr<const TemplateLoad> TemplateInBackground(const std::string& path, Callback<Object*> whenDone = {});

    /// Called by App's frame.
    void AdvanceLoads();

private:
    friend class TreeReader;
    struct Loader
    {
        std::vector<std::string> Extensions;
        std::function<std::shared_ptr<Asset>(App&, const std::filesystem::path&)> Load;
    };
    /// A template whose file is being read. It has its root once all nodes are there, before references are filled.
    struct Unfinished
    {
        std::string Path;
        Object* Root = nullptr;
    };
    const Unfinished* unfinished(const std::string& path) const;
    /// The part of the record that `kind` is.
    std::shared_ptr<void> readRecord(const TypeInfo& kind, const std::filesystem::path& file);

    App& _app;
    std::map<TypeKey, Loader> _loaders;
    std::map<std::pair<TypeKey, std::string>, std::shared_ptr<Asset>> _assets;
    std::map<std::string, Object*> _templates;
    std::vector<Unfinished> _reading;
    std::vector<std::shared_ptr<TemplateLoad>> _loads;
};

} // namespace tarnwick
