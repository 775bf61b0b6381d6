#pragma once
#include "engine/data/Folder.h"

namespace engine {

// Keeps a folder for this program alone, until this object is destroyed or the program ends or is killed.
class FolderLock {
  public:
    // If another program has the folder, waits until it is free, for `patience` seconds at most. Once
    // it is locked, deletes the drafts that an earlier program has left there.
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
