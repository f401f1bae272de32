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

/// The state of the save folder, by full paths. It outlives the scene, and therefore every DataRepository.
class SaveFolder
{
public:
    struct Record
    {
        std::string Text;
        bool WantsBackup = false;
    };
    /// MakeText runs on another thread, so it must own everything it needs.
    struct LargeRecord
    {
        std::string Path;
        std::function<std::string(Types& types)> MakeText;
    };

    SaveFolder();
    ~SaveFolder();
    static SaveFolder& Get();

    /// Records that could not be written yet. To the rest of the game they count as saved.
    std::map<std::string, Record> Unwritten;
    /// Files that are damaged although their backup can be read. Such a file must not replace its backup.
    std::set<std::string> Recovered;
    /// Whether the player knows that the game cannot save. Once everything has been saved, the next failure is reported
    /// again.
    bool HasToldPlayer = false;

    /// Tries to write a record from Unwritten. If that fails, the record stays there.
    void TryToWrite(const std::string& path);
    void TryToWriteAll();

    /// For records that belong together and are too large to write within a frame. Another thread first creates all
    /// their texts, then replaces the files one right after the other.
    void WriteSoon(std::vector<LargeRecord> records);
    /// True while that thread is still at work. WriteSoon would wait for it.
    bool IsWriting();
    /// If one of these records has this path, waits until they are written. Call it before reading or checking a file.
    void WaitFor(const std::string& path);
    void WaitForAll();
    /// Called every frame. If that thread has finished, takes over its results. Does not wait.
    void Look();

private:
    struct Batch;
    void fail(const std::string& error);

    /// Only one batch at a time. Otherwise an older text could replace a newer one.
    std::shared_ptr<Batch> _leaving;
    bool _hasFailed = false;
};

} // namespace tarnwick
