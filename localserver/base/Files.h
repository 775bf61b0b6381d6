#pragma once
#include <filesystem>
#include <optional>
#include <string>

// Nothing where there is no file. Throws when there is one that cannot be read just now.
std::optional<std::string> ReadFile(const std::filesystem::path& path);
// Writes beside the old file and renames, so that a stop in the middle leaves the old one whole. Only the
// owner can read it.
void WriteFile(const std::filesystem::path& path, const std::string& text);
// The new file takes the place of the old one once it is on the disk: a loss of power leaves one of them
// whole.
void PutInPlace(const std::filesystem::path& beside, const std::filesystem::path& path);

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
