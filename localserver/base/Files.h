#pragma once
#include "base/Json.h"

#include <filesystem>
#include <optional>
#include <string>

std::optional<std::string> ReadFile(const std::filesystem::path& path);
// Writes beside the old file and renames, so that a stop in the middle leaves the old one whole. Only the
// owner can read it.
void WriteFile(const std::filesystem::path& path, const std::string& text);

// Keeps a folder for this server alone, as long as it runs. Throws when another one has it.
class FolderLock {
  public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

  private:
    int _file;
};

// One JSON document of the server in its data folder.
class Document {
  public:
    explicit Document(std::filesystem::path path);
    // Null when there is none yet. A file that is there and cannot be read stops the server: going on would
    // write an empty state over it.
    Json Load() const;
    void Save(const Json& state);

  private:
    std::filesystem::path _path;
    std::string _written{};
};
