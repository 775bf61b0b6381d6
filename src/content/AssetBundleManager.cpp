/*
 * Keeps the content bundles current and open. RefreshBundles starts a run: it fetches
 * versions.json, then LoadBundles picks the first bundle that is not done, LoadBundle takes it
 * from the cache or downloads it, and TakeBundle opens it and returns to LoadBundles, until the
 * status is READY. `_load` numbers the runs, and replies that belong to an older run are dropped.
 * Once READY, OnFrame repeats the versions check and loads the start scene when there is news and
 * the running scene agrees. If Folder is set, bundles come from there and OnFrame checks nothing.
 */
#include "content/AssetBundleManager.h"

#include "content/LoaderAbove.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/data/DownloadCache.h"
#include "engine/data/Files.h"
#include "engine/data/JsonRange.h"
#include "engine/data/JsonWriter.h"
#include "foundation/config/ClientBaseConfig.h"
#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"

#include <fmt/chrono.h>

#include <algorithm>

AUTHORED(AssetBundleManager, Component, AssetsURI, AssetsTestURI, LocationCards, LocationPortraitsHero,
         LocationEffectsAttack, LocationEffectsOngoing, LocationEffectsPlay, LocationGameboards,
         LocationGameMapObjects, LocationHeroes, LocationImages, LocationMapIcons, LocationMusic,
         LocationObstacles, LocationPortraits, LocationText, Folder, RefreshBundles);

namespace {

constexpr double MinutesBetweenChecks = 2;
// A bundle may always have 64 MB, even if the versions file gives a smaller size.
constexpr uint64_t LeastRoom = 64 << 20;

// Each call makes a new object; all of them work on the same directory under the data folder.
engine::DownloadCache Cache() { return engine::DownloadCache(engine::DataFolder().Path() / "content"); }

void Debug(const std::string& line) { PanelDB::AddLine("asset", line); }

void TellParseFault(const std::exception& fault) {
    const std::string line = "ERROR PARSING VERSION FILE: " + std::string(fault.what());
    Debug(line);
    engine::LogError(line);
}

// Gives the content network's word on whether it had the file in its cache, for the log, or "-" if
// the reply lacks this header.
std::string CacheVerdict(const engine::HttpReply& reply) {
    const std::string verdict = reply.Header("CF-Cache-Status");
    return verdict.empty() ? "-" : verdict;
}

}  // namespace

engine::Ref<AssetBundleManager> AssetBundleManager::Instance;
std::string AssetBundleManager::OverrideAddress;

// A second instance must leave before the lines below: deleting unfinished files could take away a
// download that the first one is writing.
void AssetBundleManager::OnCreated() {
    if (Instance) {
        Debug("Destroy new instance: " + std::to_string(Number()));
        engine::Destroy(Host());
        return;
    }
    Instance = this;
    EffectSource::Use(this);
    Cache().DeleteUnfinished();
    if (!Host().Parent()) engine::KeepAcrossScenes(Host());
    if (!Folder.empty()) OpenFolder();
}

void AssetBundleManager::OpenFolder() {
    // With the error code, a folder that cannot be opened gives an empty loop instead of an
    // exception. The status becomes READY even if no bundle was found.
    std::error_code missing;
    for (const auto& file : std::filesystem::directory_iterator(Folder, missing))
        if (file.path().extension() == ".kelb")
            if (auto bundle = ContentBundle::Open(file.path().stem(), file.path()))
                _bundles.insert_or_assign(file.path().filename(), std::move(bundle));
    SetStatus(StatusOption::READY);
}

void AssetBundleManager::OnDestroyed() {
    EffectSource::Forget(*this);
    _bundles.clear();
}

void AssetBundleManager::SetStatus(StatusOption status) {
    // Listeners hear only of real changes, and the new status is already in place when they are
    // called.
    if (std::exchange(_status, status) != status) OnStatusChanged.Raise();
}

