#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Files in one folder, by names such as "faces/bolt.png". A name that leads out of the folder is refused. A
// failure is logged and returned.
class Folder {
  public:
    explicit Folder(std::filesystem::path path) : _path(std::move(path)) {}

    const std::filesystem::path& Path() const { return _path; }
    // The path of a file with that name, which need not exist; none for a refused name.
    std::optional<std::filesystem::path> PathOf(std::string_view name) const;

    // Replaces the file in one step: a reader, or the next start after a kill, finds the old content or the
    // new. Only the user's own account can read the file and the folders that are made for it.
    bool Write(std::string_view name, std::string_view bytes) const;
    std::optional<std::string> Read(std::string_view name) const;  // a missing file is not logged
    bool Has(std::string_view name) const;
    // Names of the files that lie directly in the folder, or in its folder `below`, sorted.
    std::vector<std::string> List(std::string_view below = {}) const;
    // True when there is no such file afterwards.
    bool Delete(std::string_view name) const;
    // Gives a file another name in the folder, once its content is safe on the disk.
    bool Rename(std::string_view name, std::string_view newName) const;

    // Makes the folder and those above it.
    bool Create() const;
    // Deletes files that a killed client left half written directly in the folder. Only for a program that
    // has the folder to itself.
    void DeleteDrafts() const;

  private:
    std::filesystem::path _path;
};

}  // namespace engine
