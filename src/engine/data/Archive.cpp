#include "engine/data/Archive.h"

#include "engine/core/Log.h"
#include "engine/data/ArchiveSource.h"

#include <fmt/format.h>
#include <physfs.h>

#include <atomic>

namespace engine {
namespace {

// A picture or a piece of music is far smaller: whoever claims more is broken.
constexpr PHYSFS_sint64 MaxFile = 512 << 20;

const char* ErrorText() { return PHYSFS_getErrorByCode(PHYSFS_getLastErrorCode()); }

// Archives share one library, which starts with the first of them.
class Library {
  public:
    Library() { Check(PHYSFS_init(nullptr) != 0, "archives cannot be read"); }
    ~Library() { PHYSFS_deinit(); }
    Library(const Library&) = delete;
    Library& operator=(const Library&) = delete;
};

}  // namespace

std::unique_ptr<Archive> Archive::Open(const std::filesystem::path& path) {
    static const Library library;
    static std::atomic<int> count = 0;
    std::unique_ptr<ArchiveSource> bytes = ArchiveSource::Open(path);
    if (!bytes) {
        LogWarning(fmt::format("cannot read the archive {}", path.string()));
        return nullptr;
    }
    // The same file can be open twice, so archives go by a number.
    const std::string place = std::to_string(++count);
    const std::string source = place + ".zip";
    if (PHYSFS_mountIo(bytes.get(), source.c_str(), place.c_str(), 1) == 0) {
        LogWarning(fmt::format("cannot read the archive {}: {}", path.string(), ErrorText()));
        return nullptr;
    }
    static_cast<void>(bytes.release());  // the library deletes it when the archive is taken out
    return std::unique_ptr<Archive>(new Archive(place, source));
}

// Files are read whole and closed at once: while one is open, its archive cannot be taken out.
Archive::~Archive() {
    if (PHYSFS_unmount(_source.c_str()) == 0)
        LogWarning(fmt::format("an archive stays open: {}", ErrorText()));
}

bool Archive::Has(std::string_view name) const {
    PHYSFS_Stat state{};
    return PHYSFS_stat(Inside(name).c_str(), &state) != 0 && state.filetype == PHYSFS_FILETYPE_REGULAR;
}

std::optional<std::string> Archive::Read(std::string_view name) const {
    if (!Has(name)) return {};
    const std::unique_ptr<PHYSFS_File, decltype(&PHYSFS_close)> file(PHYSFS_openRead(Inside(name).c_str()),
                                                                     PHYSFS_close);
    const PHYSFS_sint64 size = file ? PHYSFS_fileLength(file.get()) : -1;
    if (size >= 0 && size <= MaxFile) {
        std::string bytes(size, '\0');
        if (PHYSFS_readBytes(file.get(), bytes.data(), size) == size) return bytes;
    }
    LogWarning(fmt::format("cannot read {} from its archive: {}", name, ErrorText()));
    return {};
}

std::vector<std::string> Archive::List(std::string_view folder) const {
    std::vector<std::string> names;
    const std::unique_ptr<char*, decltype(&PHYSFS_freeList)> found(
        PHYSFS_enumerateFiles(Inside(folder).c_str()), PHYSFS_freeList);
    if (!found) return names;
    const std::string start = folder.empty() ? "" : std::string(folder) + "/";
    for (char** name = found.get(); *name; ++name)
        if (Has(start + *name)) names.emplace_back(*name);
    return names;
}

std::string Archive::Inside(std::string_view name) const { return fmt::format("{}/{}", _place, name); }

}  // namespace engine
