#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Files in one folder, by names such as "faces/bolt.png". A name that leads out of the folder is refused.
// What fails is logged and told by the result.
class Folder {
  public:
    explicit Folder(std::filesystem::path path) : _path(std::move(path)) {}

    const std::filesystem::path& Path() const { return _path; }
    // Where a file of that name lies or would lie; none for a refused name.
    std::optional<std::filesystem::path> PathOf(std::string_view name) const;

    // A process that reads meanwhile, or after a kill at any moment, finds the old content or the new. Only
    // the user's own account can read the file and the folders that are made for it.
    bool Write(std::string_view name, std::string_view bytes) const;
    std::optional<std::string> Read(std::string_view name) const;
    bool Has(std::string_view name) const;
    // Names of the files that lie directly in the folder, or in one below it, in the order of their letters.
    std::vector<std::string> List(std::string_view below = {}) const;
    // True when there is no such file afterwards.
    bool Delete(std::string_view name) const;
    // Gives a file another name in the folder, once its content is safe on the disk.
    bool Rename(std::string_view name, std::string_view newName) const;

    // Makes the folder and those above it.
    bool Create() const;
    // Files that were being written in it when a client was killed. Only for who has the folder alone.
    void DeleteDrafts() const;

  private:
    std::filesystem::path _path;
};

}  // namespace engine
