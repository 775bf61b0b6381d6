/*
 * Holds a folder by means of flock on a file named "lock" in it. The constructor makes the folder,
 * tries for the lock and clears old drafts once it has it; closing the file gives the lock back.
 */
#include "engine/data/FolderLock.h"

#include "engine/core/Log.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <thread>

namespace engine {
namespace {

constexpr double Pause = 0.05;  // seconds between two attempts

}  // namespace

FolderLock::FolderLock(const Folder& folder, double patience) {
    folder.Create();
    const std::filesystem::path file = folder.Path() / "lock";
    _file = ::open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    const auto take = [this] { return _file >= 0 && ::flock(_file, LOCK_EX | LOCK_NB) == 0; };
    bool isLocked = take();
    // Only a lock held elsewhere is worth waiting for. A patience of 0.1 gives two pauses, each
    // followed by an attempt.
    for (; !isLocked && errno == EWOULDBLOCK && patience > 0; patience -= Pause) {
        std::this_thread::sleep_for(std::chrono::duration<double>(Pause));
        isLocked = take();
    }
    _isTaken = !isLocked && errno == EWOULDBLOCK;
    if (isLocked)
        folder.DeleteDrafts();
    else if (!_isTaken)
        LogWarning(fmt::format("cannot lock {}: {}", file.string(), std::strerror(errno)));
}

FolderLock::~FolderLock() {
    if (_file >= 0) ::close(_file);
}

}  // namespace engine
