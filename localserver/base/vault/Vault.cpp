/*
 * Keeps the server's records in memory and writes changes through to one SQLite file. A
 * transaction runs the work on the shelves, has each shelf write what changed, and commits; an
 * exception rolls back both the file and the shelves. A second thread with its own connection
 * later brings commits to the disk and renews the copy, so requests need not wait for that.
 */
#include "base/vault/Vault.h"

#include <chrono>
#include <cstdio>
#include <utility>

namespace {

Content ReadOrBegin(const DataFile& file, const std::function<Content()>& first) {
    if (auto content = file.Read()) return std::move(*content);
    Content content = first();
    file.Begin(content);
    return content;
}

}  // namespace

// Members are initialized in the order of their declaration: reading the content also creates a
// missing file, which both connections need, since Sql opens only files that exist.
Vault::Vault(const std::filesystem::path& folder,
             const std::function<Content(const std::filesystem::path&)>& first)
    : _file(folder),
      _content(ReadOrBegin(_file, [&] { return first(folder); })),
      _sql(_file.Path()),
      _disk(_file.Path()),
      _write(_sql, "INSERT INTO records VALUES(?1, ?2, ?3) ON CONFLICT DO UPDATE SET value = ?3"),
      _erase(_sql, "DELETE FROM records WHERE shelf = ?1 AND key = ?2") {
    // Commits go to a log beside the file without waiting for the disk.
    _sql.Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA wal_autocheckpoint = 0");
    _care = std::thread([this] { Care(); });
}

Vault::~Vault() {
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _isWoken.notify_all();
    _care.join();
}

void Vault::Transact(const std::function<void()>& work) {
    try {
        work();
        for (AnyShelf* shelf : _shelves) shelf->WriteChanges();
        // If no shelf had a changed text to write, no SQL transaction was begun, and the other
        // thread is not given any work.
        if (_sql.IsInTransaction()) {
            _sql.Run("COMMIT");
            const std::lock_guard lock(_mutex);
            _hasNews = true;
        }
    } catch (...) {
        TakeBack();
        throw;
    }
    for (AnyShelf* shelf : _shelves) shelf->Settle();
}

void Vault::TakeBack() {
    if (_sql.IsInTransaction()) _sql.Run("ROLLBACK");
    for (AnyShelf* shelf : _shelves) shelf->TakeBack();
}

void Vault::Begin() {
    if (!_sql.IsInTransaction()) _sql.Run("BEGIN IMMEDIATE");
}

void Vault::AnyShelf::Write(const std::string& key, const std::string& value) {
    _vault.Begin();
    _vault._write.Bind(1, _name).Bind(2, key).Bind(3, value).Run();
}

void Vault::AnyShelf::Erase(const std::string& key) {
    _vault.Begin();
    _vault._erase.Bind(1, _name).Bind(2, key).Run();
}

void Vault::Care() {
    constexpr std::chrono::seconds Pause{1};
    bool isTold = false;
    std::unique_lock lock(_mutex);
    while (!_isWoken.wait_for(lock, Pause, [this] { return _isEnding; })) {
        if (!std::exchange(_hasNews, false)) continue;
        lock.unlock();
        std::string fault;
        try {
            _disk.Checkpoint();
            _file.Copy();
        } catch (const std::exception& thrown) {
            fault = thrown.what();
        }
        if (!fault.empty() && !isTold)
            std::fprintf(stderr, "what is kept does not reach the disk: %s\n", fault.c_str());
        isTold = !fault.empty();
        lock.lock();
        // After a failure the news stays set, so the next second tries again even without a new
        // commit. "|=" also preserves news that arrived while the lock was released.
        _hasNews |= isTold;
    }
}
