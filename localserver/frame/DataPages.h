#pragma once
#include "base/Json.h"

#include <filesystem>
#include <map>
#include <string>

// The pages below "/data/": an index made at the start. A request names a key of it, never a path.
class DataPages {
  public:
    // Takes every .json file of the folder; a page is named by its path below it, without the extension.
    void Load(const std::filesystem::path& folder);
    void Set(const std::string& name, const Json& page) { _pages[name] = page.Print(); }
    // None when there is no such page. A timed event without a page of its own has an empty one: clients ask
    // for it until they get it.
    const std::string* Find(const std::string& name) const;

  private:
    std::map<std::string, std::string> _pages{};
};
