#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// A date and the kind of its clock. ToCode() packs both into 64 bits: the kind into the two highest, the time
// since the year 1, in steps of 100 ns, into the others. A local date is packed as its time in UTC.
struct DateTime {
    enum class Kind { Unspecified, Utc, Local };
    int64_t Ticks = 0;
    Kind Clock = Kind::Unspecified;

    static DateTime UtcNow();
    int64_t ToCode() const;
    static DateTime FromCode(int64_t code);
    friend bool operator==(const DateTime&, const DateTime&) = default;
};

// Single values on this device. They are written to the disk when the client pauses or quits, or by
// engine::DevicePreferences().Save().
namespace VQPlayerPrefs {

void SetInt(std::string_view key, int32_t value);
int32_t GetInt(std::string_view key);
void SetFloat(std::string_view key, float value);
float GetFloat(std::string_view key);
void SetString(std::string_view key, std::string_view value);
std::string GetString(std::string_view key);
void SetBool(std::string_view key, bool value);
bool GetBool(std::string_view key);
void SetDate(std::string_view key, const DateTime& value);
DateTime GetDate(std::string_view key);
void Delete(std::string_view key);

}  // namespace VQPlayerPrefs
