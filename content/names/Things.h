#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

// All pictures, models and sounds of the client. Each is named by its file without the ending:
// "units/Heroes/fighter" in a bundle, "shipped/ui/panel" for one that ships with the client.
class Things {
  public:
    Things(const std::filesystem::path& bundles, const std::filesystem::path& authored,
           const std::filesystem::path& shipped);

    bool Has(const std::string& name) const { return _names.count(name) > 0; }
    // Whether the client ships a folder with this name, such as "ui". Then "ui/panel" is the name of a file,
    // not the path of an object in a scene.
    bool IsShippedFolder(const std::string& name) const { return _shippedFolders.count(name) > 0; }
    // The client finds some pictures and sounds by their names without a folder or bundle: a line for each
    // two files that share such a name.
    const std::vector<std::string>& Twins() const { return _twins; }

  private:
    std::set<std::string> _names{};
    std::set<std::string> _shippedFolders{};
    std::vector<std::string> _twins{};
};
