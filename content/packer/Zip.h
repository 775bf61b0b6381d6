#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// A zip file that holds only names and bytes, no times: equal content gives an equal file.
class Zip {
  public:
    void Add(std::string_view name, std::string_view bytes);
    std::string Finish();

  private:
    std::string _files{}, _directory{};
    uint16_t _count = 0;
};
