/*
 * Keeps the library's pictures up to date by comparing a checksum of each template and its parts
 * with the one listed by the last successful run. BakeLibraryPictures gets the sums from Sources,
 * removes pictures of templates that are gone, and hands only the changed entries to PhotoStudio,
 * which photographs them in a running game. The list is written last, so a failed run keeps the
 * old sums and the same things are tried again.
 */
#include "tools/levels/LibraryPictures.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/render/Renderer.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "tests/support/VirtualScreen.h"
#include "tools/levels/LevelStage.h"
#include <set>

namespace tarnwick
{

namespace
{
/// Knows which files each file refers to, and so everything that a thing is made of.
class Sources
{
public:
    // Keys are paths relative to their root and without extension. Files that differ only in
    // extension or root therefore share one key and are summed together.
    Sources(const std::filesystem::path& data, const std::filesystem::path& baked)
    {
        for (const auto& root : {data, baked})
            for (const auto& file : std::filesystem::recursive_directory_iterator(root))
                if (file.is_regular_file() && !file.path().extension().empty())
                    _byPath[file.path().lexically_relative(root).replace_extension().string()].push_back(
                        {file.path(), {}});
    }

    /// Returns a checksum of the file at that path and of every file it depends on.
    std::string SumOf(const std::string& path)
    {
        // Shared by both calls below, so a path that is referred to twice counts once and circular
        // references come to an end.
        std::set<std::string> seen;
        size_t sum = 0;
        add(path, seen, sum);
        // Every thing depends on the stage it is photographed on, so a change to the stage renews
        // all pictures.
        add("level/editor/PhotoStage", seen, sum);
        return std::to_string(sum);
    }

private:
    struct Source
    {
        std::filesystem::path File;
        // Empty until the file has been read. Things that share a part then reuse its sum and
        // names.
        std::optional<size_t> Sum;
        std::vector<std::string> Names;
    };

    void add(const std::string& path, std::set<std::string>& seen, size_t& sum)
    {
        const auto found = _byPath.find(path);
        if (found == _byPath.end() || !seen.insert(path).second)
            return;
        for (Source& source : found->second)
        {
            if (!source.Sum)
                read(source);
            // The order of the files matters: sums 5 and 7 give 5 * 31 + 7 = 162, but 7 and 5 give
            // 222. Overflow just wraps around.
            sum = sum * 31 + *source.Sum;
            for (const std::string& name : source.Names)
                add(name, seen, sum);
        }
    }

    void read(Source& source) const
    {
        const std::string text = Files::ReadText(source.File);
        source.Sum = std::hash<std::string>()(text);
        const std::string kind = source.File.extension().string();
        // Only these kinds are searched for references. Other files count with their content
        // alone.
        if (kind != ".template" && kind != ".mesh" && kind != ".material" && kind != ".asset")
            return;
        for (size_t open = text.find('"'); open != text.npos;)
        {
            const size_t close = text.find('"', open + 1);
            if (close == text.npos)
                break;
            std::string name = text.substr(open + 1, close - open - 1);
            if (name.starts_with('@'))
                name.erase(0, 1);
            // A quoted string counts as a reference only if it contains a slash and matches a
            // known path. Other strings are passed over without an error.
            if (name.find('/') != name.npos && _byPath.contains(name))
                source.Names.push_back(name);
            // Continues behind the closing quote, so that the text between two strings is not
            // taken for a string.
            open = text.find('"', close + 1);
        }
    }

    std::map<std::string, std::vector<Source>> _byPath;
};

class PhotoStudio
{
public:
    /// False if the game has logged an error.
    bool Shoot(const std::vector<std::shared_ptr<LevelObjectEntry>>& entries, const std::filesystem::path& into)
    {
        _app.Clear();
        if (Object* stadium = _app.World.FindNamed("Stadium"))
            stadium->SetActive(false);
        _app.Get<Renderer>().SetQuality(0);
        auto& stage =
            _app.World.Instantiate(*_app.Resources.Template<LevelEditorScreenshotManager>("level/editor/PhotoStage"));
        stage.StartScreenshotting(entries, into);
        // The first logged error also ends the wait, since the manager might otherwise never
        // report that it has finished.
        while (LevelEditorScreenshotManager::IsTakingScreenshots() && _app.Errors.empty())
            _app.Frames();
        for (const std::string& error : _app.Errors)
            std::fprintf(stderr, "error: %s\n", error.c_str());
        return std::exchange(_app.Errors, {}).empty();
    }

private:
    LevelStage _app{{.Window = true, .Width = 64, .Height = 64}};
};
} // namespace

bool BakeLibraryPictures(const std::filesystem::path& data, const std::filesystem::path& baked)
{
    const std::filesystem::path list = baked / "LevelObjects/Pictures.txt";
    std::map<std::string, std::string> before, now;
    if (Files::FileExists(list))
        for (const std::string& line : Split(Files::ReadText(list), '\n'))
            if (const size_t tab = line.find('\t'); tab != line.npos)
                before[line.substr(0, tab)] = line.substr(tab + 1);

    Sources sources(data, baked);
    std::vector<std::shared_ptr<LevelObjectEntry>> changed;
    for (const std::string& file : Files::ListTree((data / LevelObjectEntry::Folder).string(), "*.template"))
    {
        const std::string path = std::filesystem::path(file).lexically_relative(data).replace_extension().string();
        now[path] = sources.SumOf(path);
        // Looking up a new path adds an empty sum to `before`. That never equals a checksum, so
        // the thing counts as changed. The loop below leaves its picture alone, because `now` has
        // the path too. A missing picture is retaken even if the sum is the same.
        if (before[path] != now[path] || !Files::FileExists(baked / (path + ".png")))
            changed.push_back(std::make_shared<LevelObjectEntry>(LevelObjectEntry{"", path, path + ".png"}));
    }
    for (const auto& [path, sum] : before)
        if (!now.contains(path))
            std::filesystem::remove(baked / (path + ".png"));
    // After mere removals the list stays as it was. The removed paths then turn up again in the
    // next run, where removing a missing file does nothing.
    if (changed.empty())
        return true;

    if (!HasVirtualScreen())
        throw std::runtime_error("the library's pictures need Xvfb");
    if (!PhotoStudio().Shoot(changed, baked))
        return false;
    std::string text;
    for (const auto& [path, sum] : now)
        text += path + "\t" + sum + "\n";
    Files::WriteText(list, text);
    return true;
}

} // namespace tarnwick
