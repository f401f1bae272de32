#include "engine/world/Resources.h"
#include "engine/world/TreeReader.h"
#include <fstream>
#include <sstream>

namespace tarnwick
{

std::filesystem::path Resources::FileOf(const std::string& name) const
{
    std::error_code error;
    for (const std::filesystem::path& folder : Folders)
        if (std::filesystem::path file = folder / name; std::filesystem::is_regular_file(file, error))
            return file;
    return {};
}

std::optional<std::string> Resources::Text(const std::string& path, const char* extension) const
{
    std::filesystem::path file = FileOf(path + extension);
    if (file.empty())
        return {};
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream text;
    text << stream.rdbuf();
    return std::move(text).str();
}

std::vector<std::string> Resources::List(const std::string& folder, const char* extension) const
{
    std::vector<std::string> all;
    std::error_code error;
    for (const std::filesystem::path& root : Folders)
        for (const auto& entry : std::filesystem::directory_iterator(root / folder, error))
            if (entry.path().extension() == extension)
                all.push_back(folder + "/" + entry.path().stem().string());
    std::sort(all.begin(), all.end());
    all.erase(std::unique(all.begin(), all.end()), all.end());
    return all;
}

std::shared_ptr<Asset> Resources::Load(TypeKey kind, const std::string& path)
{
    auto [place, isNew] = _assets.try_emplace({kind, path});
    if (!isNew)
        return place->second;
    auto loader = _loaders.find(kind);
    if (loader == _loaders.end())
        return nullptr;
    for (const std::string& extension : loader->second.Extensions)
        if (std::filesystem::path file = FileOf(path + extension); !file.empty())
        {
            try
            {
                std::shared_ptr<Asset> asset = loader->second.Load(_app, file);
                if (asset)
                    asset->Path = path;
                return _assets[{kind, path}] = asset;
            }
            catch (...)
            {
                _app.LogFailure();
                return nullptr;
            }
        }
    return nullptr;
}

Object* Resources::Template(const std::string& path)
{
    if (auto known = _templates.find(path); known != _templates.end())
        return known->second;
    if (std::find(_reading.begin(), _reading.end(), path) != _reading.end())
    {
        _app.Log.Error("the template '" + path + "' holds itself");
        return nullptr;
    }
    std::string file = path + ".template";
    auto text = Text(path, ".template");
    if (!text)
        return nullptr;
    _reading.push_back(path);
    Object* root = nullptr;
    try
    {
        root = TreeReader(_app, file).ReadTemplate(ParseJson(*text, file));
    }
    catch (const std::exception& error)
    {
        _app.Log.Error(error.what());
    }
    _reading.pop_back();
    if (root)
    {
        if (root->Name.empty())
            root->Name = path.substr(path.rfind('/') + 1);
        _app.World.KeepTemplate(*root);
    }
    return _templates[path] = root;
}

} // namespace tarnwick
