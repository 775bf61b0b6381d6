#include "engine/data/FolderLock.h"

#include "engine/core/Log.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

namespace engine {

FolderLock::FolderLock(const Folder& folder) {
    folder.Create();
    const std::filesystem::path file = folder.Path() / "lock";
    _file = ::open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    const bool isLocked = _file >= 0 && ::flock(_file, LOCK_EX | LOCK_NB) == 0;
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
