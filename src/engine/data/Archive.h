#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A zip file that is open for reading while this object lives. The file on the disk may be replaced or
// deleted meanwhile. Names that lead out of the archive find nothing, and damaged files are not read.
class Archive {
  public:
    // Null, with a line in the log, when the file is no whole zip file.
    static std::unique_ptr<Archive> Open(const std::filesystem::path& path);
    ~Archive();
    Archive(const Archive&) = delete;
    Archive& operator=(const Archive&) = delete;

    bool Has(std::string_view name) const;
    std::optional<std::string> Read(std::string_view name) const;
    // Names of the files that lie directly in a folder of the archive.
    std::vector<std::string> List(std::string_view folder = {}) const;

  private:
    using Sums = std::map<std::string, uint32_t, std::less<>>;
    Archive(std::string place, std::string source, Sums sums)
        : _place(std::move(place)), _source(std::move(source)), _sums(std::move(sums)) {}
    std::string Inside(std::string_view name) const;

    std::string _place;   // where PhysicsFS mounts the archive
    std::string _source;  // its name in PhysicsFS, needed to unmount it
    Sums _sums;           // checksum of each file
};

}  // namespace engine
