/*
 * Reads an archive through its index and hands out its files as bytes, asset names and template
 * objects. Open fills one map that leads from full paths and bare names to full paths; Find turns
 * either into the full path that Read and Template take. While the bundle lives, a source
 * registered with the engine answers asset requests through the same Read.
 */
#include "content/ContentBundle.h"

#include "engine/authored/Loader.h"
#include "engine/core/AssetFiles.h"
#include "engine/core/Log.h"
#include "foundation/text/Util.h"

std::shared_ptr<ContentBundle> ContentBundle::Open(const std::string& name,
                                                   const std::filesystem::path& file) {
    std::shared_ptr<ContentBundle> bundle(new ContentBundle);
    bundle->_name = name;
    bundle->_archive = engine::Archive::Open(file);
    const auto index = bundle->_archive ? bundle->_archive->Read(Index) : std::nullopt;
    if (!index) return nullptr;
    for (const std::string_view path : Util::Split(*index, '\n')) {
        if (path.empty()) continue;
        // For "Heroes/knight.tmpl" this is 7 and the dot is at 13, which leaves the six characters
        // "knight".
        const size_t folder = path.rfind('/') == std::string_view::npos ? 0 : path.rfind('/') + 1;
        const std::string_view bare = path.substr(folder, path.rfind('.') - folder);
        // A full path replaces an equal bare name of an earlier file, while among files that share
        // a bare name the first one listed keeps it.
        bundle->_paths.insert_or_assign(std::string(path), std::string(path));
        bundle->_paths.emplace(std::string(bare), std::string(path));
    }
    // The destructor removes the source, so `raw` is valid whenever the source is called.
    bundle->_source = engine::AddAssetSource([raw = bundle.get()](std::string_view path) {
        const std::string start = raw->_name + "/";
        if (path.starts_with(start))
            if (auto bytes = raw->Read(path.substr(start.size()))) return bytes;
        return raw->Read(path);
    });
    return bundle;
}

ContentBundle::~ContentBundle() {
    _templates.clear();
    if (_source != 0) engine::RemoveAssetSource(_source);
}

std::string ContentBundle::Find(std::string_view name) const {
    const auto found = _paths.find(name);
    return found == _paths.end() ? "" : found->second;
}

std::optional<std::string> ContentBundle::Read(std::string_view path) const {
    const auto found = _paths.find(path);
    // A bare name is a key too, but its value differs from it, so it is refused here without a
    // call of OnDamaged.
    if (found == _paths.end() || found->second != path) return {};
    auto bytes = _archive->Read(path);
    if (!bytes && OnDamaged) OnDamaged();
    return bytes;
}

std::vector<std::string> ContentBundle::TemplateNames(std::string_view folder) const {
    constexpr std::string_view Ending = ".tmpl";
    const std::string start = std::string(folder) + "/";
    std::vector<std::string> names;
    // The map is sorted, so the paths in the folder are adjacent and the first other key ends the
    // search.
    for (auto path = _paths.lower_bound(start); path != _paths.end() && path->first.starts_with(start);
         ++path)
        if (path->first.ends_with(Ending))
            names.push_back(
                path->first.substr(start.size(), path->first.size() - start.size() - Ending.size()));
    return names;
}

std::string ContentBundle::AssetName(std::string_view path) const {
    return _name + "/" + std::string(path.substr(0, path.rfind('.')));
}

engine::Object* ContentBundle::Template(const std::string& path) {
    // The entry stays even if reading or parsing fails: a bad template then gives null without
    // another attempt until ForgetTemplates.
    const auto [entry, isNew] = _templates.try_emplace(path);
    const auto text = isNew ? Read(path) : std::nullopt;
    if (text)
        engine::Guard("template " + path, [&, &made = entry->second] {
            made = engine::MakeTemplate(engine::ParseNode(*text, path));
        });
    return entry->second.get();
}
