#pragma once
#include "engine/data/Folder.h"

// The client's own files on this device. What ships with the client is read with ReadAsset
// (core/AssetFiles.h).
namespace engine {

// The folder for preferences, pictures and downloads: QUILLVANE_DATA if that is set, else the folder that the
// system provides for such files in the user's home, or quillvane-data in the working folder without a home.
const Folder& DataFolder();
// Call it before anything is read. Preferences that were not saved are dropped.
void SetDataFolder(std::filesystem::path path);

}  // namespace engine
