#pragma once

#include "common/Canvas.h"

#include <string>
#include <vector>

class Shapes;

// Many pictures on one page with their names, for a developer who has to judge them.
class Sheet {
  public:
    Sheet(int columns, glm::ivec2 cell, art::Light paper) : _columns(columns), _cell(cell), _paper(paper) {}

    // Small pictures keep their size, large ones are shrunk into their cell.
    void Add(std::string name, art::Canvas picture);
    art::Canvas Draw(const Shapes& shapes) const;

  private:
    struct Entry {
        std::string Name{};
        art::Canvas Picture{};
    };

    int _columns;
    glm::ivec2 _cell;
    art::Light _paper;
    std::vector<Entry> _entries{};
};
