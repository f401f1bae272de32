#include "engine/world/Resources.h"
#include "engine/base/Files.h"
#include "engine/world/TemplateListener.h"
#include "engine/world/TreeReader.h"

namespace tarnwick
{

void TemplateQueue::collect(const Node& node)
{
    if (const std::string& text = node.Text(); text.starts_with('@'))
        _paths.push_back(text.substr(1, text.find('#') - 1));
    if (const Node* path = node.Find("template"); path && path->Is(Node::Kind::Text))
        _paths.push_back(path->Text());
    if (const Node* swap = node.Find("swap"); swap && swap->Items().size() == 2)
        _paths.push_back(swap->Items()[1].Text());
    for (const Node& item : node.Items())
        collect(item);
    for (const Node::Member& member : node.Members())
        collect(member.second);
}

void TemplateQueue::Advance(App& app)
{
    const double until = app.Time.RealNow() + 1.0 / 120;
    do
        app.Resources.Template(_paths[_next++]);
    while (!IsEmpty() && app.Time.RealNow() < until && app.Time.FixedFrame == 0);
}

std::filesystem::path Resources::FileOf(const std::string& name) const
{
    for (const std::filesystem::path& folder : Folders)
        if (auto file = Files::Within(folder.string(), name); file && Files::FileExists(*file))
            return *file;
    return {};
}

std::optional<std::string> Resources::Text(const std::string& path, const char* extension) const
{
    std::filesystem::path file = FileOf(path + extension);
    if (file.empty())
        return {};
    return Files::ReadText(file.string());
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

std::shared_ptr<void> Resources::readRecord(const TypeInfo& kind, const std::filesystem::path& file)
{
    const Node tree = ParseJson(Files::ReadText(file.string()), file.string());
    TreeReader reader(_app, file.string());
    const TypeInfo& type = TypeNamedIn(reader, tree, kind);
    if (!type.Make)
        reader.Fail(tree, type.Name + " cannot be created from data");
    std::shared_ptr<void> record(type.Make(), type.Delete);
    reader.ReadAlone(type, tree, record.get());
    return {record, type.Cast(record.get(), kind)};
}

const Resources::Unfinished* Resources::unfinished(const std::string& path) const
{
    auto found =
        std::find_if(_reading.begin(), _reading.end(), [&](const Unfinished& one) { return one.Path == path; });
    return found == _reading.end() ? nullptr : &*found;
}

Object* Resources::Template(const std::string& path)
{
    if (auto known = _templates.find(path); known != _templates.end())
        return known->second;
    if (unfinished(path)) // requested by code that runs while the template is being read
    {
        _app.Log.Error("the template '" + path + "' contains itself");
        return nullptr;
    }
    std::string file = path + ".template";
    auto text = Text(path, ".template");
    if (!text)
        return nullptr;
    _reading.push_back({path});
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
        _app.Kept<TemplateListener>().Hear(path, *root);
    }
    return _templates[path] = root;
}

std::shared_ptr<const TemplateLoad> Resources::TemplateInBackground(const std::string& path, Callback<Object*> whenDone)
{
    auto load = std::make_shared<TemplateLoad>();
    load->_path = path;
    load->_whenDone = std::move(whenDone);
    try
    {
        if (auto text = _templates.contains(path) ? std::nullopt : Text(path, ".template"))
            load->_needs = TemplateQueue(ParseJson(*text));
    }
    catch (const DataError&) // reported when the template itself is read
    {
    }
    return _loads.emplace_back(std::move(load));
}

void Resources::AdvanceLoads()
{
    if (_loads.empty())
        return;
    if (TemplateQueue& needs = _loads.front()->_needs; !needs.IsEmpty())
        return needs.Advance(_app);
    std::shared_ptr<TemplateLoad> load = _loads.front();
    _loads.erase(_loads.begin());
    load->_result = Template(load->_path);
    load->_isDone = true;
    _app.Guard("Resources", "completion", [&] { std::exchange(load->_whenDone, {})(load->_result); });
}

} // namespace tarnwick
