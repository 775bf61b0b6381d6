/*
 * Reads, replaces, lists, renames and deletes files below one folder through POSIX calls. A name
 * given by a caller is first turned into a path by PathOf, which refuses names that could lead
 * elsewhere. A write goes to a draft beside the target, which is flushed and renamed over it
 * before the folder's own list of names is flushed. Complain reads errno, so it has to run before
 * another call can change it.
 */
#include "engine/data/Folder.h"

#include "engine/core/Log.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <utility>

namespace engine {
namespace {

// Begins the names of files that are being written; List leaves them out.
constexpr std::string_view Unfinished = ".new-";

// Owns one descriptor. Copying is off, since two owners would close the same number twice.
class File {
  public:
    explicit File(int number) : _number(number) {}
    File(const File&) = delete;
    File& operator=(const File&) = delete;
    ~File() { Close(); }

    bool IsOpen() const { return _number >= 0; }
    // The member becomes -1 before close runs, so the destructor can't close the number again,
    // even after a failure. Without a descriptor this is true.
    bool Close() { return _number < 0 || ::close(std::exchange(_number, -1)) == 0; }
    // Makes sure that the written data survives a loss of power.
    bool Flush() const { return ::fsync(_number) == 0; }

    bool Write(std::string_view bytes) const {
        while (!bytes.empty()) {
            // The system may take fewer bytes than offered: if it takes 4096 of 10000, the next
            // round offers the other 5904. After EINTR nothing is removed, and the same bytes are
            // offered again.
            const ssize_t written = ::write(_number, bytes.data(), bytes.size());
            if (written < 0 && errno != EINTR) return false;
            if (written > 0) bytes.remove_prefix(written);
        }
        return true;
    }

    std::optional<std::string> Read() const {
        struct stat state {};
        // A folder can be opened for reading too, so the kind is checked before the size is used.
        if (::fstat(_number, &state) != 0 || !S_ISREG(state.st_mode)) return {};
        std::string bytes(state.st_size, '\0');
        size_t done = 0;
        while (done < bytes.size()) {
            const ssize_t read = ::read(_number, bytes.data() + done, bytes.size() - done);
            if (read < 0 && errno != EINTR) return {};
            // The file became shorter after fstat. The resize below then cuts off the zeros that
            // were never overwritten.
            if (read == 0) break;
            if (read > 0) done += read;
        }
        bytes.resize(done);
        return bytes;
    }

