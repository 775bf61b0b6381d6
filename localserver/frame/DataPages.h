#pragma once
#include "base/Json.h"

#include <filesystem>
#include <map>
#include <string>

// The pages below "/data/", read at the start. Requests find them by name, so that no path from outside is
// opened.
class DataPages {
  public:
    struct Page {
        std::string Type{};
        std::string Body{};
    };

    // Takes every page (.json) and picture (.png) of the folder.
    explicit DataPages(const std::filesystem::path& folder);
    void Set(const std::string& name, const Json& page) { _pages[name] = {"application/json", page.Print()}; }
    // Null for an unknown page. Timed events without a page get an empty one, since clients ask until they
    // get it.
    const Page* Find(const std::string& name) const;

  private:
    std::map<std::string, Page> _pages{};
};
