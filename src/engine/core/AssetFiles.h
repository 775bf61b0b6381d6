#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The bytes of a file that ships with the client, by its path ("shaders/lit.glsl"). Looks in assets/, then in
// build/content/shipped, which the content build fills, then in the asset sources. None if there is no such
// file, or if the path leaves the folder. QUILLVANE_ASSETS, a list of folders separated by
// colons, replaces assets/ and build/content/shipped.
std::optional<std::string> ReadAsset(std::string_view path);

// A further place for assets that the folders lack, such as a content bundle. AddAssetSource returns a number
// for RemoveAssetSource.
using AssetSource = std::function<std::optional<std::string>(std::string_view path)>;
int AddAssetSource(AssetSource source);
void RemoveAssetSource(int number);
int AssetPlaces();  // a number that changes when a source is added or removed

// The source of the last asset that was read: 0 for a folder, else the number of the source. Assets of a
// source are read again once it is removed.
int LastAssetSource();
void NoteAssetSource(int number);  // sets LastAssetSource() when an asset is used again without being read
bool IsAssetSource(int number);

// Drops assets that are no longer used. They are read again when needed.
void ForgetUnusedAssets();
// ForgetUnusedAssets calls `forget`, which returns whether it dropped anything. If any of these functions
// did, all are called again: a dropped asset may have been the last to use another one.
void OnForgetUnusedAssets(std::function<bool()> forget);

}  // namespace engine
