/*
 * Finds an asset's bytes in the folders first and then in the added sources, lowest number first,
 * and notes where the last successful read came from. AssetCache takes that note right after its
 * read to tie the asset to its source, and compares the count of changes to decide whether a
 * missing asset is worth another look. This state is global and has no lock, so calls from several
 * threads must not overlap.
 */
#include "engine/core/AssetFiles.h"

#include "engine/core/Numbers.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <utility>
#include <vector>
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace engine {
namespace {

int changes = 0;
int lastNumber = 0;  // never given twice: assets of a removed source are recognised by its number
int lastSource = 0;

std::map<int, AssetSource>& Sources() {
    static std::map<int, AssetSource> sources;
    return sources;
}

// Built at the first call, because static caches register from their constructors, which may run
// before this file's own statics exist.
std::vector<std::function<bool()>>& Forgetful() {
    static std::vector<std::function<bool()>> caches;
    return caches;
}

// Compares whole parts: "a/../b" is refused, "a..b/c" passes. A leading slash is refused because
// joining an absolute path to a folder would discard the folder.
bool StaysInside(std::string_view path) {
    for (const std::string_view part : SplitText(path, '/'))
        if (part == "..") return false;
    return !path.starts_with('/');
}

}  // namespace

std::optional<std::string> ReadAsset(std::string_view path) {
    if (!StaysInside(path)) return {};
    const char* given = std::getenv("QUILLVANE_ASSETS");
    for (const std::string_view folder : SplitText(given ? given : "assets:build/content/shipped", ':')) {
        const std::filesystem::path file = std::filesystem::path(folder) / path;
        std::error_code error;
        if (!std::filesystem::is_regular_file(file, error)) continue;
        std::ifstream stream(file, std::ios::binary);
        const auto size = std::filesystem::file_size(file, error);
        if (!stream || error) continue;
        lastSource = 0;
        std::string bytes(size, '\0');
        stream.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
        // Keeps only what was really read, in case the file shrank after its size was taken.
        bytes.resize(static_cast<size_t>(stream.gcount()));
        return bytes;
    }
    for (const auto& [number, source] : Sources())
        if (auto bytes = source(path)) {
            // Set after the source has returned, so that a read made inside it cannot leave
            // another number here.
            lastSource = number;
            return bytes;
        }
    return {};
}

int AddAssetSource(AssetSource source) {
    // Counts up before use, so the first source gets 1 and 0 stays free to mean a folder.
    Sources().emplace(++lastNumber, std::move(source));
    ++changes;
    return lastNumber;
}

void RemoveAssetSource(int number) {
    Sources().erase(number);
    ++changes;
}

int AssetPlaces() { return changes; }
int LastAssetSource() { return lastSource; }
void NoteAssetSource(int number) { lastSource = number; }
bool IsAssetSource(int number) { return Sources().contains(number); }

void OnForgetUnusedAssets(std::function<bool()> forget) { Forgetful().push_back(std::move(forget)); }

void ForgetUnusedAssets() {
    for (bool forgot = true; forgot;) {
        forgot = false;
        // Unlike ||, |= calls every function even after one has dropped something. The loop ends
        // with a round in which none did.
        for (const auto& forget : Forgetful()) forgot |= forget();
    }
#ifdef __GLIBC__
    ::malloc_trim(0);  // also returns freed memory between used blocks to the system
#endif
}

}  // namespace engine