std::string AssetBundleManager::ServerAddress() const {
    // An override replaces the address for every server setting. Without a config the live server
    // is assumed.
    if (!OverrideAddress.empty()) return OverrideAddress + "/live";
    const ClientBaseConfig* config = ClientBaseConfig::Instance.Get();
    const GameServer server = config ? config->Server : GameServer::Live;
    return server == GameServer::Live   ? AssetsURI + "live"
           : server == GameServer::Beta ? AssetsURI + "beta"
                                        : AssetsTestURI + "alpha";
}

float AssetBundleManager::CurrentProgress() const {
    return _currentRequest ? _currentRequest->Progress() : 0;
}

float AssetBundleManager::TotalProgress() const {
    // Nothing to download counts as complete, and this also avoids a division by zero.
    if (LoadFilesTotalSize == 0) return 1;
    double done = static_cast<double>(LoadFilesDoneSize);
    // Only downloads count; a cached bundle adds nothing to either side. With 30 of 100 MB done
    // and a bundle of 40 MB half loaded, the result is 0.5.
    if (_currentRequest && !_downloadQueue[_currentDownload].Cached)
        done += static_cast<double>(CurrentProgress()) *
                static_cast<double>(_downloadQueue[_currentDownload].Size);
    return static_cast<float>(done / static_cast<double>(LoadFilesTotalSize));
}

// ---- the versions file ------------------------------------------------------------------------------------

void AssetBundleManager::PlanNextCheck() {
    _nextVersionsCheck = Util::AddSeconds(engine::Clock::UtcNow(), MinutesBetweenChecks * 60);
    const std::tm time = fmt::gmtime(static_cast<std::time_t>(Util::ToEpoch(_nextVersionsCheck)));
    Debug(fmt::format("Next asset check: {:%Y/%m}//{} {:%H:%M}", time, time.tm_mday, time));
}

void AssetBundleManager::FetchVersions(std::function<void(std::vector<AssetDownload>)> done) {
    // Remembered for the report that a failed request adds to FailedDownloads.
    _lastSendStart = engine::Clock::UtcNow();
    engine::HttpRequest request;
    request.Url = AssetsBasePath() + "/versions.json";
    request.MostBytes = 4 << 20;
    request.KeepAlive = false;
    // The reply may come after this object is gone or after a newer RefreshBundles. Both are
    // checked before `done` runs, so callers may capture `this` in it.
    engine::HttpClient::Shared().Send(std::move(request), [self = engine::Ref(*this), load = _load,
                                                           done = std::move(done)](engine::HttpReply& reply) {
        if (self && load == self->_load) done(self->GetVersionsFinished(reply));
    });
}

void AssetBundleManager::RefreshBundles() {
    // From here on, replies and waiting routines of the run before find another number and give
    // up.
    ++_load;
    _hasNews = false;
    // CurrentProgress must not report a download of the old run.
    _currentRequest = nullptr;
    SetStatus(StatusOption::LOAD_VERSIONS);
    PlanNextCheck();
    Debug("Get asset versions file: " + AssetsBasePath() + "/versions.json");
    engine::LogInfo("REFRESH ASSETS: " + AssetsBasePath() + "/versions.json");
    FetchVersions([this](std::vector<AssetDownload> entries) {
        _downloadQueue = std::move(entries);
        // GetVersionsFinished returns a list even on failure, so the status tells whether to go
        // on.
        if (_status == StatusOption::FAILED) {
            Debug("GetVersionsAndLoadFinished FAILED");
            return;
        }
        LoadFilesTotal = static_cast<int32_t>(_downloadQueue.size());
        LoadBundles(true);
    });
}

// Throws if the entry has no usable name or no valid hash; the caller catches this.
AssetDownload AssetBundleManager::ReadEntry(const engine::Json& entry) const {
    AssetDownload download;
    download.Name = entry["name"].TextOr("");
    // The name becomes a file's name and a part of an address.
    engine::Check(!download.Name.empty() && !download.Name.starts_with('.') &&
                      download.Name.find_first_of("/\\") == std::string::npos &&
                      Cache().PathForDownload(download.Name),
                  "\"" + download.Name + "\" is no file name");
    const auto hash = engine::Hash128::Parse(entry["hash128"].TextOr(""));
    if (!hash) engine::Fail(download.Name + " has no version");
    download.Hash = *hash;
    download.Version = entry["version"].Int();
    // A negative size becomes 0 first, since the conversion to unsigned would turn -1 into an
    // enormous number.
    download.Size = static_cast<uint64_t>(std::max<int64_t>(0, entry["size"].Long()));
    // The hash decides along with the name: a bundle whose content has changed counts as not
    // cached and is downloaded.
    download.Cached = Cache().IsCached(download.Name, download.Hash);
    return download;
}

