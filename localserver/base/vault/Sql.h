#pragma once
#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

// An open SQLite file. All functions throw when they fail.
class Sql {
  public:
    // The file is damaged, is no SQLite file, or has no table of records. Other errors may be gone at the
    // next try.
    struct Damage : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    enum class Access { Read, Write };
    // Opens a file, which must exist.
    explicit Sql(const std::filesystem::path& file, Access access = Access::Write);
    ~Sql();
    Sql(const Sql&) = delete;
    Sql& operator=(const Sql&) = delete;

    void Run(const char* statement);
    bool IsInTransaction() const;
    // Writes all committed changes to the disk. Others may go on writing, unless the log has become too long.
    void Checkpoint();

  private:
    friend class Statement;
    [[noreturn]] void Fail() const;

    std::filesystem::path _log;  // SQLite's write-ahead log, a file beside the database
    sqlite3* _file = nullptr;
};

// A prepared statement. Values are never written into its text, but bound to its places, which count from 1.
class Statement {
  public:
    Statement(Sql& sql, const char* text);
    ~Statement();
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    // The text has to stay until the statement has run.
    Statement& Bind(int place, std::string_view text);
    void Run();   // runs the statement, which can then run again
    bool Next();  // goes to the next row; false after the last one
    std::string_view Text(int column) const;
    std::int64_t Int(int column) const;

  private:
    Sql& _sql;
    sqlite3_stmt* _statement = nullptr;
};
