#pragma once
#include "base/vault/DataFile.h"

// Reads the data of older servers, which had several files: "accounts.json", "players/" ... Empty for a new
// folder. Files that cannot be read are reported and left out. All files stay as they are.
Content ReadOldFolder(const std::filesystem::path& folder);