// Serves both the first load and the periodic checks. Failures are passed on through Fail, which
// ignores them in the second case.
std::vector<AssetDownload> AssetBundleManager::GetVersionsFinished(const engine::HttpReply& reply) {
    std::vector<AssetDownload> entries;
    if (!reply.HasReply()) {
        engine::LogError("There is no versions file: " + reply.Error);
        if (reply.IsDateWrong)
            Fail("DATE", "Please check the date and the time of this device.");
        else
            Fail("", "");  // clears the reason of an earlier failure
        return entries;
    }
    if (!reply.IsSuccess()) {
        FailedDownloads::Instance().AddFailure("assets/versions.json", _lastSendStart,
                                               engine::JsonWriter()
                                                   .BeginObject()
                                                   .Member("responseCode", std::to_string(reply.Status))
                                                   .EndObject()
                                                   .Text());
        Debug("ERROR GETITING VERSION FILE: " + std::to_string(reply.Status) + " : " + reply.Reason);
        Fail(std::to_string(reply.Status), reply.Reason);
        return entries;
    }
    engine::LogInfo("VERSIONS CACHED: " + CacheVerdict(reply));
    Debug("Versionsfile cached: " + CacheVerdict(reply));
    // The sum is built anew from the entries that are not cached, and later serves as the whole
    // for TotalProgress.
    LoadFilesTotalSize = 0;
    engine::Json file;
    try {
        file = engine::Json::Parse(reply.Body);
    } catch (const std::exception& fault) {
        // The reply is no JSON: it may be the page of a network that wants the player to sign in first.
        TellParseFault(fault);
        Fail("", "");
        return entries;
    }
    try {
        for (const engine::Json& entry : file["assets"].Elements()) {
            const AssetDownload download = ReadEntry(entry);
            if (!download.Cached) LoadFilesTotalSize += download.Size;
            Debug(" - asset: " + download.Name);
            entries.push_back(download);
        }
    } catch (const std::exception& fault) {
        TellParseFault(fault);
    }
    return entries;
}

void AssetBundleManager::Fail(std::string code, std::string text) {
    // While the game runs, a failed check changes nothing: the next one comes at its time.
    if (_status == StatusOption::READY) return;
    // The reason is stored before the status changes, because SetStatus calls the listeners, which
    // may want to read it.
    ErrorCode = std::move(code);
    ErrorMessage = std::move(text);
    SetStatus(StatusOption::FAILED);
}

// ---- bundles ----------------------------------------------------------------------------------------------

void AssetBundleManager::LoadBundles(bool unload) {
    Debug("LoadBundles _downLoadQueue=" + std::to_string(_downloadQueue.size()));
    // True only at the start of a run. The calls that TakeBundle makes in between must keep the
    // bundles that are already open.
    if (unload) {
        Debug("LoadBundles UnloadAllAssetBundles");
        _bundles.clear();
        _damaged.clear();
    }
    SetStatus(StatusOption::LOAD_BUNDLES);
    // Runs again after each bundle and counts from the `Done` marks instead of adding up. After
    // the first of three downloads of 10, 20 and 30 MB it gives one file and 10 MB.
    LoadFilesDoneSize = 0;
    LoadFilesDone = 0;
    for (const AssetDownload& entry : _downloadQueue) {
        if (!entry.Done) continue;
        ++LoadFilesDone;
        if (!entry.Cached) LoadFilesDoneSize += entry.Size;
    }
    // Starts one bundle and leaves; the next one follows when TakeBundle calls back here. The end
    // of the list is reached once all are done, or at once if it is empty.
    for (size_t i = 0; i < _downloadQueue.size(); ++i)
        if (!_downloadQueue[i].Done) {
            Debug("LoadBundles startLoadBundle: " + _downloadQueue[i].Name);
            LoadBundle(i);
            return;
        }
    Debug("Bundles loaded: DONE");
    SetStatus(StatusOption::READY);
}

