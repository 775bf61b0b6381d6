#pragma once
#include "engine/core/Object.h"
#include "engine/data/Archive.h"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A loaded bundle. Names come from servers: they are keys of its index, and never paths of the device. While
// this object exists, engine::ReadAsset finds its files, too: as "<bundle>/<path>", and as "<path>" alone, by
// which the files of a bundle name each other.
class ContentBundle {
  public:
    // None if the file is no whole bundle.
    static std::shared_ptr<ContentBundle> Open(const std::string& name, const std::filesystem::path& file);
    ~ContentBundle();
    ContentBundle(const ContentBundle&) = delete;
    ContentBundle& operator=(const ContentBundle&) = delete;

    // The whole path of a file by its path or, without folder and ending, by its bare name. Empty for none.
    std::string Find(std::string_view name) const;
    std::optional<std::string> Read(std::string_view path) const;
    std::vector<std::string> TemplateNames(std::string_view folder) const;  // in alphabetical order
    std::function<void()> OnDamaged{};  // called when a file of the bundle cannot be read
    // The name under which an asset is loaded, without its ending.
    std::string AssetName(std::string_view path) const;
    // A scene object to be copied; made when it is first asked for. None if the template's file is wrong,
    // with a line in the log.
    engine::Object* Template(const std::string& path);
    void ForgetTemplates() { _templates.clear(); }

    static constexpr const char* Index = "index";  // the file that lists all others, a line each

  private:
    ContentBundle() = default;
    std::string _name{};
    std::unique_ptr<engine::Archive> _archive{};
    int _source = 0;
    std::map<std::string, std::string, std::less<>> _paths{};
    std::map<std::string, std::unique_ptr<engine::Object>, std::less<>> _templates{};
};
