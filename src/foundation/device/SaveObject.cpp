/*
 * Turns a record's text into properties and back, with the device preferences as storage. Load
 * parses the stored text, setters change only the properties in memory, and nothing reaches the
 * device until Save writes the whole text again.
 */
#include "foundation/device/SaveObject.h"

#include "engine/core/Log.h"
#include "foundation/text/Util.h"

SaveObject::SaveObject(std::string key, std::string_view text) : _key(std::move(key)) { ReadString(text); }

std::optional<SaveObject> SaveObject::Load(const std::string& key, bool loadIfEmpty) {
    const std::string text = VQPlayerPrefs::GetString(key);
    // Empty text counts as no record, so one saved without properties is not found either.
    if (text.empty() && !loadIfEmpty) return {};
    return SaveObject(key, text);
}

// Adds to the properties already present; a repeated key takes the later value. "a=b=c" has three
// parts and is skipped.
void SaveObject::ReadString(std::string_view text) {
    for (const std::string_view piece : Util::Split(text, ';'))
        if (const auto parts = Util::Split(piece, '='); parts.size() == 2)
            _properties.Set(parts[0], std::string(parts[1]));
}

std::string SaveObject::ToString() const {
    std::string text;
    for (const auto& [key, value] : _properties) {
        // After the first pair the text is never empty, as it has at least the "=".
        if (!text.empty()) text += ";";
        text.append(key).append("=").append(value);
    }
    return text;
}

bool SaveObject::Save() const {
    VQPlayerPrefs::SetString(_key, ToString());
    return true;
}

void SaveObject::Delete() const { VQPlayerPrefs::Delete(_key); }

int32_t SaveObject::GetInt(std::string_view key, int32_t fallback) const {
    const std::string* value = _properties.Find(key);
    if (!value || value->empty()) return fallback;
    try {
        return Util::ToInt(*value);
    } catch (const engine::Fault& fault) {
        engine::LogWarning("The record " + _key + " is damaged at " + std::string(key) + ": " + fault.what());
        return fallback;
    }
}

DateTime SaveObject::GetDateTime(std::string_view key) const {
    const std::string text = GetString(key);
    // Stays 0 if the text doesn't start with a number, which FromCode reads as an Unspecified
    // date.
    int64_t code = 0;
    std::from_chars(text.data(), text.data() + text.size(), code);
    return DateTime::FromCode(code);
}

void SaveObject::SetString(std::string_view key, std::string_view value) {
    // Stored under "note", the text "a;b=c" would be read back as two properties, note=a and b=c.
    if (value.find_first_of(";=") != std::string_view::npos) {
        // The fault's text goes to the log and to error reports, which must not contain a session key.
        const std::string shown = key == "skey" ? "***" : std::string(value);
        engine::Fail("Illegal character in SaveObject string: " + std::string(key) + " :: " + shown);
    }
    _properties.Set(key, std::string(value));
}

std::vector<std::string> SaveObject::Pieces(std::string_view key) const {
    std::vector<std::string> pieces;
    const std::string value = GetString(key);
    if (!value.empty())
        for (const std::string_view piece : Util::Split(value, ',')) pieces.emplace_back(piece);
    return pieces;
}
