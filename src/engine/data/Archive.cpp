#include "engine/data/Archive.h"

#include "engine/core/Log.h"
#include "engine/data/ArchiveSource.h"

#include <fmt/format.h>
#include <physfs.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>

namespace engine {
namespace {

// A picture or a piece of music is far smaller: an entry that claims more is broken.
constexpr PHYSFS_sint64 MaxFile = 512 << 20;

const char* ErrorText() { return PHYSFS_getErrorByCode(PHYSFS_getLastErrorCode()); }

// PhysicsFS, which all archives share. It starts with the first of them.
class Library {
  public:
    Library() { Check(PHYSFS_init(nullptr) != 0, "archives cannot be read"); }
    ~Library() { PHYSFS_deinit(); }
    Library(const Library&) = delete;
    Library& operator=(const Library&) = delete;
};

std::string ReadPart(ArchiveSource& file, uint64_t from, uint64_t count) {
    const auto size = static_cast<uint64_t>(file.length(&file));
    std::string bytes(std::min(count, size - std::min(from, size)), '\0');
    if (file.seek(&file, from) == 0 || file.read(&file, bytes.data(), bytes.size()) < 0) bytes.clear();
    return bytes;
}

uint32_t NumberAt(std::string_view bytes, size_t place, int size) {
    uint32_t number = 0;
    for (int i = 0; i < size; ++i)
        number |= uint32_t{static_cast<unsigned char>(bytes[place + static_cast<size_t>(i)])} << (8 * i);
    return number;
}

// The checksums from the directory at the end of a zip file. The library that unpacks does not compare them.
auto ReadSums(ArchiveSource& file) {
    constexpr size_t endSize = 22, mostComment = 65535, entrySize = 46;
    std::map<std::string, uint32_t, std::less<>> sums;
    const auto size = static_cast<uint64_t>(file.length(&file));
    const std::string tail = ReadPart(file, size - std::min(size, endSize + mostComment), size);
    const size_t end = tail.rfind("PK\5\6");
    if (end == std::string::npos || tail.size() - end < endSize) return sums;
    const std::string directory = ReadPart(file, NumberAt(tail, end + 16, 4), NumberAt(tail, end + 12, 4));
    for (size_t at = 0; at + entrySize <= directory.size();) {
        const size_t name = NumberAt(directory, at + 28, 2);
        sums.emplace(directory.substr(at + entrySize, name), NumberAt(directory, at + 16, 4));
        at += entrySize + name + NumberAt(directory, at + 30, 2) + NumberAt(directory, at + 32, 2);
    }
    return sums;
}

}  // namespace

std::unique_ptr<Archive> Archive::Open(const std::filesystem::path& path) {
    static const Library library;
    static std::atomic<int> count = 0;
    std::unique_ptr<ArchiveSource> bytes = ArchiveSource::Open(path);
    if (!bytes) {
        LogWarning(fmt::format("cannot read the archive {}", path.string()));
        return nullptr;
    }
    auto sums = ReadSums(*bytes);
    bytes->seek(bytes.get(), 0);
    // The same file can be open twice, so archives go by a number.
    const std::string place = std::to_string(++count);
    const std::string source = place + ".zip";
    if (PHYSFS_mountIo(bytes.get(), source.c_str(), place.c_str(), 1) == 0) {
        LogWarning(fmt::format("cannot read the archive {}: {}", path.string(), ErrorText()));
        return nullptr;
    }
    static_cast<void>(bytes.release());  // the library deletes it when the archive is unmounted
    return std::unique_ptr<Archive>(new Archive(place, source, std::move(sums)));
}

// An archive with an open file could not be unmounted, so Read() closes each file before it returns.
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
        const auto* data = reinterpret_cast<const Bytef*>(bytes.data());
        const auto sum = _sums.find(name);
        if (PHYSFS_readBytes(file.get(), bytes.data(), size) == size && sum != _sums.end() &&
            crc32_z(0, data, bytes.size()) == sum->second)
            return bytes;
    }
    LogWarning(fmt::format("{} is damaged in its archive", name));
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
