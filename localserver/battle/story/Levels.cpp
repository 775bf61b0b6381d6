#include "battle/story/Levels.h"

#include "base/Files.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace {

Json ReadObject(const std::filesystem::path& file) {
    Json content = Json::Parse(ReadFile(file).value_or(""));
    if (!content.IsObject()) throw std::runtime_error("not a JSON object: " + file.string());
    return content;
}

// What plays the part of something that nobody has made yet. It may need a stand-in itself.
std::string PlayedBy(const Json& standIns, std::string name) {
    while (standIns.Has(name)) name = standIns[name].Text();
    return name;
}

// What is named where, and the list of those who play its part.
constexpr std::pair<std::string_view, const char*> Named[] = {
    {"board", "boards"}, {"figure", "figures"}, {"lm", "music"}, {"music", "music"}};

// The same with everything that can be shown, also in its scenes.
Json WithStandIns(const Json& authored, const Json& standIns) {
    if (authored.IsList()) {
        Json list = Json::List();
        for (const Json& item : authored.AsItems()) list.Add(WithStandIns(item, standIns));
        return list;
    }
    if (!authored.IsObject()) return authored;
    Json object = Json::Object();
    for (const auto& [key, value] : authored.AsMembers()) {
        const auto named = std::ranges::find(Named, key, &std::pair<std::string_view, const char*>::first);
        object[key] = named == std::end(Named) ? WithStandIns(value, standIns)
                                               : Json(PlayedBy(standIns[named->second], value.Text()));
    }
    return object;
}

// "x,y|model|..."
std::string WithModel(const std::string& obstacle, const Json& standIns) {
    const std::size_t begin = obstacle.find('|') + 1, end = obstacle.find('|', begin);
    return obstacle.substr(0, begin) + PlayedBy(standIns, obstacle.substr(begin, end - begin)) +
           obstacle.substr(end);
}

// "tables,chairs"
std::string WithOptions(const std::string& options, const Json& standIns) {
    std::istringstream names(options);
    std::string text;
    for (std::string name; std::getline(names, name, ',');)
        text += (text.empty() ? "" : ",") + PlayedBy(standIns, name);
    return text;
}

}  // namespace

Levels::Levels(const std::filesystem::path& world) {
    if (!std::filesystem::is_directory(world / "levels")) return;
    const Json standIns = ReadObject(world / "stand-ins.json");
    std::map<std::string, Json> ofAreas;
    const Json areas = Json::Parse(ReadFile(world / "areas.json").value_or(""));
    for (const Json& area : areas.AsItems()) ofAreas[area["id"].Text()] = area["level"];

    for (const auto& file : std::filesystem::directory_iterator(world / "levels")) {
        if (file.path().extension() != ".json") continue;
        const std::string name = file.path().stem();
        Json level = WithStandIns(ReadObject(file), standIns);
        level["options"] = WithOptions(level["options"].Text(), standIns["options"]);
        Json obstacles = Json::List();
        for (const Json& obstacle : level["os"].AsItems())
            obstacles.Add(WithModel(obstacle.Text(), standIns["obstacles"]));
        level["os"] = std::move(obstacles);
        if (!level.Has("level")) level["level"] = ofAreas[name.substr(0, name.find('.'))];
        _levels[name] = Level(std::move(level));
    }
}

const Level* Levels::Find(int area, int level) const {
    const auto found = _levels.find(std::to_string(area) + "." + std::to_string(level));
    return found == _levels.end() ? nullptr : &found->second;
}