void AssetBundleManager::LoadBundle(size_t index) {
    const AssetDownload& entry = _downloadQueue[index];
    const std::string address = AssetsBasePath() + "/" + engine::EscapePathPart(entry.Name);
    Debug("Load Bundle: " + entry.Name + " v" + std::to_string(entry.Version) + " " + address);
    // TotalProgress and TakeBundle rely on these two: the index finds the size of the running
    // download, the name is given to the opened bundle.
    _currentDownload = index;
    // Cuts off the last ending only: "a.b.kelb" becomes "a.b". A name without a dot stays whole.
    CurrentName = entry.Name.substr(0, entry.Name.rfind('.'));
    _lastSendStart = engine::Clock::UtcNow();
    if (const auto cached = Cache().Find(entry.Name, entry.Hash)) {
        // Goes through a routine rather than straight to TakeBundle, so that the chain of nested
        // calls can be broken by a wait for the next frame.
        engine::StartRoutineFor(Host(), TakeCachedBundle(_load, index, *cached));
        return;
    }
    const auto file = Cache().PathForDownload(entry.Name);
    if (!file) engine::Fail("\"" + entry.Name + "\" is no file name");
    engine::HttpRequest request;
    request.Url = address;
    request.TimeOut = 0;
    request.SaveTo = *file;
    // The listed size may be exceeded up to double: an entry of 50 MB may bring 100 MB, while one
    // of 10 MB falls under the minimum and may bring 64 MB.
    request.MostBytes = std::max(entry.Size * 2, LeastRoom);
    // The request is kept so that its progress can be shown.
    _currentRequest = engine::HttpClient::Shared().Send(
        std::move(request), [self = engine::Ref(*this), load = _load, index](engine::HttpReply& reply) {
            if (self && load == self->_load) self->BundleArrived(index, reply);
        });
}

engine::Routine AssetBundleManager::TakeCachedBundle(int load, size_t index, std::filesystem::path file) {
    // If there are downloads, takes one bundle a frame, so that the boot screen can name each. Otherwise
    // takes 100 bundles a frame, and no more: each loads the next one in a nested call.
    constexpr size_t MostAtOnce = 100;
    // Without downloads the waits fall on the indices 99, 199, 299 and so on.
    if (LoadFilesTotalSize > 0 || index % MostAtOnce == MostAtOnce - 1) co_await engine::NextFrame();
    // A refresh during the wait has a new list, in which `index` may mean another bundle.
    if (load != _load) co_return;
    Debug("Bundle cached: " + _downloadQueue[index].Name + " -");
    TakeBundle(index, file);
}

void AssetBundleManager::BundleArrived(size_t index, const engine::HttpReply& reply) {
    const AssetDownload& entry = _downloadQueue[index];
    // Must be cleared before the bundle is marked as done, or TotalProgress would count it twice:
    // once by its size and once by the request's progress.
    _currentRequest = nullptr;
    Debug("Bundle cached: " + entry.Name + " " + CacheVerdict(reply));
    if (!reply.IsSuccess()) {
        // The status goes to the log and the failure report, while the error shown has the fixed
        // code A01. If no reply came at all, the text is the connection's error.
        const std::string code = std::to_string(reply.Status),
                          text = reply.HasReply() ? reply.Reason : reply.Error;
        engine::LogError(code + "|" + text);
        FailedDownloads::Instance().AddFailure("assets/" + entry.Name, _lastSendStart,
                                               engine::JsonWriter()
                                                   .BeginObject()
                                                   .Member("responseCode", code)
                                                   .Member("error", text)
                                                   .EndObject()
                                                   .Text());
        Fail("A01", text);
        return;
    }
    // The download lies at the path that the cache gave out. Storing files it under its hash, so
    // that Find here and in later runs can return it.
    Cache().Store(entry.Name, entry.Hash);
    const auto file = Cache().Find(entry.Name, entry.Hash);
    // If the cache does not find the file after all, an empty path is passed on.
    TakeBundle(index, file.value_or(std::filesystem::path()));
}

