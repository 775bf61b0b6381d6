// The typed look-ups of the content loader.
#include "content/AssetBundleManager.h"
#include "engine/core/AssetFiles.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

#include <filesystem>
#include <set>

namespace {

constexpr const char* Ending = ".kelb";

}  // namespace

// A null bundle in the pair means a miss, so callers test only that. The shared pointer keeps the
// bundle alive while the caller reads from it, even if the map drops its entry meanwhile. An empty
// name is a miss without a log line.
std::pair<std::shared_ptr<ContentBundle>, std::string> AssetBundleManager::Locate(const std::string& bundle,
                                                                                  const std::string& path,
                                                                                  std::string_view name) {
    if (name.empty()) return {};
    // Without an instance there is no map to search and the iterator is a default one that must
    // not be compared, so the test of Instance has to stay first in the condition below.
    const auto found =
        Instance ? Instance->_bundles.find(bundle + Ending) : decltype(Instance->_bundles.find(""))();
    if (!Instance || found == Instance->_bundles.end()) {
        engine::LogInfo("BUNDLE MISSING: " + bundle + Ending);
        return {};
    }
    const std::string whole = found->second->Find(path);
    if (whole.empty() && bundle != "cards")
        engine::LogInfo("ASSET LoadAsset " + std::string(name) + ": FAIL\n" + bundle + Ending + " : " + path);
    return {whole.empty() ? nullptr : found->second, whole};
}

// Builds an exact index path: the folder "Heroes" and the name "knight" give "Heroes/knight.tmpl".
// The bundle owns the result, so the pointer is valid only until the bundle goes or ForgetUnused
// is called.
engine::Object* AssetBundleManager::FindTemplate(const char* bundle, Location folder, std::string_view name) {
    const std::string path = Instance ? (*Instance).*folder + "/" + std::string(name) + ".tmpl" : "";
    const auto [found, whole] = Locate(bundle, path, name);
    return found ? found->Template(whole) : nullptr;
}

void AssetBundleManager::ForgetUnused() {
    if (!Instance) return;
    // Templates go first: what they hold is still in use until they are destroyed.
    for (const auto& [name, bundle] : Instance->_bundles)
        if (bundle) bundle->ForgetTemplates();
    engine::Texture::ReleaseUnseen();
    engine::ForgetUnusedAssets();
}

engine::Object* AssetBundleManager::PlayEffect(std::string_view name) {
    return FindTemplate("effects", &AssetBundleManager::LocationEffectsPlay, name);
}
engine::Object* AssetBundleManager::AttackEffect(std::string_view name) {
    return FindTemplate("effects", &AssetBundleManager::LocationEffectsAttack, name);
}
engine::Object* AssetBundleManager::OngoingEffect(std::string_view name) {
    return FindTemplate("effects", &AssetBundleManager::LocationEffectsOngoing, name);
}

// Takes a bare name and lets the index of the bundle supply folder and ending, so the Location
// fields play no part here.
std::shared_ptr<engine::Sprite> AssetBundleManager::BareSprite(const char* bundle, std::string_view name) {
    const auto [found, whole] = Locate(bundle, std::string(name), name);
    return found ? engine::Sprite::Load(found->AssetName(whole)) : nullptr;
}

std::shared_ptr<engine::Sprite> AssetBundleManager::GetImage(std::string_view name) {
    const std::string folder = Instance ? Instance->LocationImages : "";
    // An empty folder must not leave a leading slash, because the index is matched exactly:
    // "sword" becomes "icons/sword.png" with the folder "icons", and "sword.png" with none.
    const auto [found, whole] =
        Locate("images", (folder.empty() ? "" : folder + "/") + std::string(name) + ".png", name);
    return found ? engine::Sprite::Load(found->AssetName(whole)) : nullptr;
}

std::optional<std::string> AssetBundleManager::GetText(std::string_view name) {
    const std::string folder = Instance ? Instance->LocationText : "";
    const auto [found, whole] =
        Locate("text", (folder.empty() ? "" : folder + "/") + std::string(name) + ".json", name);
    return found ? found->Read(whole) : std::nullopt;
}

std::shared_ptr<engine::Texture> AssetBundleManager::GetCardImage(std::string_view hash) {
    const auto [found, whole] = Locate("cards", std::string(hash), hash);
    // Read accepts only the full path that Locate has found; a bare hash would give nothing.
    const std::optional<std::string> picture = found ? found->Read(whole) : std::nullopt;
    return picture ? engine::Texture::Decode(*picture, whole) : nullptr;
}

std::shared_ptr<engine::Sprite> AssetBundleManager::GetPortrait(std::string_view name) {
    return BareSprite("portraits", name);
}
// Searches the same bundle as GetPortrait in the same way, so one name gives the same picture from
// both.
std::shared_ptr<engine::Sprite> AssetBundleManager::GetPortraitHero(std::string_view name) {
    return BareSprite("portraits", name);
}
std::shared_ptr<engine::Sprite> AssetBundleManager::GetMapIcon(std::string_view name) {
    return BareSprite("mapicons", name);
}

std::string AssetBundleManager::GetMusic(std::string_view name) {
    const auto [found, whole] = Locate("music", std::string(name), name);
    return found ? found->AssetName(whole) : "";
}

std::vector<std::string> AssetBundleManager::GetNames(const std::string& bundle, std::string_view folder) {
    if (!Instance) return {};
    const auto found = Instance->_bundles.find(bundle + Ending);
    return found == Instance->_bundles.end() ? std::vector<std::string>()
                                             : found->second->TemplateNames(folder);
}

std::vector<std::string> AssetBundleManager::GetAssetsInFolder(std::string_view folder,
                                                               std::string_view ending) {
    if (!engine::Device::IsDebugBuild()) return {};
    std::set<std::string> names;
    // Both folders are relative to the working directory and are searched without their
    // subfolders. The set merges a name found in both and sorts the result. With `missing`, an
    // absent folder gives an empty loop instead of an exception. `ending` needs its dot, as in
    // ".json", because extension() includes it.
    for (const char* sources : {"content/authored", "build/content/bundles"}) {
        std::error_code missing;
        for (const auto& file :
             std::filesystem::directory_iterator(std::filesystem::path(sources) / folder, missing))
            if (file.path().extension() == ending) names.insert(file.path().stem());
    }
    return {names.begin(), names.end()};
}
