/*
 * Loads the levels of a campaign from a folder of JSON files and answers questions about what is
 * in them. The constructor does all the reading and fills _levels; no other method changes the
 * map, so a pointer from Find stays good until the object is assigned or destroyed. The questions
 * about notes and cards look up levels there and gather values from their scenes with FindAll.
 */
#include "battle/story/Levels.h"

#include "base/authored/Authored.h"
#include "battle/Reward.h"
#include "battle/story/LevelID.h"

#include <set>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace {

Json ReadObject(const std::filesystem::path& file) {
    Json content = ReadAuthored(file);
    if (!content.IsObject()) throw std::runtime_error("not a JSON object: " + file.string());
    return content;
}

// Collects all values of this key in the steps, at any depth.
void FindAll(const Json& steps, std::string_view wanted, Json::Items& found) {
    for (const Json& step : steps.AsItems()) FindAll(step, wanted, found);
    // A matching value is taken whole and not searched again, so the same key nested inside it is
    // not found separately.
    for (const auto& [key, value] : steps.AsMembers())
        if (key == wanted)
            found.push_back(value);
        else
            FindAll(value, wanted, found);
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
        // "6.1" belongs to area "6". The area only fills in keys that the level lacks, so the
        // level's own file wins.
        const Json& area = ofAreas[name.substr(0, name.find('.'))];
        for (const char* key : {"level", "ownFirst"})
            if (!level.Has(key)) level[key] = std::as_const(area)[key];
        _levels[name] = Level(std::move(level));
    }
}

const Level* Levels::Find(int area, int level) const {
    const auto found = _levels.find(LevelID(area, level).Name());
    return found == _levels.end() ? nullptr : &found->second;
}

std::set<std::string> Levels::NotesOf(int area) const {
    Json::Items found;
    // Stops at the first number without a level: with 6.1, 6.2 and 6.4, the notes of 6.4 are not
    // found.
    for (int level = 1; const Level* authored = Find(area, level); ++level)
        FindAll((*authored)["scenes"], "note", found);
    std::set<std::string> notes;
    for (const Json& note : found) notes.insert(note.Text());
    return notes;
}

std::set<int> Levels::CardsGivenIn(const std::string& level) const {
    Json::Items found;
    // Unlike Find, at() throws for an unknown level.
    FindAll(_levels.at(level)["scenes"], "get", found);
    std::set<int> cards;
    for (const Json& rewards : found)
        for (const Json& reward : rewards.AsItems())
            if (const int card = Reward(reward).Card(); card != 0) cards.insert(card);
    return cards;
}
