#pragma once
#include "engine/describe/Asset.h"
#include "engine/describe/Value.h"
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

/// The game's data, by path without extension: "robots/Player". Loaded once and shared. What is missing reads as none,
/// not as an error: callers try a second path. What is there but broken is logged, and reads as none too.
class Resources
{
public:
    explicit Resources(App& app) : _app(app) {}

    /// Folders that hold data; the first that has a file wins.
    std::vector<std::filesystem::path> Folders;

    /// The file's own path for "scenes/Logo.scene", or nothing.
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

private:
    friend class TreeReader;
    struct Loader
    {
        std::vector<std::string> Extensions;
        std::function<std::shared_ptr<Asset>(App&, const std::filesystem::path&)> Load;
    };
    App& _app;
    std::map<TypeKey, Loader> _loaders;
    std::map<std::pair<TypeKey, std::string>, std::shared_ptr<Asset>> _assets;
    std::map<std::string, Object*> _templates;
    std::vector<std::string> _reading; // templates being read, against cycles
};

} // namespace tarnwick
