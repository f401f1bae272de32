#pragma once
#include "engine/base/Gzip.h"
#include <optional>

namespace tarnwick
{

/// Where a running game keeps its files. Paths are UTF-8 with "/", without one at the end.
struct Folders
{
    /// Saves, levels and settings of the player.
    std::string PlayerData;
    /// What the game is delivered with; only read.
    std::string GameData;
    /// May be emptied at any time.
    std::string Cache;

    /// The folders this system gives a program of that name. Creates nothing.
    static Folders Of(std::string_view program, std::string gameData);
};

/// Files and folders by their full path. What cannot be done is thrown as a `std::runtime_error` that names the path.
namespace Files
{

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
/// Full paths of the files of a folder, in order; `pattern` may hold '*' and '?'. Empty when there is no such folder.
std::vector<std::string> List(const std::string& folder, std::string_view pattern = "*");
/// The same with all folders below it.
std::vector<std::string> ListTree(const std::string& folder, std::string_view pattern = "*");
std::vector<std::string> ListFolders(const std::string& folder);
std::vector<std::string> ListFolderTree(const std::string& folder);

/// Creates a folder and those it lies in; one that exists is left as it is.
void CreateFolder(const std::string& path);
/// Moves a file or a folder. Never onto something that exists.
void Move(const std::string& from, const std::string& to);
/// Copies a file, or a folder with all that is in it into another. Never onto a file that exists.
void Copy(const std::string& from, const std::string& to);
/// Deletes a file, or a folder with all that is in it. False when there was nothing.
bool Delete(const std::string& path);

/// Without a byte-order mark, should there be one.
std::string ReadText(const std::string& path);
Bytes ReadBytes(const std::string& path);
/// Writes a whole file, its folder included if need be. Readers find the old or the new content, never a part, even if
/// the program ends on the way.
void WriteText(const std::string& path, std::string_view text);
void WriteBytes(const std::string& path, std::span<const uint8_t> bytes);
/// The same, and on the disk when it returns, so that a power cut leaves the old or the new content too. Takes
/// milliseconds.
void SaveText(const std::string& path, std::string_view text);
/// The same, in a file that nobody but its user can read.
void SavePrivateText(const std::string& path, std::string_view text);
/// WriteText, and `backup` gets what the file held. Neither is touched before the new text has been written whole.
void WriteTextWithBackup(const std::string& path, std::string_view text, const std::string& backup);
/// Waits until what was written to the files of a folder is on the disk, as far as that can be done. Never throws.
void Flush(const std::string& folder);

/// The name with '_' for each character that some system does not allow in file names; never empty, "." or "..".
std::string SafeName(std::string_view name);
/// The full path of something below a folder, for names that come from outside: none when it would lie elsewhere.
std::optional<std::string> Within(const std::string& folder, std::string_view relative);

} // namespace Files

} // namespace tarnwick
