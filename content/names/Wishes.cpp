#include "names/Wishes.h"

#include "base/Files.h"
#include "base/authored/Authored.h"
#include "battle/story/Levels.h"

#include <algorithm>
#include <sstream>

namespace fs = std::filesystem;

namespace {

Json Read(const fs::path& file) { return ReadAuthored(file); }

std::vector<std::string> Split(const std::string& text, char at) {
    std::vector<std::string> parts;
    std::istringstream stream(text);
    for (std::string part; std::getline(stream, part, at);)
        if (const size_t begin = part.find_first_not_of(' '); begin != std::string::npos)
            parts.push_back(part.substr(begin));
    return parts;
}

}  // namespace

void Wishes::Want(const std::string& kind, const std::string& name, const std::vector<std::string>& places,
                  const std::string& who) {
    const auto isThere = [this](const std::string& place) { return _things.Has(place); };
    if (!name.empty() && std::ranges::none_of(places, isThere))
        _missing["no " + kind + " " + name].insert(who);
}

void Wishes::WantFigure(const std::string& name, const std::string& who) {
    Want("figure", name, {"units/Heroes/" + name}, who);
    for (const char* portrait : {"_pts", "_crd"})
        Want("portrait", name + portrait, {"portraits/" + name + portrait}, who);
}

void Wishes::AddCards(const Json& list) {
    for (const Json& card : list["cards"].AsItems()) {
        const std::string who = "the card " + card["name"].Text(), image = card["image"].Text();
        std::vector<std::string> places;
        for (const char* folder :
             {"CardImages", "CardEquipmentImages", "CardAllyImages", "CardLandmarkImages", "CardLevelImages"})
            places.push_back("images/" + std::string(folder) + "/" + image);
        Want("picture", image, places, who);
        if (card.Has("unit")) WantFigure(card["unit"]["model"].Text(), who);
        for (const auto& [key, folder] : {std::pair{"effectBefore", "EffectsPlay"},
                                          {"effect", "EffectsAttack"},
                                          {"effectOngoing", "EffectsOngoing"}}) {
            const std::string effect = card[key].Text();
            Want("effect", effect, {"effects/" + std::string(folder) + "/" + effect}, who);
        }
    }
}

void Wishes::AddWorld(const fs::path& world, const Json& models) {
    Json boards = Json::Object();
    for (const Json& board : models["boards"].AsItems()) boards[board["name"].Text()] = board;
    for (const Json& area : Read(world / "areas.json").AsItems())
        Want("map icon", area["icon"].Text(), {"mapicons/MapIcons/" + area["icon"].Text()},
             "the area " + area["name"].Text());
    for (const Json& hero : Read(world / "heroes.json").AsItems())
        WantFigure(hero["model"].Text(), "the hero " + hero["name"].Text());
    const Json creatures = Read(world / "creatures.json");
    for (const auto& [kind, creature] : creatures.AsMembers())
        WantFigure(creature.Has("figure") ? creature["figure"].Text() : kind, "the creature " + kind);
    const Json store = Read(world / "store.json");
    for (const auto& [shelf, products] : store["products"].AsMembers())
        for (const Json& product : products.IsList() ? products.AsItems() : Json::Items{products})
            Want("picture", product["i"].Text(), {"images/IAPImages/" + product["i"].Text()},
                 "the store's " + product["name"].Text());
    for (const auto& [id, keep] : Read(world / "keeps.json").AsMembers())
        AddLevel(keep, boards, "the keep " + id);
    const Levels levels(world);
    for (const auto& [name, level] : levels.All()) AddLevel(level.Authored(), boards, "level " + name);
}

