#pragma once
#include <chrono>
#include <string>

namespace tarnwick
{

/// Reserves a folder for one process at a time. The system frees the folder when the process ends, even if it was
/// killed. Only processes that use this class notice it.
///
/// A folder that cannot be reserved, for example on some network drives, counts as free.
class FolderLock
{
public:
    /// Creates the folder if necessary. If another process has reserved it, waits this long for that process to end.
    explicit FolderLock(const std::string& folder, std::chrono::milliseconds patience = {});
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    bool IsTaken() const { return _isTaken; }
    /// The id of the process that has taken the folder. Empty if it is unknown.
    const std::string& Holder() const { return _holder; }

private:
    int _file = -1;
    bool _isTaken = false;
    std::string _holder;
};

} // namespace tarnwick
