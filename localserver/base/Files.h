#pragma once
#include <filesystem>
#include <optional>
#include <string>

// The file's text; none if there is no file. Throws when the file exists but cannot be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);
// Writes a new file beside the old one and renames it: a stop in the middle leaves the old one whole. Only
// this system user can read the file.
void WriteFile(const std::filesystem::path& path, const std::string& text);
// The new file takes the place of the old one once it is on the disk: a loss of power leaves one of them
// whole.
void PutInPlace(const std::filesystem::path& beside, const std::filesystem::path& path);

// Locks a folder for as long as this server runs. Throws when another server has locked it.
class FolderLock {
  public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

  private:
    int _file;
};
