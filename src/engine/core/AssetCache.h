#pragma once
#include "engine/core/AssetFiles.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// What was read and is no longer used may go with ForgetUnusedAssets: it can be read again. A cache that lets
// it go is static.
enum class Forget { Never, WhenUnused };

// Assets by name: each is read once and shared. What was missing is looked for again as soon as there are new
// places to look in; until then a placeholder stands for it. What came from a content bundle is read anew
// once that is gone.
template <class T>
class AssetCache {
  public:
    // `mayGo`: which of them; none for all.
    explicit AssetCache(Forget forget = Forget::Never, bool (*mayGo)(const T&) = nullptr) : _mayGo(mayGo) {
        if (forget == Forget::WhenUnused) OnForgetUnusedAssets([this] { return ForgetUnused(); });
    }
    AssetCache(const AssetCache&) = delete;
    AssetCache& operator=(const AssetCache&) = delete;

    // `read` gives none for what is missing, after it has told the log; `placeholder` never does.
    template <class Read, class Placeholder>
    std::shared_ptr<T> Get(std::string_view name, Read&& read, Placeholder&& placeholder) {
        const auto found = _known.find(name);
        if (found != _known.end()) {
            const Entry& entry = found->second;
            const bool isGone = entry.Source != 0 && !IsAssetSource(entry.Source);
            if (!isGone && (!entry.IsMissing || entry.LookedIn == AssetPlaces())) {
                NoteAssetSource(entry.Source);  // for what is made of it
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
