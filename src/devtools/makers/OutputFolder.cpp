/*
 * Decides whether a folder may be filled, and keeps the list in it in step with its files. Open
 * resolves the path, turns down forbidden places, reads the list of the last run and compares it
 * with what lies in the folder. Begin then swaps the old files for the new names, after which
 * Write takes just these. `_made` holds the names for this run, and the list on the disk hands
 * them to the next.
 */
#include "devtools/makers/OutputFolder.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Pattern.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

namespace fs = std::filesystem;

namespace {

constexpr const char* List = "made.txt";

// Resolves links in the part of the path that exists, so a folder that is yet to be made can be
// compared too. "a/b/" ends in an empty part, which would spoil the comparison in Holds, and
// becomes "a/b". On an error the path is empty; Holds takes that as holding everything, and Open
// refuses.
fs::path Whole(const fs::path& path) {
    std::error_code error;
    const fs::path whole = fs::weakly_canonical(path, error).lexically_normal();
    return whole.has_filename() ? whole : whole.parent_path();
}

// Compares whole parts of the paths, not letters: "/a/b" holds "/a/b/c" and itself, but not
// "/a/bc".
bool Holds(const fs::path& folder, const fs::path& other) {
    return std::ranges::mismatch(folder, other).in1 == folder.end();
}

std::string ReasonAgainst(const fs::path& folder) {
    const char* home = std::getenv("HOME");
    if (Holds(folder, Whole(fs::current_path()))) return "it holds this project";
    if (home && *home && Holds(folder, Whole(home))) return "it holds the home folder";
    return {};
}

}  // namespace

void OutputFolder::Refuse(const std::string& reason) { engine::LogInfo(Refusal + reason); }

std::optional<OutputFolder> OutputFolder::Open(const std::string& name) {
    const auto refuse = [](const std::string& reason) {
        Refuse(reason);
        return std::optional<OutputFolder>();
    };
    if (name.empty()) return refuse("no output folder is named");
    const fs::path path = Whole(engine::DataFolder().Path() / name);
    if (const std::string reason = ReasonAgainst(path); !reason.empty())
        return refuse("nothing is made in " + path.string() + ": " + reason);
    // The constructor reads the list, against which ForeignFile then tests.
    OutputFolder folder(path);
    if (const std::string foreign = folder.ForeignFile(); !foreign.empty())
        return refuse("nothing is made in " + path.string() + ": " + foreign + " is not from this tool");
    return folder;
}

std::string OutputFolder::SafeName(std::string_view text) {
    static const engine::Pattern blank("\\s"), others("[^\\p{L}\\p{Nd}_-]");
    // Blanks are replaced first, or the second pattern would drop them: "Old Hero #2" becomes
    // "Old_Hero_2". Dots go as well, so a file's ending must be added afterwards.
    return others.Replace(blank.Replace(std::string(text), "_"), "");
}

OutputFolder::OutputFolder(fs::path path) : _folder(std::move(path)) {
    if (!_folder.Has(List)) return;
    std::istringstream list(_folder.Read(List).value_or(""));
    for (std::string file; std::getline(list, file);) _made.insert(file);
}

std::string OutputFolder::ForeignFile() const {
    std::error_code error;
    if (!fs::exists(_folder.Path(), error)) return {};
    // The returned "it" completes the sentence that Open logs.
    if (!fs::is_directory(_folder.Path(), error)) return "it";
    _folder.DeleteDrafts();
    for (const auto& entry : fs::directory_iterator(_folder.Path())) {
        const std::string file = entry.path().filename();
        const bool isOwn = file == List || _made.contains(file);
        // A listed name is not enough: a folder or link of that name is foreign too.
        // is_regular_file follows links, hence the separate test for them.
        if (!isOwn || !entry.is_regular_file() || entry.is_symlink()) return file;
    }
    return {};
}

bool OutputFolder::Note(const std::set<std::string>& files) const {
    std::string list;
    for (const std::string& file : files) list += file + "\n";
    return _folder.Write(List, list);
}

// At each moment the list names all files in the folder, so that the next run knows them as its own, even if
// this run is broken off.
bool OutputFolder::Begin(const std::vector<std::string>& files) {
    const std::set<std::string> wanted(files.begin(), files.end());
    std::set<std::string> all = wanted;
    all.insert(_made.begin(), _made.end());
    // With old files a, b and new ones b, c, the list first names a, b, c; then a and b are
    // deleted, and the list shrinks to b, c.
    if (!Note(all)) return false;
    for (const std::string& file : _made)
        if (!_folder.Delete(file)) return false;
    _made = wanted;
    return Note(wanted);
}

bool OutputFolder::Write(const std::string& file, std::string_view bytes) const {
    // A file missing from the list would make the next Open refuse the folder.
    engine::Check(_made.contains(file), file + " was not announced");
    return _folder.Write(file, bytes);
}
