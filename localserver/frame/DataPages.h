#pragma once
#include "base/Json.h"

#include <filesystem>
#include <map>
#include <string>

// The files below "/data/": an index made at the start. A request names a key of it, never a path.
class DataPages {
  public:
    struct Page {
        std::string Type{};
        std::string Body{};
    };

    // Takes every page (.json) and picture (.png) of the folder.
    explicit DataPages(const std::filesystem::path& folder);
    void Set(const std::string& name, const Json& page) { _pages[name] = {"application/json", page.Print()}; }
    // None when there is no such page. A timed event without a page of its own has an empty one: clients ask
    // for it until they get it.
    const Page* Find(const std::string& name) const;

  private:
    std::map<std::string, Page> _pages{};
};
