/*
 * Reads and replaces whole files, and keeps a second server out of a folder. A new text goes to a
 * file beside the old one, then to the disk, and only then takes the old name.
 */
#include "base/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <fstream>
#include <iterator>
#include <stdexcept>

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    // Only a missing file counts as "no file", so an unreadable one can't be mistaken for it.
    if (!file && errno != ENOENT) throw std::runtime_error("cannot read " + path.string());
    if (!file) return {};
    return std::string(std::istreambuf_iterator<char>(file), {});
}

void WriteFile(const std::filesystem::path& path, const std::string& text) {
    const std::filesystem::path beside = path.string() + ".new";
    const int file = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) throw std::runtime_error("cannot write " + beside.string());
    std::size_t done = 0;
    // A single write may take fewer bytes than it was given.
    while (done < text.size()) {
        const auto count = ::write(file, text.data() + done, text.size() - done);
        if (count <= 0) break;
        done += std::size_t(count);
    }
    if (::close(file) != 0 || done < text.size()) throw std::runtime_error("cannot write " + beside.string());
    PutInPlace(beside, path);
}

void PutInPlace(const std::filesystem::path& beside, const std::filesystem::path& path) {
    const int file = ::open(beside.c_str(), O_RDONLY | O_CLOEXEC);
    // Must come before the rename: otherwise a loss of power could leave the new name on a file
    // without its contents.
    const bool isOnDisk = file >= 0 && ::fsync(file) == 0;
    if (file >= 0) ::close(file);
    if (!isOnDisk) throw std::runtime_error("cannot write " + beside.string());
    std::filesystem::rename(beside, path);
}

FolderLock::FolderLock(const std::filesystem::path& folder)
    : _file(::open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    // Doesn't wait for the lock. The system drops it when the file is closed or the process ends,
    // even by a crash.
    if (_file < 0 || ::flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    ::close(_file);
    throw std::runtime_error("another server keeps its players in " + folder.string() +
                             ": give this one a folder of its own with --data");
}

FolderLock::~FolderLock() {
    if (_file >= 0) ::close(_file);
}
