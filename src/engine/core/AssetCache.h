#pragma once
#include "engine/core/AssetFiles.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// Whether ForgetUnusedAssets may drop assets that are no longer used. WhenUnused is only for static caches:
// ForgetUnusedAssets goes on calling the cache until the client ends.
enum class Forget { Never, WhenUnused };

// Assets by name: each is read once and shared. A missing asset has a placeholder and is looked for again
// when the asset sources change. An asset of a content bundle is read again once the bundle is gone.
template <class T>
class AssetCache {
  public:
    // `mayGo` tells whether an unused asset may be dropped. Without `mayGo`, every unused asset may be
    // dropped. Placeholders and assets that Set() has given always stay.
    explicit AssetCache(Forget forget = Forget::Never, bool (*mayGo)(const T&) = nullptr) : _mayGo(mayGo) {
        if (forget == Forget::WhenUnused) OnForgetUnusedAssets([this] { return ForgetUnused(); });
    }
    AssetCache(const AssetCache&) = delete;
    AssetCache& operator=(const AssetCache&) = delete;

    // `read` logs a missing asset and returns none; `placeholder` always returns an asset.
    template <class Read, class Placeholder>
    std::shared_ptr<T> Get(std::string_view name, Read&& read, Placeholder&& placeholder) {
        const auto found = _known.find(name);
        if (found != _known.end()) {
            const Entry& entry = found->second;
            const bool isGone = entry.Source != 0 && !IsAssetSource(entry.Source);
            if (!isGone && (!entry.IsMissing || entry.LookedIn == AssetPlaces())) {
                // an asset that is made of this one counts as read from the same source
                NoteAssetSource(entry.Source);
                return entry.Asset;
            }
        }
        Entry entry{read(), AssetPlaces()};
        entry.Source = LastAssetSource();
        entry.IsMissing = !entry.Asset;
        entry.WasRead = !entry.IsMissing;
        if (entry.IsMissing) entry.Asset = placeholder();
        return _known.insert_or_assign(std::string(name), std::move(entry)).first->second.Asset;
    }
    void Set(std::string_view name, std::shared_ptr<T> asset) {
        _known.insert_or_assign(std::string(name), Entry{std::move(asset)});
    }
    template <class Test>
    const T* FindIf(Test&& test) const {
        for (const auto& [name, entry] : _known)
            if (test(*entry.Asset)) return entry.Asset.get();
        return nullptr;
    }

  private:
    struct Entry {
        std::shared_ptr<T> Asset{};
        int LookedIn = 0;
        int Source = 0;
        bool IsMissing = false, WasRead = false;
    };
    bool ForgetUnused() {
        return std::erase_if(_known, [this](const auto& known) {
                   const Entry& entry = known.second;
                   return entry.WasRead && entry.Asset.use_count() == 1 && (!_mayGo || _mayGo(*entry.Asset));
               }) > 0;
    }
    bool (*_mayGo)(const T&);
    std::map<std::string, Entry, std::less<>> _known{};
};

}  // namespace engine
