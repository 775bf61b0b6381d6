#pragma once
#include "base/Json.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// All stored records: by the name of their shelf, then by their key.
using Content = std::map<std::string, std::map<std::string, Json>>;

// The file in which the server stores everything, with a folder of copies beside it: at most one a day,
// of which the latest seven are kept.
class DataFile {
  public:
    explicit DataFile(const std::filesystem::path& folder);

    const std::filesystem::path& Path() const { return _file; }
    // The file's content. A damaged file is renamed. The newest readable copy replaces a damaged or missing
    // file, which is reported on stderr. None if there is no such copy either.
    std::optional<Content> Read() const;
    void Begin(const Content& content) const;
    // Copies the file, unless today's copy is less than 15 minutes old. Requests may write meanwhile.
    void Copy() const;

  private:
    using Days = std::vector<std::pair<std::string, std::filesystem::path>>;
    Days Copies() const;  // the newest first
    void LayAside() const;

    std::filesystem::path _file, _copies;
};
