#pragma once
#include "base/vault/DataFile.h"
#include "base/vault/Sql.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// Stores the server's data. Its shelves hold their records in memory, and one file holds them all. All
// changes of a request are one transaction.
class Vault {
  public:
    // Without a file or a copy the server begins with what `first` returns for the folder.
    Vault(const std::filesystem::path& folder,
          const std::function<Content(const std::filesystem::path&)>& first);
    ~Vault();
    Vault(const Vault&) = delete;
    Vault& operator=(const Vault&) = delete;

    // Stores all changes of `work`, or none when it throws or they cannot be written. Stopping the server
    // undoes nothing that is stored; a loss of power may undo the last second.
    void Transact(const std::function<void()>& work);
    // Undoes the changes of the running transaction, which may go on.
    void TakeBack();

    class AnyShelf {
      public:
        AnyShelf(const AnyShelf&) = delete;
        AnyShelf& operator=(const AnyShelf&) = delete;

      protected:
        AnyShelf(Vault& vault, std::string name) : _vault(vault), _name(std::move(name)) {
            vault._shelves.push_back(this);
        }
        ~AnyShelf() = default;
        std::map<std::string, Json> Load() { return std::move(_vault._content[_name]); }
        void Write(const std::string& key, const std::string& value);
        void Erase(const std::string& key);

      private:
        friend class Vault;
        virtual void WriteChanges() = 0;
        virtual void TakeBack() = 0;
        virtual void Settle() = 0;  // after a commit: the changes can no longer be undone

        Vault& _vault;
        std::string _name;
    };

  private:
    void Begin();  // begins the SQL transaction at its first write
    void Care();   // waits for the disk on its own thread: writes to it each second, and renews the copy

    DataFile _file;
    Content _content;  // the records that were read, until the shelves have taken them over
    Sql _sql, _disk;   // `_disk` is used by the thread that waits for the disk
    Statement _write, _erase;
    std::vector<AnyShelf*> _shelves{};

    std::mutex _mutex{};
    std::condition_variable _isWoken{};
    bool _hasNews = true, _isEnding = false;
    std::thread _care;
};
