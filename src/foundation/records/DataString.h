#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Reads a compact text such as "101|Bolt||5" field by field. Reading past its end fails: call AtEnd before
// optional fields.
class DataString {
  public:
    DataString(std::string text, char separator);

    std::string NextString() { return std::string(NextView()); }
    std::string_view NextView();  // valid as long as this object exists
    int32_t NextInt();            // 0 for an empty field; anything but a whole number fails
    void Skip() { ++_index; }
    bool AtEnd() const { return _index >= _parts.size(); }

  private:
    std::string _text;
    std::vector<std::pair<uint32_t, uint32_t>> _parts{};  // start and length of each field
    size_t _index = 0;
};