// Both routes end here, the cached file and the fresh download. It relies on CurrentName, which
// LoadBundle has set for the same index.
void AssetBundleManager::TakeBundle(size_t index, const std::filesystem::path& file) {
    AssetDownload& entry = _downloadQueue[index];
    auto bundle = ContentBundle::Open(CurrentName, file);
    if (!bundle) {
        // The next attempt downloads the bundle again.
        Cache().Remove(entry.Name);
        engine::LogError(entry.Name + " is damaged");
        Fail("A01", entry.Name + " is damaged");
        return;
    }
    // Name and hash are copied, because the bundle can be in use longer than `entry`: a later load
    // replaces the queue.
    bundle->OnDamaged = [self = engine::Ref(*this), name = entry.Name, version = entry.Hash] {
        if (self) self->DropDamaged(name, version);
    };
    _bundles.insert_or_assign(entry.Name, std::move(bundle));
    // Has to be set before the next call, which would otherwise pick the same bundle again.
    entry.Done = true;
    LoadBundles(false);
}

// The next RefreshBundles() downloads the bundle again. Until then the game uses the files that can be read.
void AssetBundleManager::DropDamaged(const std::string& name, const engine::Hash128& version) {
    // A bundle can report many unreadable files. Only the first report for a name and version gets
    // past this line; LoadBundles empties the list at the start of a run.
    if (!_damaged.emplace(name, version).second) return;
    engine::LogError("A file of " + name + " is damaged");
    Cache().Remove(name);
}

// Works without an instance too. If there is one, its bundles are let go before their files are
// deleted. The empty queue makes every listed bundle new to IsNew, so the next periodic check that
// finds any leads to a full load.
bool AssetBundleManager::ClearCache() {
    if (Instance) {
        Instance->_bundles.clear();
        Instance->_downloadQueue.clear();
    }
    return Cache().Clear();
}

// ---- looking for new content ------------------------------------------------------------------------------

// Compares with the bundles in use, not with the cache: the cache may hold a bundle that was not listed at
// the last load.
bool AssetBundleManager::IsNew(const AssetDownload& entry) const {
    // A known name with another hash is new. A bundle that has merely vanished from the server's
    // list is not noticed, as only the entries of the new list are asked about.
    return std::ranges::none_of(_downloadQueue, [&](const AssetDownload& used) {
        return used.Done && used.Name == entry.Name && used.Hash == entry.Hash;
    });
}

void AssetBundleManager::OnFrame() {
    // While a load runs or has failed, the checks rest; they would compare with an incomplete set
    // of bundles.
    if (_status != StatusOption::READY || !Folder.empty()) return;
    // News can wait for any number of frames until the running scene agrees. The flag is cleared
    // first, so that the scene is requested once and not in each frame until it appears.
    if (_hasNews && RunningScene::Instance().AgreesToNewContent()) {
        _hasNews = false;
        Debug("Asset update required. Loading asset scene.");
        engine::Scenes::Load("startsceneBundles");
    }
    if (engine::Clock::UtcNow() <= _nextVersionsCheck) return;
    // Planned before the reply is there; otherwise each frame until then would send another
    // request. A failed check also waits for the next turn.
    PlanNextCheck();
    engine::LogInfo("PERIODIC ASSET BUNDLE VERSION CHECK: " + AssetsBasePath() + "/versions.json");
    FetchVersions([this](const std::vector<AssetDownload>& entries) {
        const bool isNew = std::any_of(entries.begin(), entries.end(),
                                       [this](const AssetDownload& entry) { return IsNew(entry); });
        // An empty list, as after a failed check, holds nothing new, so an earlier `_hasNews`
        // stays as it was.
        if (!isNew) return;
        engine::LogInfo("PERIODIC ASSET BUNDLE VERSION CHECK - NEW VERSIONS");
        _hasNews = true;
    });
}
