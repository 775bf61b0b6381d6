#pragma once
#include "engine/data/Folder.h"

namespace engine {

// Keeps a folder for this program alone. It ends with the object, and with the program, be it killed.
class FolderLock {
  public:
    // Drafts that an earlier program has left in the folder are deleted. One that is about to end is waited
    // for, as long as `patience` says.
    explicit FolderLock(const Folder& folder, double patience = 0);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // By another program. A folder that can't be locked, on a full disk for one, counts as free.
    bool IsTaken() const { return _isTaken; }

  private:
    int _file = -1;
    bool _isTaken = false;
};

}  // namespace engine
