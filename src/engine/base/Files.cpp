#include "engine/base/Files.h"
#include "engine/base/Worker.h"
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <pwd.h>
#include <stdexcept>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace tarnwick
{

namespace
{

[[noreturn]] void fail(const std::string& what, const std::string& path, const std::string& why)
{
    throw std::runtime_error(what + " " + path + ": " + why);
}

void check(const std::error_code& error, const std::string& what, const std::string& path)
{
    if (error)
        fail(what, path, error.message());
}

std::string fromEnvironment(const char* name, const std::string& otherwise)
{
    const char* value = std::getenv(name);
    return value && *value == '/' ? value : otherwise;
}

/// Services can start without the variable, and what is in the temporary folder is lost with the next boot.
std::string homeFolder()
{
    const passwd* user = getpwuid(getuid());
    return fromEnvironment("HOME", user && *user->pw_dir == '/' ? user->pw_dir : fs::temp_directory_path().string());
}

bool matches(std::string_view name, std::string_view pattern)
{
    if (pattern.empty())
        return name.empty();
    if (pattern[0] == '*')
        return matches(name, pattern.substr(1)) || (!name.empty() && matches(name.substr(1), pattern));
    return !name.empty() && (pattern[0] == '?' || pattern[0] == name[0]) && matches(name.substr(1), pattern.substr(1));
}

template <class Iterator>
std::vector<std::string> list(const std::string& folder, std::string_view pattern, bool folders)
{
    std::vector<std::string> found;
    std::error_code error;
    if (!fs::is_directory(folder, error))
        return found;
    for (Iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        if (std::error_code gone;
            entry->is_directory(gone) == folders && matches(entry->path().filename().string(), pattern))
            found.push_back(entry->path().string());
    check(error, "Cannot list", folder);
    std::sort(found.begin(), found.end());
    return found;
}

/// A file descriptor that closes itself.
struct OpenFile
{
    int Number;

    OpenFile(const std::string& path, int how, mode_t mode = 0644) : Number(open(path.c_str(), how | O_CLOEXEC, mode))
    {
        if (Number < 0)
            fail("Cannot open", path, std::strerror(errno));
    }
    ~OpenFile() { close(Number); }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;
};

template <class Container>
Container read(const std::string& path)
{
    OpenFile file(path, O_RDONLY);
    struct stat about
    {
    };
    fstat(file.Number, &about);
    // Exactly as large as needed, because many small files are kept in memory as they are. One extra byte detects the
    // end.
    Container content;
    content.resize(static_cast<size_t>(std::max<off_t>(about.st_size, 0)) + 1);
    for (size_t had = 0;;)
    {
        const ssize_t got = ::read(file.Number, content.data() + had, content.size() - had);
        if (got < 0 && errno != EINTR)
            fail("Cannot read", path, std::strerror(errno));
        had += static_cast<size_t>(std::max<ssize_t>(got, 0));
        if (got == 0)
        {
            content.resize(had);
            return content;
        }
        // Some files do not report their size, or grow while they are read.
        if (had == content.size())
            content.resize(had + std::max<size_t>(had, 65536));
    }
}

/// Renames a file onto another. Freeing the old content takes a disk milliseconds, and happens when the last handle to
/// it is closed. A worker thread closes that handle, so no frame has to wait.
void renameOver(const std::string& from, const std::string& to)
{
    std::shared_ptr<std::FILE> old;
    if (struct stat about; lstat(to.c_str(), &about) == 0 && S_ISREG(about.st_mode) && about.st_nlink == 1)
        if (std::FILE* file = std::fopen(to.c_str(), "re"))
            old.reset(file, std::fclose);
    if (std::rename(from.c_str(), to.c_str()) != 0)
        fail("Cannot write", to, std::strerror(errno));
    try
    {
        if (old)
            Worker::Helper().DoSoon([held = std::move(old)] {});
    }
    catch (const std::system_error&) // no thread could be started; the handle has been closed here
    {
    }
}

void keepBackup(const std::string& path, const std::string& backup)
{
    // A hard link needs no writing, and the next write replaces only the original name. Not all disks support hard
    // links.
    const std::string fresh = backup + ".new";
    unlink(fresh.c_str());
    if (link(path.c_str(), fresh.c_str()) != 0)
        return Files::WriteBytes(backup, Files::ReadBytes(path));
    renameOver(fresh, backup);
    unlink(fresh.c_str()); // still there if both names were already the same file
}

void replace(const std::string& path, const char* data, size_t size, bool flush, const std::string& backup = {},
             mode_t mode = 0644)
{
    std::string folder = fs::path(path).parent_path().string();
    if (!folder.empty())
        Files::CreateFolder(folder);
    std::string fresh = path + ".new";
    try
    {
        if (mode != 0644)
            unlink(fresh.c_str()); // an existing file would keep its old mode
        OpenFile file(fresh, O_WRONLY | O_CREAT | O_TRUNC, mode);
        while (size > 0)
        {
            ssize_t written = write(file.Number, data, size);
            if (written < 0 && errno != EINTR)
                fail("Cannot write", path, std::strerror(errno));
            data += std::max<ssize_t>(written, 0);
            size -= static_cast<size_t>(std::max<ssize_t>(written, 0));
        }
        if (flush && fsync(file.Number) != 0)
            fail("Cannot write", path, std::strerror(errno));
        if (!backup.empty() && Files::FileExists(path))
            keepBackup(path, backup);
        renameOver(fresh, path);
    }
    catch (...)
    {
        unlink(fresh.c_str());
        throw;
    }
    if (flush)
        fsync(OpenFile(folder.empty() ? "." : folder, O_RDONLY).Number); // otherwise the new name could be lost
}

} // namespace

Folders Folders::Of(std::string_view program, std::string gameData)
{
    std::string home = homeFolder();
    std::string name = "/" + std::string(program);
    return {fromEnvironment("XDG_DATA_HOME", home + "/.local/share") + name, std::move(gameData),
            fromEnvironment("XDG_CACHE_HOME", home + "/.cache") + name};
}

bool Files::FileExists(const std::string& path)
{
    std::error_code error;
    const fs::file_status about = fs::status(path, error);
    return fs::exists(about) && !fs::is_directory(about);
}

bool Files::FolderExists(const std::string& path)
{
    std::error_code error;
    return fs::is_directory(path, error);
}

std::vector<std::string> Files::List(const std::string& folder, std::string_view pattern)
{
    return list<fs::directory_iterator>(folder, pattern, false);
}

std::vector<std::string> Files::ListTree(const std::string& folder, std::string_view pattern)
{
    return list<fs::recursive_directory_iterator>(folder, pattern, false);
}

std::vector<std::string> Files::ListFolders(const std::string& folder)
{
    return list<fs::directory_iterator>(folder, "*", true);
}

std::vector<std::string> Files::ListFolderTree(const std::string& folder)
{
    return list<fs::recursive_directory_iterator>(folder, "*", true);
}

void Files::CreateFolder(const std::string& path)
{
    std::error_code error;
    fs::create_directories(path, error);
    check(error, "Cannot create the folder", path);
}

void Files::Move(const std::string& from, const std::string& to)
{
    std::error_code error;
    if (fs::exists(fs::symlink_status(to, error)))
        fail("Cannot move " + from + " to", to, "it already exists");
    fs::rename(from, to, error);
    if (error == std::errc::cross_device_link)
    {
        Copy(from, to);
        Delete(from);
        return;
    }
    check(error, "Cannot move " + from + " to", to);
}

void Files::Copy(const std::string& from, const std::string& to)
{
    std::error_code error;
    fs::copy(from, to, fs::copy_options::recursive, error);
    check(error, "Cannot copy " + from + " to", to);
}

bool Files::Delete(const std::string& path)
{
    std::error_code error;
    auto count = fs::remove_all(path, error);
    check(error, "Cannot delete", path);
    return count > 0;
}

std::string Files::ReadText(const std::string& path)
{
    auto text = read<std::string>(path);
    if (text.starts_with("\xEF\xBB\xBF"))
        text.erase(0, 3);
    return text;
}

Bytes Files::ReadBytes(const std::string& path) { return read<Bytes>(path); }

void Files::WriteText(const std::string& path, std::string_view text)
{
    replace(path, text.data(), text.size(), false);
}

void Files::WriteBytes(const std::string& path, std::span<const uint8_t> bytes)
{
    replace(path, reinterpret_cast<const char*>(bytes.data()), bytes.size(), false);
}

void Files::SaveText(const std::string& path, std::string_view text) { replace(path, text.data(), text.size(), true); }

void Files::SavePrivateText(const std::string& path, std::string_view text)
{
    replace(path, text.data(), text.size(), true, {}, 0600);
}

void Files::WriteTextWithBackup(const std::string& path, std::string_view text, const std::string& backup)
{
    replace(path, text.data(), text.size(), false, backup);
}

void Files::Flush(const std::string& folder)
{
    auto flush = [](const char* path)
    {
        if (int file = open(path, O_RDONLY | O_CLOEXEC | O_NONBLOCK); file >= 0)
            fsync(file), close(file);
    };
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        flush(entry->path().c_str());
    flush(folder.c_str());
}

std::string Files::SafeName(std::string_view name)
{
    std::string safe(name);
    for (char& c : safe)
        if (static_cast<unsigned char>(c) < 32 || c == 127 || std::strchr("/\\:*?\"<>|", c))
            c = '_';
    if (!safe.empty() && (safe.back() == '.' || safe.back() == ' '))
        safe.back() = '_';
    return safe.empty() ? "_" : safe;
}

std::optional<std::string> Files::Within(const std::string& folder, std::string_view relative)
{
    std::string path(relative);
    std::replace(path.begin(), path.end(), '\\', '/');
    fs::path clean = fs::path(path).lexically_normal();
    bool outside =
        clean.is_absolute() || clean.empty() || clean == "." || *clean.begin() == ".." || path.find('\0') != path.npos;
    return outside ? std::nullopt : std::optional(folder + "/" + clean.string());
}

} // namespace tarnwick
