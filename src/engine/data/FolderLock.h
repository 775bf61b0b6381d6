#pragma once
#include "engine/data/Folder.h"

namespace engine {

// Keeps a folder for this program alone, until this object or the program ends, even if it is killed.
class FolderLock {
  public:
    // Deletes drafts that an earlier program has left in the folder. If another program still has the folder,
    // waits for its end, `patience` seconds at most.
    explicit FolderLock(const Folder& folder, double patience = 0);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // True if another program has the folder. A folder that can't be locked, as on a full disk, counts as
    // free.
    bool IsTaken() const { return _isTaken; }

  private:
    int _file = -1;
    bool _isTaken = false;
};

}  // namespace engine
