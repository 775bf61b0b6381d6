#include "battle/story/Levels.h"

#include "base/Files.h"

#include <stdexcept>
#include <utility>

namespace {

Json ReadObject(const std::filesystem::path& file) {
    Json content = ReadAuthored(file);
    if (!content.IsObject()) throw std::runtime_error("not a JSON object: " + file.string());
    return content;
}

void FindNotes(const Json& steps, std::set<std::string>& notes) {
    for (const Json& step : steps.AsItems()) FindNotes(step, notes);
    for (const auto& [key, value] : steps.AsMembers())
        if (key == "note")
            notes.insert(value.Text());
        else
            FindNotes(value, notes);
}

}  // namespace

Levels::Levels(const std::filesystem::path& world) {
    if (!std::filesystem::is_directory(world / "levels")) return;
    std::map<std::string, Json> ofAreas;
    const Json areas = ReadAuthored(world / "areas.json");
    for (const Json& area : areas.AsItems()) ofAreas[area["id"].Text()] = area;

    for (const auto& file : std::filesystem::directory_iterator(world / "levels")) {
        if (file.path().extension() != ".json") continue;
        const std::string name = file.path().stem();
        Json level = ReadObject(file);
        const Json& area = ofAreas[name.substr(0, name.find('.'))];
        for (const char* key : {"level", "ownFirst"})
            if (!level.Has(key)) level[key] = std::as_const(area)[key];
        _levels[name] = Level(std::move(level));
    }
}

const Level* Levels::Find(int area, int level) const {
    const auto found = _levels.find(std::to_string(area) + "." + std::to_string(level));
    return found == _levels.end() ? nullptr : &found->second;
}

std::set<std::string> Levels::NotesOf(int area) const {
    std::set<std::string> notes;
    for (int level = 1; const Level* authored = Find(area, level); ++level)
        FindNotes((*authored)["scenes"], notes);
    return notes;
}
