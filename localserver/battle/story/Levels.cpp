#include "battle/story/Levels.h"

#include "base/Files.h"

#include <stdexcept>

Levels::Levels(const std::filesystem::path& world) {
    if (!std::filesystem::is_directory(world / "levels")) return;
    for (const auto& file : std::filesystem::directory_iterator(world / "levels")) {
        if (file.path().extension() != ".json") continue;
        Json authored = Json::Parse(ReadFile(file).value_or(""));
        if (authored.IsNull()) throw std::runtime_error("not JSON: " + file.path().string());
        _levels[file.path().stem()] = Level(std::move(authored));
    }
}

const Level* Levels::Find(int area, int level) const {
    const auto found = _levels.find(std::to_string(area) + "." + std::to_string(level));
    return found == _levels.end() ? nullptr : &found->second;
}
