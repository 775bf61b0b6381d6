/*
 * Lets PhysicsFS read a file through callbacks that the constructor puts into the PHYSFS_Io base.
 * Open() opens the file once, and duplicates share that descriptor while each keeps its own
 * position. Reads therefore pass their offset to pread and leave the descriptor's own alone. The
 * last copy to go closes it.
 */
#include "engine/data/ArchiveSource.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>

namespace engine {

std::unique_ptr<ArchiveSource> ArchiveSource::Open(const std::filesystem::path& path) {
    const int number = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (number < 0) return nullptr;
    const std::shared_ptr<const int> file(new int(number), [](const int* open) {
        ::close(*open);
        delete open;
    });
    struct stat state {};
    // A return here also closes the file, through the deleter above.
    if (::fstat(number, &state) != 0 || !S_ISREG(state.st_mode)) return nullptr;
    return std::unique_ptr<ArchiveSource>(new ArchiveSource(file, state.st_size));
}

ArchiveSource::ArchiveSource(std::shared_ptr<const int> file, PHYSFS_uint64 size)
    : PHYSFS_Io{}, _file(std::move(file)), _size(size) {
    read = [](PHYSFS_Io* io, void* buffer, PHYSFS_uint64 length) {
        return Of(io).Read(static_cast<char*>(buffer), length);
    };
    seek = [](PHYSFS_Io* io, PHYSFS_uint64 offset) {
        // The end itself is allowed. Refusing more keeps _size - _position in Read() from wrapping
        // around.
        if (offset > Of(io)._size) return 0;
        Of(io)._position = offset;
        return 1;
    };
    tell = [](PHYSFS_Io* io) { return static_cast<PHYSFS_sint64>(Of(io)._position); };
    length = [](PHYSFS_Io* io) { return static_cast<PHYSFS_sint64>(Of(io)._size); };
    duplicate = [](PHYSFS_Io* io) -> PHYSFS_Io* { return new ArchiveSource(Of(io)._file, Of(io)._size); };
    destroy = [](PHYSFS_Io* io) { delete &Of(io); };
}

PHYSFS_sint64 ArchiveSource::Read(char* buffer, PHYSFS_uint64 length) {
    const auto wanted = static_cast<PHYSFS_sint64>(std::min(length, _size - _position));
    const auto start = static_cast<off_t>(_position);
    PHYSFS_sint64 done = 0;
    while (done < wanted) {
        const ssize_t count = ::pread(*_file, buffer + done, wanted - done, start + done);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return -1;
        // The file has become shorter since Open(), so the caller gets fewer bytes than it asked
        // for.
        if (count == 0) break;
        done += count;
    }
    _position += done;
    return done;
}

}  // namespace engine
