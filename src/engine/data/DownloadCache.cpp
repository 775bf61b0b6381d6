/*
 * Keeps downloads in one folder, where the file name alone tells their state. A download is
 * written under the name from PathForDownload() and becomes visible to Find() when Store() renames
 * it to version and name. Names are checked before they are used on the folder, so a refused one
 * touches no file.
 */
#include "engine/data/DownloadCache.h"

#include "engine/core/Log.h"

#include <fmt/format.h>

namespace engine {
namespace {

// A cached file is named by version and name: the version has a fixed length, so no name is taken for
// another.
constexpr size_t VersionLength = 32;

std::string FileName(const Hash128& version, std::string_view name) {
    return fmt::format("{}-{}", version.ToString(), name);
}
constexpr std::string_view Unfinished = "download-";
std::string DownloadName(std::string_view name) { return fmt::format("{}{}", Unfinished, name); }

bool IsPlain(std::string_view name) {
    // The length 3 is given so that the zero character counts; a plain literal would end before
    // it.
    if (!name.empty() && name.find_first_of(std::string_view("/\\\0", 3)) == name.npos) return true;
    LogWarning(fmt::format("refused the download name \"{}\"", name));
    return false;
}

}  // namespace

std::optional<std::filesystem::path> DownloadCache::Find(std::string_view name,
                                                         const Hash128& version) const {
    if (!IsPlain(name) || !_folder.Has(FileName(version, name))) return {};
    return _folder.PathOf(FileName(version, name));
}

std::optional<std::filesystem::path> DownloadCache::PathForDownload(std::string_view name) const {
    if (!IsPlain(name)) return {};
    _folder.Create();  // if this fails, the download reports that it can't be written
    return _folder.PathOf(DownloadName(name));
}

bool DownloadCache::Store(std::string_view name, const Hash128& version) const {
    const std::string file = FileName(version, name);
    // The rename comes first, so a failed one leaves the older versions in place.
    if (!IsPlain(name) || !_folder.Rename(DownloadName(name), file)) return false;
    RemoveOthers(name, file);
    return true;
}

void DownloadCache::DeleteUnfinished() const {
    for (const std::string& file : _folder.List())
        if (file.starts_with(Unfinished)) _folder.Delete(file);
}

bool DownloadCache::Remove(std::string_view name) const { return IsPlain(name) && RemoveOthers(name, {}); }

bool DownloadCache::Clear() const {
    bool isEmpty = true;
    // With &= the remaining files are still tried after a failure.
    for (const std::string& file : _folder.List()) isEmpty &= _folder.Delete(file);
    return isEmpty;
}

bool DownloadCache::RemoveOthers(std::string_view name, std::string_view kept) const {
    bool areGone = true;
    for (const std::string& file : _folder.List()) {
        // For "cards.kelb" the length must be 32 + 1 + 10 = 43, so a file of "my-cards.kelb", with
        // 46, is left alone although it ends the same.
        const bool isOfName = file.size() == VersionLength + 1 + name.size() && file.ends_with(name) &&
                              file[VersionLength] == '-';
        if (isOfName && file != kept) areGone &= _folder.Delete(file);
    }
    return areGone;
}

}  // namespace engine
