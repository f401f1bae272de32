#include "engine/base/FolderLock.h"
#include <array>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace tarnwick
{

FolderLock::FolderLock(const std::string& folder, std::chrono::milliseconds patience)
{
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // The file is never deleted. Otherwise, a process could lock the old file, and the next one a new file.
    _file = open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (_file < 0)
        return;
    const auto end = std::chrono::steady_clock::now() + patience;
    while (flock(_file, LOCK_EX | LOCK_NB) != 0)
    {
        if (errno != EWOULDBLOCK)
            return;
        if (std::chrono::steady_clock::now() >= end)
        {
            std::array<char, 32> holder{};
            const ssize_t length = pread(_file, holder.data(), holder.size(), 0);
            _holder.assign(holder.data(), static_cast<size_t>(std::max<ssize_t>(length, 0)));
            _isTaken = true;
            return;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    const std::string self = std::to_string(getpid());
    if (ftruncate(_file, 0) != 0 || pwrite(_file, self.data(), self.size(), 0) < 0)
        return; // the disk is full, so nobody will learn the id
}

FolderLock::~FolderLock()
{
    if (_file >= 0)
        close(_file);
}

} // namespace tarnwick
