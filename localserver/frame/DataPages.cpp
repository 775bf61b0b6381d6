/*
 * Reads a folder of pages and pictures into memory once and then serves them by their path
 * relative to that folder.
 */
#include "frame/DataPages.h"

#include "base/Files.h"
#include "base/authored/Authored.h"

DataPages::DataPages(const std::filesystem::path& folder) {
    if (!std::filesystem::is_directory(folder)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        // Has forward slashes on every platform, as in "events/event_7.json".
        const std::string name = entry.path().lexically_relative(folder).generic_string();
        if (name.ends_with(".png")) _pages[name] = {"image/png", ReadFile(entry.path()).value_or("")};
        if (name.ends_with(".json")) Set(name, ReadAuthored(entry.path()));
    }
}

const DataPages::Page* DataPages::Find(const std::string& name) const {
    // Static, since Find hands out a pointer to it that must outlive the call.
    static const Page Empty{"application/json", "{}"};
    const auto page = _pages.find(name);
    if (page != _pages.end()) return &page->second;
    return name.starts_with("events/event_") ? &Empty : nullptr;
}
