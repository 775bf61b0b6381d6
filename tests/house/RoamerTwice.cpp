// Taps each control twice within half a second: the second tap must order nothing that the player has not
// seen.
#include "engine/data/Json.h"
#include "house/Roamer.h"

#include <algorithm>
#include <sstream>

namespace {

// Controls on which two taps may change the player's possessions otherwise than a single tap, and why.
constexpr std::pair<const char*, const char*> Quick[] = {
    {"ButtonPlus", "it stays where it was: another copy"},
    {"ButtonMinus", "likewise"},
    {"ListItemReward", "his gifts lie in another order each time"},
};

// All that a tap may cost the player, without values that change by themselves.
std::string Belongings(const engine::Json& profile) {
    std::string told;
    for (const char* key : {"gold", "gems", "goldw", "cards", "decks"})
        told += profile[key].ToCompact() + "\n";
    for (const char* key : {"keep", "lent"}) told += profile["notes"][key].ToCompact() + "\n";
    return told + (profile["battle"] ? "in a battle" : "");
}

// The lines that differ.
std::string Difference(const std::string& once, const std::string& twice) {
    std::istringstream ofOnce(once), ofTwice(twice);
    std::string found;
    for (std::string one, two; std::getline(ofOnce, one) && std::getline(ofTwice, two);)
        if (one != two) found += "\n  once:  " + one + "\n  twice: " + two;
    return found;
}

// The control's path without digits, so that the same button of all rows is one kind.
std::string Kind(std::string path) {
    std::erase_if(path, [](char each) { return each >= '0' && each <= '9'; });
    return path;
}

}  // namespace

std::string Roamer::Possessions() {
    const engine::Json books = engine::Json::Parse(_game.Ask("books").substr(3));
    return Belongings(engine::Json::Parse(_game.Server.Control("profile", R"({"uid":1000})"))) + " clan " +
           books["clan"].ToCompact();
}

// Restores the player's profile, and starts the client again.
void Roamer::GoBackTo(const std::string& profile) {
    Do("quit");
    _game.Client->End();
    const engine::Json now = engine::Json::Parse(_game.Server.Control("profile", R"({"uid":1000})"));
    const engine::Json then = engine::Json::Parse(profile);
    std::string gone;
    for (const auto& [table, entries] : now.Members()) {
        std::string extra;
        for (const auto& [key, value] : entries.Members())
            if (!then[table].Has(key)) extra += (extra.empty() ? "\"" : ",\"") + std::string(key) + "\":null";
        if (!extra.empty()) gone += ",\"" + std::string(table) + "\":{" + extra + "}";
    }
    _game.Server.Control("profile", R"({"uid":1000)" + gone + "}");
    _game.Server.Control("profile", R"({"uid":1000,)" + profile.substr(1));
    _game.StartClient();
    Do("wait PanelReady/Content/Menu/Regular 60; skip 3");
}

std::string Roamer::TapEverythingTwice(const std::filesystem::path& folder, size_t part, size_t parts) {
    std::string faults;
    const std::string stopped = Tell(
        [&] {
            SpendAMonth();
            AdmitAVillager();
            std::vector<std::string> ways;
            for (const Way& way : Ways()) ways.push_back("tap " + way.Button);
            for (const char* way : FurtherScreens()) ways.emplace_back(way);
            for (const KnownBox& box : KnownBoxes())
                ways.push_back((box.Way.empty() ? "" : box.Way + "; ") + box.Opens);
            for (size_t i = part; i < ways.size(); i += parts) TapTwiceAt(ways[i], faults);
            CheckLog();
        },
        folder);
    return stopped + faults;
}

void Roamer::TapTwiceAt(const std::string& way, std::string& faults) {
    // A tap of the way may fail, if the player has used up what it leads to.
    const auto arrive = [&] {
        ReturnToMenu();
        std::istringstream taps(way + "; skip 2");
        for (std::string tap; std::getline(taps, tap, ';');) Ask(tap.substr(tap.find_first_not_of(' ')));
        return Look();
    };
    // Several controls may have the same name.
    const auto find = [&](const Control& wanted) -> std::string {
        std::string point;
        for (const Control& each : Reached())
            if (each.Path == wanted.Path && (point.empty() || each.Point == wanted.Point)) point = each.Point;
        return point;
    };
    const auto tap = [&](const std::string& point, bool twice) {
        Ask("tap " + point);
        if (twice) {
            Pass(0.1 * static_cast<double>(1 + Any(4)));
            Ask("poke " + point);
        }
        Pass(3);  // a purchase waits a second for more taps
        return Possessions();
    };
    Place place = arrive();
    for (const Control& control : Reached()) {
        if (LeadsOut(control.Path) || !_tapped.insert(Kind(control.Path)).second) continue;
        if (Look() != place || find(control).empty()) place = arrive();
        const std::string point = find(control);
        if (point.empty()) continue;
        const std::string profile = _game.Server.Control("profile", R"({"uid":1000})");
        const std::string before = Possessions(), twice = tap(point, true);
        if (twice == before) continue;
        GoBackTo(profile);
        place = arrive();
        const std::string again = find({control.Path, point});
        const std::string once = again.empty() ? before : tap(again, false);
        const bool isMeant = std::ranges::any_of(
            Quick, [&](const auto& quick) { return control.Path.find(quick.first) != std::string::npos; });
        if (once != twice && !isMeant)
            faults += control.Path + " at " + point + " by \"" + way + "\"" + Difference(once, twice) + "\n";
    }
}
