#pragma once
#include "base/vault/DataFile.h"
#include "base/vault/Sql.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// What the server is given to keep. It lies on shelves, whose records are at hand in memory and stand in one
// file. A request and all that it changes there is one transaction.
class Vault {
  public:
    // The first start begins with what is given for this folder.
    Vault(const std::filesystem::path& folder,
          const std::function<Content(const std::filesystem::path&)>& first);
    ~Vault();
    Vault(const Vault&) = delete;
    Vault& operator=(const Vault&) = delete;

    // Everything that the work changes is kept or, when it throws or cannot be written, nothing. A stop of
    // the server leaves all of it or none; a loss of power may take back the last second, of which the same
    // holds.
    void Transact(const std::function<void()>& work);
    // Of the transaction that is running; it may go on.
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
        virtual void Settle() = 0;  // what has been written stays

        Vault& _vault;
        std::string _name;
    };

  private:
    void Begin();  // unless something has been written already
    void Care();   // on a thread of its own: what is new reaches the disk, and no request waits for it

    DataFile _file;
    Content _content;  // until the shelves have it
    Sql _sql, _disk;   // the second one waits for the disk
    Statement _write, _erase;
    std::vector<AnyShelf*> _shelves{};

    std::mutex _mutex{};
    std::condition_variable _isWoken{};
    bool _hasNews = true, _isEnding = false;
    std::thread _care;
};
