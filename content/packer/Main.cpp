// pack_content SHIPPED FOLDER... TARGET: packs one bundle for each kind of content, and writes the list of
// their versions. A bundle holds the files of all folders FOLDER/<kind>, of which some may be missing. Prints
// how much players have to load, and fails when it is too much.
#include "common/Canvas.h"
#include "packer/Zip.h"

#include <openssl/evp.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <vector>

namespace {

namespace fs = std::filesystem;

// In the order in which the client loads them.
constexpr const char* Bundles[] = {"text",  "images", "portraits", "mapicons", "cards",
                                   "units", "obst",   "effects",   "levels",   "music"};

// The largest size of a group of bundles in MB.
struct Limit {
    const char* Name;
    double Most;
    std::vector<std::string> Bundles;
};
const Limit Limits[] = {{"images", 20, {"images"}},
                        {"portraits", 5, {"portraits"}},
                        {"cards", 9, {"cards"}},
                        {"levels", 16, {"levels"}},
                        {"units", 5, {"units"}},
                        {"music", 18, {"music"}},
                        {"others", 3, {"text", "mapicons", "obst", "effects"}}};
constexpr double MostShipped = 30;

std::string Digest(const std::string& bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr);
    std::string text;
    for (unsigned i = 0; i < length; ++i) {
        char two[3];
        std::snprintf(two, sizeof two, "%02x", digest[i]);
        text += two;
    }
    return text;
}

// Folders are compared too, since removing a file changes only its folder.
bool IsUpToDate(const std::vector<fs::path>& sources, const fs::path& versions) {
    if (!fs::exists(versions)) return false;
    const fs::file_time_type packed = fs::last_write_time(versions);
    for (const fs::path& source : sources) {
        if (!fs::exists(source)) continue;
        if (fs::last_write_time(source) > packed) return false;
        if (!fs::is_directory(source)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(source))
            if (entry.last_write_time() > packed) return false;
    }
    return true;
}

// Writes the bundle again if one of its files or the packer is newer.
void PackBundle(const std::string& name, const std::vector<fs::path>& folders, const fs::path& bundle) {
    std::vector<fs::path> all{"/proc/self/exe"};
    for (const fs::path& folder : folders) all.push_back(folder / name);
    if (IsUpToDate(all, bundle)) return;
    const fs::file_time_type start = fs::file_time_type::clock::now();
    std::map<std::string, fs::path> files;
    for (const fs::path& folder : folders) {
        if (!fs::exists(folder / name)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(folder / name)) {
            if (!entry.is_regular_file()) continue;
            const std::string path = fs::relative(entry.path(), folder / name).generic_string();
            if (!files.emplace(path, entry.path()).second)
                throw std::runtime_error(name + " has two files " + path);
        }
    }
    Zip zip;
    std::string index;
    for (const auto& [path, file] : files) index += path + "\n";
    zip.Add("index", index);
    for (const auto& [path, file] : files) zip.Add(path, art::ReadWhole(file));
    art::WriteIfChanged(bundle, zip.Finish());
    fs::last_write_time(bundle, start);
}

void Pack(const std::vector<fs::path>& folders, const fs::path& target) {
    fs::create_directories(target);
    std::string versions;
    for (const std::string name : Bundles) {
        const fs::path bundle = target / (name + ".kelb");
        PackBundle(name, folders, bundle);
        const std::string bytes = art::ReadWhole(bundle);
        versions += std::string(versions.empty() ? "" : ",") + "\n    {\"name\":\"" + name +
                    ".kelb\",\"hash128\":\"" + Digest(bytes) +
                    "\",\"version\":1,\"size\":" + std::to_string(bytes.size()) + "}";
    }
    art::WriteIfChanged(target / "versions.json", "{\"assets\":[" + versions + "\n]}\n");
}

// Compressed size, as in the package that a player installs; kept in a file until something changes.
uintmax_t SizeOfShipped(const fs::path& shipped) {
    const fs::path note = shipped.string() + ".size";
    if (!IsUpToDate({shipped, "/proc/self/exe"}, note)) {
        const fs::file_time_type start = fs::file_time_type::clock::now();
        Zip package;
        for (const auto& entry : fs::recursive_directory_iterator(shipped))
            if (entry.is_regular_file()) package.Add(entry.path().string(), art::ReadWhole(entry.path()));
        art::WriteIfChanged(note, std::to_string(package.Finish().size()));
        fs::last_write_time(note, start);
    }
    return std::stoull(art::ReadWhole(note));
}

void CheckSizes(const fs::path& shipped, const fs::path& target) {
    std::string sizes, tooLarge;
    const auto check = [&](const std::string& name, uintmax_t bytes, double most) {
        char line[80];
        std::snprintf(line, sizeof line, "%s %.1f of %.0f", name.c_str(), double(bytes) / 1e6, most);
        sizes += (sizes.empty() ? "" : ", ") + std::string(line);
        if (double(bytes) / 1e6 > most) tooLarge += " " + name;
    };
    for (const Limit& limit : Limits) {
        uintmax_t bytes = 0;
        for (const std::string& bundle : limit.Bundles) bytes += fs::file_size(target / (bundle + ".kelb"));
        check(limit.Name, bytes, limit.Most);
    }
    check("shipped", SizeOfShipped(shipped), MostShipped);
    std::printf("MB: %s\n", sizes.c_str());
    if (!tooLarge.empty()) throw std::runtime_error("too large for players:" + tooLarge);
}

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count < 4) throw std::runtime_error("pack_content SHIPPED FOLDER... TARGET");
        Pack({arguments + 2, arguments + count - 1}, arguments[count - 1]);
        CheckSizes(arguments[1], arguments[count - 1]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
