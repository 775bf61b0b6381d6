#pragma once
#include "content/ContentBundle.h"
#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/EnumNames.h"
#include "engine/data/Hash128.h"
#include "engine/data/Json.h"
#include "engine/net/Http.h"
#include "foundation/look/EffectSource.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Sound;
class Sprite;
class Texture;
}  // namespace engine

// One entry of the versions file.
struct AssetDownload {
    std::string Name{};  // "cards.kelb"
    engine::Hash128 Hash{};
    int32_t Version = 0;
    uint64_t Size = 0;
    bool Cached = false;  // true if the cache had this bundle when the versions file was read
    bool Done = false;
};

// Fetches the game's content: bundles that the versions file of the content server lists, each taken from the
// cache of this device or downloaded, one at a time. Looks every two minutes whether there is something new.
// One component serves the whole run.
class AssetBundleManager : public engine::Component, private EffectSource {
  public:
    enum class StatusOption { UNINITIALIZED, LOAD_VERSIONS, LOAD_BUNDLES, FAILED, READY };
    friend ENUM_NAMES(StatusOption, UNINITIALIZED, LOAD_VERSIONS, LOAD_BUNDLES, FAILED, READY)

        static engine::Ref<AssetBundleManager> Instance;
    engine::Event<> OnStatusChanged{};

    std::string AssetsURI{}, AssetsTestURI{};
    std::string LocationCards{}, LocationPortraitsHero{}, LocationEffectsAttack{}, LocationEffectsOngoing{},
        LocationEffectsPlay{}, LocationGameboards{}, LocationGameMapObjects{}, LocationHeroes{},
        LocationImages{}, LocationMapIcons{}, LocationMusic{}, LocationObstacles{}, LocationPortraits{},
        LocationText{};
    std::string Folder{};  // a folder of bundles on this device, for a scene that needs no server

    void RefreshBundles();
    StatusOption Status() const { return _status; }
    std::string ErrorCode{}, ErrorMessage{}, CurrentName{};
    int32_t LoadFilesDone = 0, LoadFilesTotal = 0;
    uint64_t LoadFilesDoneSize = 0, LoadFilesTotalSize = 0;
    float CurrentProgress() const;
    float TotalProgress() const;
    std::string ServerAddress() const;
    std::string AssetsBasePath() const { return ServerAddress() + "/android"; }

    // Unloads everything and empties the cache of this device. False if something stays.
    static bool ClearCache();

    // ---- what is in the bundles (AssetBundleManagerLookUp.cpp) ----
    // If the bundles lack what a name stands for, the look-up logs this and returns null or an empty value.
    template <class T>
    static T* GetLevelTemplate(std::string_view name) {
        return Part<T>("levels", &AssetBundleManager::LocationGameboards, name);
    }
    template <class T>
    static T* GetMapObject(std::string_view name) {
        return Part<T>("levels", &AssetBundleManager::LocationGameMapObjects, name);
    }
    template <class T>
    static T* GetGameHero(std::string_view name) {
        return Part<T>("units", &AssetBundleManager::LocationHeroes, name);
    }
    template <class T>
    static T* GetGameObstacle(std::string_view name) {
        return Part<T>("obst", &AssetBundleManager::LocationObstacles, name);
    }
    template <class T>
    static T* GetEffectAttack(std::string_view name) {
        return Part<T>("effects", &AssetBundleManager::LocationEffectsAttack, name);
    }
    template <class T>
    static T* GetEffectOngoing(std::string_view name) {
        return Part<T>("effects", &AssetBundleManager::LocationEffectsOngoing, name);
    }
    template <class T>
    static T* GetEffectPlay(std::string_view name) {
        return Part<T>("effects", &AssetBundleManager::LocationEffectsPlay, name);
    }
    static std::shared_ptr<engine::Sprite> GetImage(std::string_view name);
    static std::optional<std::string> GetText(std::string_view name);
    // Not cached: the caller keeps the picture. A missing one is not logged.
    static std::shared_ptr<engine::Texture> GetCardImage(std::string_view hash);
    static std::shared_ptr<engine::Sprite> GetPortrait(std::string_view name);
    static std::shared_ptr<engine::Sprite> GetPortraitHero(std::string_view name);
    static std::shared_ptr<engine::Sprite> GetMapIcon(std::string_view name);
    static std::string GetMusic(std::string_view name);  // the name of its sound asset; empty for none
    // Drops the templates, and the assets that only they have used. They are read again when needed.
    static void ForgetUnused();
    static std::vector<std::string> GetNames(const std::string& bundle,
                                             std::string_view folder);  // the names of templates
    // The names, without `ending`, of the files that the sources of the bundles have in a folder such as
    // "units/Heroes". A build for a store has no sources.
    static std::vector<std::string> GetAssetsInFolder(std::string_view folder, std::string_view ending);

    static std::string OverrideAddress;  // takes the place of the authored content servers

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

  private:
    engine::Object* PlayEffect(std::string_view name) override;
    engine::Object* AttackEffect(std::string_view name) override;
    engine::Object* OngoingEffect(std::string_view name) override;
    std::shared_ptr<engine::Sprite> Image(std::string_view name) override { return GetImage(name); }
    std::string Music(std::string_view name) override { return GetMusic(name); }

    using Location = std::string AssetBundleManager::*;
    template <class T>
    static T* Part(const char* bundle, Location folder, std::string_view name) {
        engine::Object* object = FindTemplate(bundle, folder, name);
        return object ? object->Get<T>() : nullptr;
    }
    static engine::Object* FindTemplate(const char* bundle, Location folder, std::string_view name);
    // The bundle that has an asset, and its path there. None if it is missing: logged, except for card faces.
    static std::pair<std::shared_ptr<ContentBundle>, std::string> Locate(const std::string& bundle,
                                                                         const std::string& path,
                                                                         std::string_view name);
    static std::shared_ptr<engine::Sprite> BareSprite(const char* bundle, std::string_view name);

    void OpenFolder();
    void SetStatus(StatusOption status);
    void FetchVersions(std::function<void(std::vector<AssetDownload>)> done);
    std::vector<AssetDownload> GetVersionsFinished(const engine::HttpReply& reply);
    AssetDownload ReadEntry(const engine::Json& entry) const;
    void Fail(std::string code, std::string text);
    void LoadBundles(bool unload);
    void LoadBundle(size_t index);
    void BundleArrived(size_t index, const engine::HttpReply& reply);
    engine::Routine TakeCachedBundle(int load, size_t index, std::filesystem::path file);
    void TakeBundle(size_t index, const std::filesystem::path& file);
    void DropDamaged(const std::string& name, const engine::Hash128& version);
    bool IsNew(const AssetDownload& entry) const;
    void PlanNextCheck();

    StatusOption _status = StatusOption::UNINITIALIZED;
    std::vector<AssetDownload> _downloadQueue{};
    std::shared_ptr<engine::HttpCall> _currentRequest{};
    size_t _currentDownload = 0;
    std::map<std::string, std::shared_ptr<ContentBundle>, std::less<>> _bundles{};
    // Damaged bundles: still in use, but no longer in the cache.
    std::map<std::string, engine::Hash128> _damaged{};
    engine::Clock::Ticks _nextVersionsCheck = 0, _lastSendStart = 0;
    bool _hasNews = false;
    int _load = 0;  // counts calls of RefreshBundles: what an earlier call has begun is dropped
};
