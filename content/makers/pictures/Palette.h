#pragma once

#include "common/Canvas.h"

#include <filesystem>
#include <map>
#include <string>

// The named colours that the client's styles use too.
class Palette {
  public:
    explicit Palette(const std::filesystem::path& file);

    // A name of the palette or "#RRGGBB".
    art::Light Find(const std::string& name) const;

  private:
    std::map<std::string, art::Light> _colours{};
};
