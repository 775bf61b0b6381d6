#pragma once
#include "base/Json.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// Everything that is kept: the records of each shelf by their keys.
using Content = std::map<std::string, std::map<std::string, Json>>;

// The one file in which the server keeps everything, with a copy of each day beside it.
class DataFile {
  public:
    explicit DataFile(const std::filesystem::path& folder);

    const std::filesystem::path& Path() const { return _file; }
    // What it holds. A file that cannot be read is laid aside, and the newest copy that can be is taken; the
    // server says so. Nothing when there is neither.
    std::optional<Content> Read() const;
    void Begin(const Content& content) const;
    // Of the file as it is now, unless today has one. Others may write meanwhile.
    void Copy() const;

  private:
    using Days = std::vector<std::pair<std::string, std::filesystem::path>>;
    Days Copies() const;  // the newest first
    void LayAside() const;

    std::filesystem::path _file, _copies;
};
