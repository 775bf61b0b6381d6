#pragma once
#include "engine/data/Folder.h"
#include "engine/data/OrderedMap.h"

#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Values that the client stores on this device: whole numbers, floats and texts, all under one set of keys. A
// value that was stored with another type reads as the fallback. Changes are in memory until they are saved;
// the client saves when it pauses and when it quits.
class Preferences {
  public:
    // Reads the file. If the file is gone or damaged, reads "NAME.old.json" beside it; if that is gone or
    // damaged as well, the store begins empty. A damaged file gets ".damaged" added to its name. Throws a
    // Fault for a file that can't be read: saving would replace the file.
    explicit Preferences(const std::filesystem::path& file);

    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetString(std::string_view key, std::string_view fallback = {}) const;

    void SetInt(std::string_view key, int value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

    bool Has(std::string_view key) const { return _values.Has(key); }
    void Delete(std::string_view key) { _isChanged |= _values.Remove(key); }

    // Writes nothing when nothing has changed. False when the disk refuses; the old file then stands as it
    // was.
    bool Save();
    // Writes even without a change, to learn whether later changes can be saved.
    bool CanSave();

  private:
    using Value = std::variant<int, float, std::string>;

    bool Load(const std::string& name);
    void Read(const std::string& text);
    void Set(std::string_view key, Value value);

    Folder _folder;
    std::string _name;
    std::string _olderName;
    OrderedMap<std::string, Value> _values{};
    bool _isChanged = false;
};

// The one store of this client, in its data folder. Ask for it each time: it follows SetDataFolder.
Preferences& DevicePreferences();

}  // namespace engine
