#pragma once
#include "base/Json.h"

#include <filesystem>
#include <optional>
#include <string>

std::optional<std::string> ReadFile(const std::filesystem::path& path);
// What somebody has written by hand; null without a file. A slip stops the server, and is told with its line.
Json ReadAuthored(const std::filesystem::path& path);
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

// A large JSON document of the server that grows by what changes: the first line is the whole, each further
// line a change of it.
class Ledger {
  public:
    explicit Ledger(std::filesystem::path path);
    // The whole, which is one line again from then on. Stops the server when it cannot be read, as a Document
    // does.
    Json Load() const;
    // A patch. Whenever the server ends, it stands there whole or not at all.
    void Add(const Json& change);

  private:
    std::filesystem::path _path;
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
