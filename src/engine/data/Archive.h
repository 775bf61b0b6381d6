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

// A zip file that is open for reading, from Open until its end. The file on the disk may be replaced or
// deleted meanwhile. Names that lead out of the archive find nothing, and neither do those of damaged files.
class Archive {
  public:
    // Null, with a line in the log, when it is no whole zip file.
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

    std::string _place;   // the folder in which the library shows its files
    std::string _source;  // the name that takes it out of the library again
    Sums _sums;           // checksum of each file
};

}  // namespace engine
