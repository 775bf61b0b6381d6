/*
 * Keeps typed values in memory and stores them as a JSON object with the parts "ints", "floats"
 * and "texts". The constructor fills the map from the main file or else from its copy; getters and
 * setters then touch only the map, and Save writes all of it to both files. _isChanged tells Save
 * whether there is anything to write.
 */
#include "engine/data/Preferences.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/JsonWriter.h"

#include <fmt/format.h>

#include <memory>

namespace engine {

// For "preferences.json" the copy is called "preferences.old.json".
Preferences::Preferences(const std::filesystem::path& file)
    : _folder(file.parent_path()),
      _name(file.filename()),
      _olderName(file.stem().string() + ".old" + file.extension().string()) {
    if (Load(_name) || !Load(_olderName)) return;
    LogWarning("the preferences were read from " + _olderName);
    // Writes both files anew at once. Plain Save would do nothing here, because loading does not
    // set _isChanged.
    CanSave();
}

int Preferences::GetInt(std::string_view key, int fallback) const {
    const Value* value = _values.Find(key);
    // get_if gives null for another type; an int is not converted to a float, or the reverse.
    const int* number = value ? std::get_if<int>(value) : nullptr;
    return number ? *number : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
    const Value* value = _values.Find(key);
    const float* number = value ? std::get_if<float>(value) : nullptr;
    return number ? *number : fallback;
}

std::string Preferences::GetString(std::string_view key, std::string_view fallback) const {
    const Value* value = _values.Find(key);
    const std::string* text = value ? std::get_if<std::string>(value) : nullptr;
    return text ? *text : std::string(fallback);
}

bool Preferences::Save() {
    if (!_isChanged) return true;
    JsonWriter writer(JsonWriter::Indented);
    writer.BeginObject();
    // The second argument only carries the type to pick. All three parts are written, even when
    // empty, because Read rejects a file that lacks one.
    const auto writeAll = [&]<class Type>(const char* name, Type) {
        writer.Key(name).BeginObject();
        for (const auto& [key, value] : _values)
            if (const Type* typed = std::get_if<Type>(&value)) writer.Member(key, *typed);
        writer.EndObject();
    };
    writeAll("ints", int());
    writeAll("floats", float());
    writeAll("texts", std::string());
    writer.EndObject();
    // On failure _isChanged stays set, so the next Save tries again.
    if (!_folder.Write(_name, writer.Text())) return false;
    // The login of the player's account lies in here: a second copy survives damage to the first.
    _folder.Write(_olderName, writer.Text());
    _isChanged = false;
    return true;
}

bool Preferences::CanSave() {
    _isChanged = true;
    return Save();
}

// False when there is no such file, or a damaged one.
bool Preferences::Load(const std::string& name) {
    const auto text = _folder.Read(name);
    if (!text) {
        // No text can mean a missing file or an unreadable one; only the missing one may count as
        // an empty store.
        std::error_code error;
        const auto kind = std::filesystem::status(_folder.Path() / name, error).type();
        Check(kind == std::filesystem::file_type::not_found,
              fmt::format("The preferences in {} can't be read", (_folder.Path() / name).string()));
        return false;
    }
    try {
        Read(*text);
        return true;
    } catch (const JsonError& error) {
        const std::string aside = name + ".damaged";
        LogWarning(fmt::format("the preferences are damaged and now lie in {}: {}", aside, error.what()));
        // Values that Read stored before the error must not mix with those of the copy, which is
        // loaded next.
        _values.Clear();
        _folder.Rename(name, aside);
        return false;
    }
}

// Checks that all parts are there before it stores a value. A key that stands in two parts gets
// the value of the later one.
void Preferences::Read(const std::string& text) {
    const Json stored = Json::Parse(text);
    for (const char* part : {"ints", "floats", "texts"})
        if (!stored[part].IsObject()) throw JsonError(fmt::format("no {}", part));
    for (const auto& [key, value] : stored["ints"].Members()) _values.Set(key, value.Int());
    for (const auto& [key, value] : stored["floats"].Members()) _values.Set(key, value.Float());
    for (const auto& [key, value] : stored["texts"].Members()) _values.Set(key, value.TextOr({}));
}

void Preferences::Set(std::string_view key, Value value) {
    const Value* stored = _values.Find(key);
    // Variants are equal only if the type matches too: storing 1.0f over the int 1 is a change.
    if (stored && *stored == value) return;
    _values.Set(key, std::move(value));
    _isChanged = true;
}

Preferences& DevicePreferences() {
    static std::unique_ptr<Preferences> preferences;
    static std::filesystem::path folder;
    // When the data folder has changed, a new store replaces the old one, and references to the
    // old one become invalid.
    if (!preferences || folder != DataFolder().Path()) {
        folder = DataFolder().Path();
        preferences = std::make_unique<Preferences>(folder / "preferences.json");
    }
    return *preferences;
}

}  // namespace engine
