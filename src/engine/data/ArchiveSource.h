#pragma once
#include <physfs.h>

#include <filesystem>
#include <memory>

namespace engine {

// The bytes of an archive, for the library that reads it. They stay readable when the file on the disk is
// replaced or deleted.
class ArchiveSource : public PHYSFS_Io {
  public:
    // Null when the file cannot be read.
    static std::unique_ptr<ArchiveSource> Open(const std::filesystem::path& path);

  private:
    ArchiveSource(std::shared_ptr<const int> file, PHYSFS_uint64 size);
    static ArchiveSource& Of(PHYSFS_Io* io) { return *static_cast<ArchiveSource*>(io); }
    PHYSFS_sint64 Read(char* buffer, PHYSFS_uint64 length);

    std::shared_ptr<const int> _file;  // copies share it, each with a position of its own
    PHYSFS_uint64 _size;
    PHYSFS_uint64 _position = 0;
};

}  // namespace engine