void Wishes::AddLevel(const Json& level, const Json& boards, const std::string& who) {
    const std::string board = level["board"].Text();
    Want("board", board, {"levels/Gameboards/" + board}, who);
    if (const Json& known = boards[board]; known.Has("sizeX")) {
        const std::int64_t x = level["box"].At(2).Int(), y = level["box"].At(3).Int();
        if (x >= known["sizeX"].Int() || y >= known["sizeY"].Int())
            _missing["no tile " + std::to_string(x) + "," + std::to_string(y) + " on the board " + board]
                .insert(who);
    }
    for (const std::string& option : Split(level["options"].Text(), ',')) {
        const Json::Items& known = boards[board]["options"].AsItems();
        const bool isThere =
            std::ranges::any_of(known, [&](const Json& one) { return one.Text() == option; });
        if (!isThere) _missing["no option " + option + " of the board " + board].insert(who);
    }
    for (const Json& obstacle : level["os"].AsItems()) {
        const std::vector<std::string> parts = Split(obstacle.Text(), '|');
        if (parts.size() > 1) Want("obstacle", parts[1], {"obst/Obstacles/" + parts[1]}, who);
    }
    AddScene(level, who);
    const Json& moves = boards[board]["moves"];
    for (const auto& [key, value] : level["lmd"].AsMembers())
        AddMoves(Json{{"t", "nlm"}, {"key", key}}, moves, who);
    AddMoves(level["scenes"], moves, who);
}

void Wishes::AddMoves(const Json& steps, const Json& moves, const std::string& who) {
    const auto want = [&](const std::string& move) {
        const bool isThere =
            std::ranges::any_of(moves.AsItems(), [&](const Json& one) { return one.Text() == move; });
        if (!isThere) _missing["nothing on the board moves by " + move].insert(who);
    };
    for (const Json& step : steps.AsItems()) AddMoves(step, moves, who);
    for (const auto& [key, value] : steps.AsMembers()) AddMoves(value, moves, who);
    if (steps["t"].Text() == "nlm") want(steps["key"].Text());
    if (steps["t"].Text() == "na")
        for (const Json& clip : steps["a"].AsItems()) want(clip.Text());
}

// Figures, portraits, music and pictures may be named at any depth of a level.
void Wishes::AddScene(const Json& steps, const std::string& who) {
    for (const Json& step : steps.AsItems()) AddScene(step, who);
    for (const auto& [key, value] : steps.AsMembers()) {
        if (key == "figure") WantFigure(value.Text(), who);
        if (key == "d" && value.Has("p"))
            Want("portrait", value["p"].Text(), {"portraits/" + value["p"].Text()}, who);
        if (key == "music" || key == "lm") Want("music", value.Text(), {"music/" + value.Text()}, who);
        if (key == "image")
            Want("picture", value.Text(), {"images/CardEquipmentImages/" + value.Text()}, who);
        AddScene(value, who);
    }
}

void Wishes::AddFiles(const fs::path& folder, const std::string& bundle) {
    // Files that ship with the client must work before any bundle is loaded.
    const auto places = [&](const std::string& name) -> std::vector<std::string> {
        if (bundle.empty()) return {"shipped/" + name};
        return {"shipped/" + name, name, bundle + "/" + name};
    };
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".xml" && entry.path().extension() != ".tmpl") continue;
        const std::string file = fs::relative(entry.path(), folder);
        std::istringstream text(ReadFile(entry.path()).value_or(""));
        std::string line;
        for (int number = 1; std::getline(text, line); ++number)
            for (const std::string& value : Split(line, '"'))
                for (const std::string& name : Split(value, ';')) {
                    const size_t slash = name.find('/');
                    if (slash == std::string::npos || !_things.IsShippedFolder(name.substr(0, slash)))
                        continue;
                    Want("file", name, places(name), file + ":" + std::to_string(number));
                }
    }
}

std::vector<std::string> Wishes::Missing() const {
    constexpr size_t Told = 3;
    std::vector<std::string> lines;
    for (const auto& [what, all] : _missing) {
        std::string line = what + ", which is named by ";
        size_t count = 0;
        for (const std::string& who : all)
            if (count++ < Told) line += (count > 1 ? ", " : "") + who;
        if (all.size() > Told) line += " and " + std::to_string(all.size() - Told) + " more";
        lines.push_back(line);
    }
    return lines;
}
