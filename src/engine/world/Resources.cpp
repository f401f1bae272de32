/*
 * Finds assets and templates by path in a list of folders, reads them once and keeps the results
 * until a forget call drops them. Template and base both end in known, which stacks the templates
 * being read and notes whether each was wanted only for copying; ForgetUnused goes by that note.
 * TemplateQueue spreads the reading over several calls by handling what a template needs before
 * the template itself. AdvanceLoads works through such queues for the loads started by
 * TemplateInBackground, then fetches the finished template and runs the callback.
 */
#include "engine/world/Resources.h"
#include "engine/base/Files.h"
#include "engine/world/FramePace.h"
#include "engine/world/TemplateListener.h"
#include "engine/world/TreeReader.h"
#include <set>

namespace tarnwick
{

namespace
{
/// Appends the templates that a file names.
void collectPaths(const Node& node, std::vector<std::string>& paths)
{
    // "@effects/Dust#Smoke" has its '#' at 13, so 12 characters are taken: "effects/Dust". Without
    // a '#', the huge count is cut off at the end of the text.
    if (const std::string& text = node.Text(); text.starts_with('@'))
        paths.push_back(text.substr(1, text.find('#') - 1));
    if (const Node* path = node.Find("template"); path && path->Is(Node::Kind::Text))
        paths.push_back(path->Text());
    if (const Node* swap = node.Find("swap"); swap && swap->Items().size() == 2)
        paths.push_back(swap->Items()[1].Text());
    for (const Node& item : node.Items())
        collectPaths(item, paths);
    for (const Node::Member& member : node.Members())
        collectPaths(member.second, paths);
}

/// Removes entries of Resources::_templates, and returns their trees.
template <class Map, class Test>
std::vector<Object*> removed(Map& templates, const Test& isUnneeded)
{
    std::vector<Object*> roots;
    std::erase_if(templates,
                  [&](const auto& entry)
                  {
                      const bool goes = isUnneeded(entry);
                      // Entries without a tree, left by a failed read, are erased too but add
                      // nothing to the result.
                      if (goes && entry.second.Root)
                          roots.push_back(entry.second.Root);
                      return goes;
                  });
    return roots;
}
} // namespace

TemplateQueue::TemplateQueue(const Node& tree) { collectPaths(tree, _paths); }

void TemplateQueue::Advance(App& app, double seconds)
{
    // While FixedFrame is set, the clock stands still. Files are counted instead, and assets twice, since they are
    // larger.
    const int room = FramePace::LoadingRoom();
    const auto mostFiles = static_cast<size_t>(8 * room);
    const double until = app.Time.RealNow() + seconds * room;
    for (size_t files = 0; !IsEmpty();)
    {
        const size_t assets = app.Resources._assets.size();
        // The limit is checked after a step, so each call makes some progress even when there is
        // no time left. A template that brings in three new assets counts as 1 + 2 * 3 = 7 files.
        files += readOne(app.Resources);
        files += 2 * (app.Resources._assets.size() - assets);
        if (app.Time.FixedFrame > 0 ? files >= mostFiles : app.Time.RealNow() > until)
            return;
    }
    _paths.clear();
    _next = 0;
}

// Takes one step on the stack _begun. A template on top is first only scanned for its needs, which
// are pushed above it; when it is on top again, they have been dealt with and it is read. Returns
// whether a template was read or at least tried.
bool TemplateQueue::readOne(Resources& resources)
{
    if (_begun.empty())
        _begun.push_back({_paths[_next]});
    // A copy, because the entry is popped before the path is last used.
    const std::string path = _begun.back().Path;
    const bool isKnown = resources._templates.contains(path);
    if (!isKnown && !std::exchange(_begun.back().HasNeeds, true))
    {
        std::vector<std::string> needs;
        try
        {
            collectPaths(ParseJson(resources.Text(path, ".template").value_or("{}")), needs);
        }
        catch (const DataError&) // reported when the template itself is read
        {
        }
        // Skipping entries whose needs are already listed keeps templates that need each other
        // from being pushed forever. One that is merely waiting further down may be pushed again,
        // so that it is read first; its older entry is then found known and popped.
        for (std::string& need : needs)
            if (!resources._templates.contains(need) &&
                std::ranges::none_of(_begun, [&](const Begun& one) { return one.HasNeeds && one.Path == need; }))
                _begun.push_back({std::move(need)});
        return false;
    }
    _begun.pop_back();
    // Something left on the stack means that this one was read for another template, so it counts
    // as only copied. The last one is the queued path itself, and only then does the queue move
    // on.
    if (!_begun.empty())
        resources.base(path);
    else
    {
        resources.Template(path);
        ++_next;
    }
    return !isKnown;
}

std::filesystem::path Resources::FileOf(const std::string& name) const
{
    // The first folder that has the file wins, so earlier folders override later ones.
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
    // The null entry made here stays if loading fails, so later calls return null without trying
    // again. It also answers a request for the same asset made while its loader runs.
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
                // Looks the entry up again, so that nothing depends on the iterator staying valid
                // while the loader runs.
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
    // Owned before it is filled, so an exception while reading still deletes it.
    std::shared_ptr<void> record(type.Make(), type.Delete);
    reader.ReadAlone(type, tree, record.get());
    // Shares ownership with the record but points to its part of class kind, while the deleter
    // still gets the original pointer.
    return {record, type.Cast(record.get(), kind)};
}

Resources::Unfinished* Resources::unfinished(const std::string& path)
{
    auto found =
        std::find_if(_reading.begin(), _reading.end(), [&](const Unfinished& one) { return one.Path == path; });
    return found == _reading.end() ? nullptr : &*found;
}

Object* Resources::Template(const std::string& path) { return known(path, false); }

Object* Resources::base(const std::string& path)
{
    return known(path, _reading.empty() || _reading.back().IsOnlyCopied);
}

Object* Resources::known(const std::string& path, bool onlyCopied)
{
    if (auto known = _templates.find(path); known != _templates.end())
    {
        // Once cleared, the flag never returns: a template first read as a base and later
        // requested through Template survives ForgetUnused.
        known->second.IsOnlyCopied &= onlyCopied;
        return known->second.Root;
    }
    if (unfinished(path)) // requested by code that runs while the template is being read
    {
        _app.Log.Error("the template '" + path + "' contains itself");
        return nullptr;
    }
    std::string file = path + ".template";
    auto text = Text(path, ".template");
    if (!text)
        return nullptr;
    _reading.push_back({path, nullptr, onlyCopied});
    Object* root = nullptr;
    try
    {
        root = TreeReader(_app, file).ReadTemplate(ParseJson(*text, file));
    }
    catch (const std::exception& error)
    {
        _app.Log.Error(error.what());
    }
    // Nested reads have popped their own entries by now, so the last one is this template's.
    onlyCopied = _reading.back().IsOnlyCopied;
    _reading.pop_back();
    if (root)
    {
        if (root->Name.empty())
            root->Name = path.substr(path.rfind('/') + 1);
        _app.World.KeepTemplate(*root);
        _app.Kept<TemplateListener>().Hear(path, *root);
    }
    // A failed read is stored as null and not repeated, whereas a missing file returned earlier
    // and is looked for again next time.
    _templates[path] = {root, onlyCopied};
    return root;
}

void Resources::ForgetTemplates()
{
    // Records outlive scenes, and so must the templates that they refer to.
    std::set<std::string> needed;
    std::vector<std::string> paths;
    for (const auto& [key, asset] : _assets)
        if (const Loader& loader = _loaders[key.first]; asset && loader.ReadsRecords)
            collectPaths(ParseJson(Text(key.second, loader.Extensions[0].c_str()).value_or("{}")), paths);
    while (!paths.empty())
    {
        const std::string path = std::move(paths.back());
        paths.pop_back();
        // Following only paths that are new to the set ends the loop even if templates refer to
        // each other.
        if (needed.insert(path).second)
            collectPaths(ParseJson(Text(path, ".template").value_or("{}")), paths);
    }
    _app.World.FreeTemplates(removed(_templates, [&](const auto& entry) { return !needed.contains(entry.first); }));
}

void Resources::ForgetUnused()
{
    _app.World.FreeTemplates(removed(_templates, [](const auto& entry) { return entry.second.IsOnlyCopied; }));
    // Assets may hold others, which are then unused, too. Records may have changed since they were read.
    while (std::erase_if(_assets, [&](const auto& entry)
                         { return entry.second.use_count() == 1 && !_loaders[entry.first.first].ReadsRecords; }) > 0)
        continue;
}

std::shared_ptr<const TemplateLoad> Resources::TemplateInBackground(const std::string& path, Callback<Object*> whenDone)
{
    auto load = std::make_shared<TemplateLoad>();
    load->_path = path;
    load->_whenDone = std::move(whenDone);
    try
    {
        // A template that is already known or has no file gets no needs, but its callback still
        // waits for AdvanceLoads.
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
    // Most templates are small, or an earlier one has needed them, too.
    const int room = FramePace::LoadingRoom();
    const double until = _app.Time.RealNow() + room / 360.0;
    for (int steps = 1; !_loads.empty(); ++steps)
    {
        if (TemplateQueue& needs = _loads.front()->_needs; !needs.IsEmpty())
        {
            needs.Advance(_app);
            if (!needs.IsEmpty()) // it has used up the frame's share
                steps += room;
        }
        else
        {
            const std::shared_ptr<TemplateLoad> load = _loads.front();
            // Removed before any further code runs, since reading or the callback may start new
            // loads and change the list.
            _loads.erase(_loads.begin());
            load->_result = Template(load->_path);
            load->_isDone = true;
            // The result is set by now, so the callback sees a finished load; it is null if the
            // template could not be read.
            _app.Guard("Resources", "completion", [&] { std::exchange(load->_whenDone, {})(load->_result); });
        }
        if (_app.Time.FixedFrame > 0 ? steps >= room : _app.Time.RealNow() > until)
            return;
    }
}

} // namespace tarnwick
