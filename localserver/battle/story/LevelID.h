#pragma once
#include <string>

// A level of the campaign. Its name "10.3" means the third level of area 10.
struct LevelID {
    LevelID(int area, int number) : Area(area), Number(number) {}
    explicit LevelID(const std::string& name)
        : Area(std::stoi(name)), Number(std::stoi(name.substr(name.find('.') + 1))) {}
    std::string Name() const { return std::to_string(Area) + "." + std::to_string(Number); }

    int Area = 0, Number = 0;
};
