#include "base/vault/DataFile.h"

#include "base/Files.h"
#include "base/vault/Sql.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <functional>
#include <stdexcept>
#include <tuple>

namespace fs = std::filesystem;

namespace {

constexpr std::size_t KeptDays = 7;
constexpr const char* Day = "%Y-%m-%d";
// Today's copy is renewed after this time, so that it has today's new players.
constexpr std::chrono::minutes Renewal{15};

std::string Now(const char* format) {
    const std::time_t now = std::time(nullptr);
    std::tm parts{};
    ::gmtime_r(&now, &parts);
    std::array<char, 32> text{};
    return {text.data(), std::strftime(text.data(), text.size(), format, &parts)};
}

// Empty for a damaged file. If the file cannot be read for another reason, as on a full disk, it stays as it
// is and the server does not start.
std::optional<Content> ReadSound(const fs::path& file, Sql::Access access) {
    try {
        Sql sql(file, access);
        Statement check(sql, "PRAGMA quick_check(1)");
        if (!check.Next() || check.Text(0) != "ok") return {};
        Content content;
        Statement records(sql, "SELECT shelf, key, value FROM records");
        while (records.Next()) {
            Json value = Json::Parse(records.Text(2));
            if (value.IsNull()) return {};
            content[std::string(records.Text(0))].emplace(records.Text(1), std::move(value));
        }
        return content;
    } catch (const Sql::Damage&) {
        return {};
    } catch (const std::exception& fault) {
        throw std::runtime_error(file.string() + " cannot be used just now, and stays as it is (" +
                                 fault.what() + "). Is the disk full? Start again when that is over.");
    }
}

}  // namespace

DataFile::DataFile(const fs::path& folder) : _file(folder / "server.db"), _copies(folder / "copies") {}

DataFile::Days DataFile::Copies() const {
    Days copies;
    if (fs::is_directory(_copies))
        for (const auto& entry : fs::directory_iterator(_copies))
            if (entry.path().extension() == ".db")
                copies.emplace_back(entry.path().stem().string(), entry.path());
    // Copies for days to come were made while the clock was ahead: they count as older than today's.
    const std::string today = Now(Day);
    std::ranges::sort(copies, std::greater(), [&](const auto& copy) {
        return std::tuple(std::min(copy.first, today), copy.first <= today, copy.first);
    });
    return copies;
}

std::optional<Content> DataFile::Read() const {
    const auto copies = Copies();
    const bool isThere = fs::exists(_file);
    if (!isThere && copies.empty()) return {};
    if (isThere)
        if (auto content = ReadSound(_file, Sql::Access::Write)) return content;
    LayAside();
    for (const auto& [day, copy] : copies) {
        auto content = ReadSound(copy, Sql::Access::Read);
        if (!content) continue;
        WriteFile(_file, ReadFile(copy).value_or(""));
        std::fprintf(stderr, "everything is again as in its copy of %s\n", day.c_str());
        return content;
    }
    std::fprintf(stderr, "there is no copy of it that can be read\n");
    return {};
}

void DataFile::LayAside() const {
    const std::string aside = _file.string() + Now(".unreadable-%Y-%m-%dT%H-%M-%S");
    std::fprintf(stderr, "%s cannot be read", _file.c_str());
    if (fs::exists(_file)) std::fprintf(stderr, " and is now %s", aside.c_str());
    std::fprintf(stderr, "\n");
    // The latest changes may still stand in the log beside the file.
    for (const char* part : {"", "-wal", "-shm"})
        if (fs::exists(_file.string() + part)) fs::rename(_file.string() + part, aside + part);
}

void DataFile::Begin(const Content& content) const {
    const fs::path beside = _file.string() + ".new";
    WriteFile(beside, "");
    {
        Sql sql(beside);
        sql.Run("PRAGMA synchronous = OFF; BEGIN");
        sql.Run("CREATE TABLE records(shelf TEXT, key TEXT, value TEXT, PRIMARY KEY(shelf, key))");
        Statement add(sql, "INSERT INTO records VALUES(?, ?, ?)");
        for (const auto& [shelf, records] : content)
            for (const auto& [key, value] : records) {
                const std::string text = value.Print();
                add.Bind(1, shelf).Bind(2, key).Bind(3, text).Run();
            }
        sql.Run("COMMIT");
    }
    PutInPlace(beside, _file);
}

void DataFile::Copy() const {
    const std::string day = Now(Day);
    const fs::path copy = _copies / (day + ".db"), beside = _copies / (day + ".new");
    if (fs::exists(copy)) {
        const auto age = fs::file_time_type::clock::now() - fs::last_write_time(copy);
        if (age >= age.zero() && age < Renewal) return;
    }
    fs::create_directories(_copies);
    WriteFile(beside, "");
    {
        Sql sql(_file);
        Statement copyAll(sql, "VACUUM INTO ?");
        const std::string target = beside.string();
        copyAll.Bind(1, target).Run();
    }
    PutInPlace(beside, copy);
    const Days copies = Copies();
    // Copies from days to come were made by a clock that was ahead. They are deleted once there is a copy
    // from before today: tomorrow they would count as the newest.
    const bool hasEarlier = std::ranges::any_of(copies, [&](const auto& one) { return one.first < day; });
    std::size_t kept = 0;
    for (const auto& [of, file] : copies)
        if ((hasEarlier && of > day) || ++kept > KeptDays) fs::remove(file);
}
