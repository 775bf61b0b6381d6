#pragma once
#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

// An open file of SQLite. Whatever fails throws.
class Sql {
  public:
    // What it holds is no such file, or no longer a whole one. All else may be over the next time.
    struct Damage : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    enum class Access { Read, Write };
    // It must be there already.
    explicit Sql(const std::filesystem::path& file, Access access = Access::Write);
    ~Sql();
    Sql(const Sql&) = delete;
    Sql& operator=(const Sql&) = delete;

    void Run(const char* statement);
    bool IsInTransaction() const;
    // Brings to the disk, for good, what has been committed; nobody who writes has to wait for it.
    void Checkpoint();

  private:
    friend class Statement;
    [[noreturn]] void Fail() const;

    std::filesystem::path _log;  // beside the file
    sqlite3* _file = nullptr;
};

// One statement, prepared once. Values reach it by their places, from 1 on, and in no other way.
class Statement {
  public:
    Statement(Sql& sql, const char* text);
    ~Statement();
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    // The text has to stay until the statement has run.
    Statement& Bind(int place, std::string_view text);
    void Run();   // from the beginning
    bool Next();  // whether there is a further row
    std::string_view Text(int column) const;
    std::int64_t Int(int column) const;

  private:
    Sql& _sql;
    sqlite3_stmt* _statement = nullptr;
};