  private:
    int _number;
};

// The result is false in all cases, so that a caller can log and fail in one expression.
bool Complain(std::string_view what, const std::filesystem::path& path) {
    LogWarning(fmt::format("cannot {} {}: {}", what, path.string(), std::strerror(errno)));
    return false;
}

bool CreateFolder(const std::filesystem::path& path) {
    std::error_code error;
    // An empty path ends the recursion for relative paths: "a/b" asks for "a", which asks for "".
    if (path.empty() || std::filesystem::is_directory(path, error)) return true;
    if (!CreateFolder(path.parent_path())) return false;
    // Another program may make the folder between the check and mkdir, so EEXIST is no failure.
    return ::mkdir(path.c_str(), 0700) == 0 || errno == EEXIST || Complain("make the folder", path);
}

// Writes a folder's list of names to the disk: without it, a loss of power could lose a new file.
void FlushFolder(const std::filesystem::path& path) {
    const File folder(::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (folder.IsOpen()) folder.Flush();
}

std::vector<std::string> FilesIn(const std::filesystem::path& folder) {
    std::vector<std::string> names;
    std::error_code error;
    // With the error code, a missing folder gives an empty list instead of an exception. An error
    // on the way ends the loop and keeps the names found so far.
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        // Kept apart from `error`, so that one unreadable entry is skipped and doesn't end the
        // loop.
        std::error_code unreadable;
        if (entry->is_regular_file(unreadable)) names.push_back(entry->path().filename());
    }
    return names;
}

}  // namespace

std::optional<std::filesystem::path> Folder::PathOf(std::string_view name) const {
    const std::filesystem::path relative(name);
    // A slash at the end gives an empty last part, so "faces/" is refused like
    // "faces/../bolt.png".
    const auto leads = [](const std::filesystem::path& part) {
        return part.empty() || part == "." || part == "..";
    };
    // System calls end a path at a zero byte, so they would use another file than the one named.
    if (name.empty() || relative.is_absolute() || name.find('\0') != name.npos ||
        std::ranges::any_of(relative, leads)) {
        LogWarning(fmt::format("refused the file name \"{}\"", name));
        return {};
    }
    return _path / relative;
}

bool Folder::Write(std::string_view name, std::string_view bytes) const {
    const auto path = PathOf(name);
    if (!path || !CreateFolder(path->parent_path())) return false;
    // Two clients may write the same file: each has a draft of its own. Only the user's account can read it.
    std::string draft = path->parent_path() / fmt::format("{}XXXXXX", Unfinished);
    // mkostemp replaces the six X in place, so `draft` then holds the real name for rename and
    // unlink.
    File file(::mkostemp(draft.data(), O_CLOEXEC));
    if (!file.IsOpen()) return Complain("write", *path);
    // The order matters: the content must be on the disk before the new name points to it, and
    // close can still report an error while the old file is intact.
    if (!file.Write(bytes) || !file.Flush() || !file.Close() || ::rename(draft.c_str(), path->c_str()) != 0) {
        // Comes before unlink, which could change errno.
        Complain("write", *path);
        ::unlink(draft.c_str());
        return false;
    }
    FlushFolder(path->parent_path());
    return true;
}

std::optional<std::string> Folder::Read(std::string_view name) const {
    const auto path = PathOf(name);
    if (!path) return {};
    const File file(::open(path->c_str(), O_RDONLY | O_CLOEXEC));
    if (!file.IsOpen()) {
        if (errno != ENOENT) Complain("read", *path);
        return {};
    }
    auto bytes = file.Read();
    if (!bytes) Complain("read", *path);
    return bytes;
}

bool Folder::Has(std::string_view name) const {
    const auto path = PathOf(name);
    std::error_code error;
    return path && std::filesystem::is_regular_file(*path, error);
}

std::vector<std::string> Folder::List(std::string_view below) const {
    // PathOf refuses an empty name, so the folder itself is chosen here.
    const auto folder = below.empty() ? std::optional(_path) : PathOf(below);
    std::vector<std::string> names;
    if (folder) names = FilesIn(*folder);
    std::erase_if(names, [](const std::string& name) { return name.starts_with(Unfinished); });
    std::ranges::sort(names);
    return names;
}

void Folder::DeleteDrafts() const {
    // Uses FilesIn because List hides the drafts. The names are collected before the first
    // deletion, so no directory is read while it changes.
    for (const std::string& name : FilesIn(_path))
        if (name.starts_with(Unfinished)) Delete(name);
}

bool Folder::Delete(std::string_view name) const {
    const auto path = PathOf(name);
    // The chain stops at the first success; Complain is reached only for errors other than a
    // missing file.
    return path && (::unlink(path->c_str()) == 0 || errno == ENOENT || Complain("delete", *path));
}

bool Folder::Rename(std::string_view name, std::string_view newName) const {
    const auto from = PathOf(name);
    const auto to = PathOf(newName);
    if (!from || !to) return false;
    // Opened only to flush it: whoever wrote the content may not have done so. Unlike Write, this
    // makes no folders, so the new name's folder must exist.
    const File file(::open(from->c_str(), O_RDONLY | O_CLOEXEC));
    if (!file.IsOpen() || !file.Flush() || ::rename(from->c_str(), to->c_str()) != 0)
        return Complain("rename", *from);
    FlushFolder(to->parent_path());
    return true;
}

bool Folder::Create() const { return CreateFolder(_path); }

}  // namespace engine
