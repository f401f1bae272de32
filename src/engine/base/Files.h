#pragma once
#include "engine/base/Gzip.h"
#include <optional>

namespace tarnwick
{

/// Where a running game keeps its files. Paths are UTF-8, use "/" and do not end with it.
struct Folders
{
    /// The player's saves, levels and settings.
    std::string PlayerData;
    /// The files that the game is shipped with. Read-only.
    std::string GameData;
    /// May be deleted at any time.
    std::string Cache;

    /// Returns the folders that this system gives a program with that name. Creates nothing.
    static Folders Of(std::string_view program, std::string gameData);
};

/// Functions for files and folders by their full path. If something cannot be done, they throw a `std::runtime_error`
/// that names the path.
namespace Files
{

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
/// Full paths of the files in a folder, sorted. `pattern` may contain '*' and '?'. Empty if there is no such folder.
std::vector<std::string> List(const std::string& folder, std::string_view pattern = "*");
/// The same, including all folders below it.
std::vector<std::string> ListTree(const std::string& folder, std::string_view pattern = "*");
std::vector<std::string> ListFolders(const std::string& folder);
std::vector<std::string> ListFolderTree(const std::string& folder);

/// Creates a folder and its missing parents. Does nothing if the folder exists.
void CreateFolder(const std::string& path);
/// Moves a file or a folder. Fails if `to` exists.
void Move(const std::string& from, const std::string& to);
/// Copies a file, or the whole content of a folder into another. Fails if it would overwrite a file.
void Copy(const std::string& from, const std::string& to);
/// Deletes a file, or a folder with all its content. Returns false if there was nothing to delete.
bool Delete(const std::string& path);

/// Returns the text without its byte-order mark, if it has one.
std::string ReadText(const std::string& path);
Bytes ReadBytes(const std::string& path);
/// Writes a whole file, and creates its folder if necessary. Readers see the old or the new content, never a part of
/// it, even if the program ends during the write.
void WriteText(const std::string& path, std::string_view text);
void WriteBytes(const std::string& path, std::span<const uint8_t> bytes);
/// The same, but returns only when the text is on disk, so that even a power cut leaves the old or the new content.
/// Takes milliseconds.
void SaveText(const std::string& path, std::string_view text);
/// The same, but only the file's owner can read it.
void SavePrivateText(const std::string& path, std::string_view text);
/// Like WriteText, but `backup` gets the old content of the file. Neither file is touched until the new text has been
/// written completely.
void WriteTextWithBackup(const std::string& path, std::string_view text, const std::string& backup);
/// Waits until everything written to the files of a folder is on disk, as far as that is possible. Does not include
/// subfolders. Never throws.
void Flush(const std::string& folder);

/// Returns the name with '_' in place of every character that some system does not allow in file names. The result is
/// never empty, "." or "..".
std::string SafeName(std::string_view name);
/// Returns the full path of something below a folder, for names that come from outside. Null if the name leads out of
/// the folder.
std::optional<std::string> Within(const std::string& folder, std::string_view relative);

} // namespace Files

} // namespace tarnwick
