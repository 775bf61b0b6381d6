/*
 * Picks the data folder from the environment on first use and holds it in one object.
 * SetDataFolder() assigns to that object, so references from DataFolder() stay valid and show the
 * new folder.
 */
#include "engine/data/Files.h"

#include <cstdlib>

namespace engine {
namespace {

std::filesystem::path Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

std::filesystem::path UsualPlace() {
    if (auto path = Setting("QUILLVANE_DATA"); !path.empty()) return path;
    // A relative path is skipped here, as if it were unset.
    if (const auto path = Setting("XDG_DATA_HOME"); path.is_absolute()) return path / "quillvane";
    if (const auto path = Setting("HOME"); path.is_absolute()) return path / ".local/share/quillvane";
    return "quillvane-data";
}

Folder& Current() {
    static Folder folder(UsualPlace());
    return folder;
}

}  // namespace

const Folder& DataFolder() { return Current(); }
void SetDataFolder(std::filesystem::path path) { Current() = Folder(std::move(path)); }

}  // namespace engine
