/*
 * Wraps the device preferences and adds two kinds of value they are not asked for directly:
 * booleans, kept as the integers 1 and 0, and dates, kept as decimal text of a 64-bit code. ToCode
 * and FromCode must agree on that code, which has the ticks in its low 62 bits and the kind of
 * clock in the top two.
 */
#include "foundation/device/VQPlayerPrefs.h"

#include "engine/core/Clock.h"
#include "engine/data/Preferences.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr int KindShift = 62;
constexpr uint64_t TicksMask = (uint64_t{1} << KindShift) - 1;

int64_t LocalOffset() { return engine::Clock::LocalNow() - engine::Clock::UtcNow(); }

}  // namespace

DateTime DateTime::UtcNow() { return {engine::Clock::UtcNow(), Kind::Utc}; }

int64_t DateTime::ToCode() const {
    // Local time is stored as UTC, and FromCode adds the offset of the device at loading, so the
    // moment survives a change of time zone.
    const int64_t moment = std::clamp(Clock == Kind::Local ? Ticks - LocalOffset() : Ticks,
                                      engine::Clock::MinDate, engine::Clock::MaxDate);
    return static_cast<int64_t>((static_cast<uint64_t>(moment) & TicksMask) | static_cast<uint64_t>(Clock)
                                                                                  << KindShift);
}

DateTime DateTime::FromCode(int64_t code) {
    DateTime date{static_cast<int64_t>(static_cast<uint64_t>(code) & TicksMask), Kind::Unspecified};
    // The shift must be unsigned: codes with the top bit set are negative, and a signed shift
    // would give -2 instead of 2.
    const uint64_t kind = static_cast<uint64_t>(code) >> KindShift;
    // Both 2 and 3 are read as Local.
    date.Clock = kind == 0 ? Kind::Unspecified : kind == 1 ? Kind::Utc : Kind::Local;
    if (date.Clock == Kind::Local) date.Ticks += LocalOffset();
    // Comes last, as the added offset can push a date past the limits.
    date.Ticks = std::clamp(date.Ticks, engine::Clock::MinDate, engine::Clock::MaxDate);
    return date;
}

namespace VQPlayerPrefs {

void SetInt(std::string_view key, int32_t value) { engine::DevicePreferences().SetInt(key, value); }
int32_t GetInt(std::string_view key) { return engine::DevicePreferences().GetInt(key); }
void SetFloat(std::string_view key, float value) { engine::DevicePreferences().SetFloat(key, value); }
float GetFloat(std::string_view key) { return engine::DevicePreferences().GetFloat(key); }
void SetString(std::string_view key, std::string_view value) {
    engine::DevicePreferences().SetString(key, value);
}
std::string GetString(std::string_view key) { return engine::DevicePreferences().GetString(key); }
void SetBool(std::string_view key, bool value) { SetInt(key, value ? 1 : 0); }
// Any stored number other than 1 is false.
bool GetBool(std::string_view key) { return GetInt(key) == 1; }
void SetDate(std::string_view key, const DateTime& value) { SetString(key, std::to_string(value.ToCode())); }

DateTime GetDate(std::string_view key) {
    const std::string text = GetString(key);
    // Missing or unreadable text leaves 0, an Unspecified date with no ticks before clamping.
    int64_t code = 0;
    std::from_chars(text.data(), text.data() + text.size(), code);
    return DateTime::FromCode(code);
}

void Delete(std::string_view key) { engine::DevicePreferences().Delete(key); }

}  // namespace VQPlayerPrefs
