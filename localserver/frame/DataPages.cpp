#include "frame/DataPages.h"

#include "base/Files.h"

#include <stdexcept>

void DataPages::Load(const std::filesystem::path& folder) {
    if (!std::filesystem::is_directory(folder)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".json") continue;
        const Json page = Json::Parse(ReadFile(entry.path()).value_or(""));
        if (page.IsNull()) throw std::runtime_error("not JSON: " + entry.path().string());
        Set(entry.path().lexically_relative(folder).replace_extension().generic_string(), page);
    }
}

const std::string* DataPages::Find(const std::string& name) const {
    static const std::string Empty = "{}";
    const auto page = _pages.find(name);
    if (page != _pages.end()) return &page->second;
    return name.starts_with("events/event_") ? &Empty : nullptr;
}
