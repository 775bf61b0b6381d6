#include "base/vault/Sql.h"

#include <sqlite3.h>

Sql::Sql(const std::filesystem::path& file, Access access) : _log(file.string() + "-wal") {
    constexpr int Patience = 5000;  // milliseconds to wait while another connection has locked the file
    const int flags = access == Access::Read ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE;
    if (sqlite3_open_v2(file.c_str(), &_file, flags, nullptr) == SQLITE_OK) {
        sqlite3_busy_timeout(_file, Patience);
        return;
    }
    const std::string reason = sqlite3_errmsg(_file);
    sqlite3_close(_file);
    throw std::runtime_error(file.string() + ": " + reason);
}

Sql::~Sql() { sqlite3_close(_file); }

void Sql::Fail() const {
    const std::string reason = std::string("the server's file: ") + sqlite3_errmsg(_file);
    const int code = sqlite3_errcode(_file);
    // SQLITE_ERROR comes for a file without the table of records.
    if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB || code == SQLITE_ERROR) throw Damage(reason);
    throw std::runtime_error(reason);
}

void Sql::Run(const char* statement) {
    if (sqlite3_exec(_file, statement, nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

bool Sql::IsInTransaction() const { return sqlite3_get_autocommit(_file) == 0; }

// Uses a PRAGMA, which reads the file first: on a new connection the function sqlite3_wal_checkpoint would
// find no log. TRUNCATE holds up all writers, so it is used only for a log above 64 MB, after PASSIVE has
// copied most of the log into the database.
void Sql::Checkpoint() {
    constexpr std::uintmax_t LongestLog = 64 << 20;
    std::error_code none;
    Run("PRAGMA wal_checkpoint(PASSIVE)");
    if (std::filesystem::file_size(_log, none) > LongestLog && !none) Run("PRAGMA wal_checkpoint(TRUNCATE)");
}

Statement::Statement(Sql& sql, const char* text) : _sql(sql) {
    if (sqlite3_prepare_v3(sql._file, text, -1, SQLITE_PREPARE_PERSISTENT, &_statement, nullptr) != SQLITE_OK)
        sql.Fail();
}

Statement::~Statement() { sqlite3_finalize(_statement); }

Statement& Statement::Bind(int place, std::string_view text) {
    if (sqlite3_bind_text64(_statement, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8) !=
        SQLITE_OK)
        _sql.Fail();
    return *this;
}

void Statement::Run() {
    const int result = sqlite3_step(_statement);
    const bool isDone = result == SQLITE_DONE || result == SQLITE_ROW;
    // Resets the statement in any case, since the next run needs it; a failure of either call is reported
    // once.
    if (sqlite3_reset(_statement) != SQLITE_OK || !isDone) _sql.Fail();
}

bool Statement::Next() {
    const int result = sqlite3_step(_statement);
    if (result != SQLITE_DONE && result != SQLITE_ROW) _sql.Fail();
    return result == SQLITE_ROW;
}

std::string_view Statement::Text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
    return text ? std::string_view(text, std::size_t(sqlite3_column_bytes(_statement, column)))
                : std::string_view();
}

std::int64_t Statement::Int(int column) const { return sqlite3_column_int64(_statement, column); }
