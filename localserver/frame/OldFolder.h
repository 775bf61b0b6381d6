#pragma once
#include "base/vault/DataFile.h"

// What a server has kept as long as each kind of things had files of its own: "accounts.json", "players/" ...
// Empty for a new folder. What cannot be read is named and left out; the files stay as they are.
Content ReadOldFolder(const std::filesystem::path& folder);
