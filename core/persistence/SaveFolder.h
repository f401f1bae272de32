#pragma once
#include "engine/describe/Types.h"
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace tarnwick
{

/// What is known of the save folder, by full paths. It outlives the scene, and so every DataRepository.
class SaveFolder
{
public:
    struct Record
    {
        std::string Text;
        bool WantsBackup = false;
    };
    /// Another thread asks for its text, so the function owns what it needs.
    struct LargeRecord
    {
        std::string Path;
        std::function<std::string(Types& types)> MakeText;
    };

    SaveFolder();
    ~SaveFolder();
    static SaveFolder& Get();

    /// What could not be written. It counts as saved.
    std::map<std::string, Record> Unwritten;
    /// Files that cannot be read while their backup can: they must not take its place.
    std::set<std::string> Recovered;
    bool HasToldPlayer = false;

    /// Of a record in Unwritten, where it stays if this fails.
    void TryToWrite(const std::string& path);
    void TryToWriteAll();

    /// For records that belong together and are too large for a frame. Another thread makes all their texts, and then
    /// replaces the files one right after the other.
    void WriteSoon(std::vector<LargeRecord> records);
    /// Returns when that is done, if one of them has this path. To be called before anything is asked of a file.
    void WaitFor(const std::string& path);
    void WaitForAll();
    /// Learns what has become of them, if it is done.
    void Look();

private:
    struct Batch;
    void fail(const std::string& error);

    /// One at a time: an older text could else replace a newer one.
    std::shared_ptr<Batch> _leaving;
    bool _hasFailed = false;
};

} // namespace tarnwick
