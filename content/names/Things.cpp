#include "names/Things.h"

#include <map>

namespace fs = std::filesystem;

Things::Things(const fs::path& bundles, const fs::path& authored, const fs::path& shipped) {
    const auto collect = [&](const fs::path& top, const std::string& under, const auto& visit) {
        for (const auto& entry : fs::recursive_directory_iterator(top)) {
            if (!entry.is_regular_file()) continue;
            const fs::path file = fs::relative(entry.path(), top);
            _names.insert(under + fs::path(file).replace_extension().generic_string());
            visit(file);
        }
    };
    std::map<std::string, std::string> bare;
    const std::set<std::string> shared{"cards", "portraits", "mapicons", "music"};
    collect(bundles, "", [&](const fs::path& file) {
        if (!shared.count(*file.begin())) return;
        const auto [other, isNew] = bare.emplace(file.stem(), file.string());
        if (!isNew) _twins.push_back(other->second + " and " + file.string() + " have one name");
    });
    collect(authored, "", [](const fs::path&) {});
    collect(shipped, "shipped/", [&](const fs::path& file) { _shippedFolders.insert(*file.begin()); });
}
