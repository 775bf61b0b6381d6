#pragma once
#include "engine/data/Folder.h"
#include "engine/data/Hash128.h"

#include <filesystem>
#include <optional>
#include <string_view>

namespace engine {

// Downloaded files that the next start finds again, by name ("cards.kelb") and version. One version of each
// name is kept.
class DownloadCache {
  public:
    explicit DownloadCache(std::filesystem::path folder) : _folder(std::move(folder)) {}

    bool IsCached(std::string_view name, const Hash128& version) const {
        return Find(name, version).has_value();
    }
    // The path of the file, for opening it.
    std::optional<std::filesystem::path> Find(std::string_view name, const Hash128& version) const;

    // A download is saved under this path first. None when the name is refused.
    std::optional<std::filesystem::path> PathForDownload(std::string_view name) const;
    // Moves the finished download of that name into the cache and deletes other versions of it.
    bool Store(std::string_view name, const Hash128& version) const;

    // Deletes downloads that a killed client left unfinished. Call it before the first download of a run.
    void DeleteUnfinished() const;
    // Deletes every version of the name: for a file that turned out to be broken.
    bool Remove(std::string_view name) const;
    // False when something could not be deleted.
    bool Clear() const;

  private:
    bool RemoveOthers(std::string_view name, std::string_view kept) const;

    Folder _folder;
};

}  // namespace engine
