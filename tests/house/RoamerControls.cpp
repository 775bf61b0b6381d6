// How much room a tap has for each control, on every screen and box.
#include "house/Roamer.h"

#include <sstream>

// Screens that open from those behind the menu's buttons.
const std::vector<const char*>& Roamer::FurtherScreens() {
    static const std::vector<const char*> screens = {
        "tap ButtonDecks/Button; skip 1.5; tap DeckSelector/DeckSelectItem",
        "tap ButtonShop/Button; skip 1.5; tap TabOffers",
        "tap ButtonShop/Button; skip 1.5; tap TabGems",
        "tap ButtonShop/Button; skip 1.5; tap TabWar",
        "tap ButtonQuests/Button; skip 1.5; tap TabAchievements",
        "tap ButtonClan/Button; skip 2; tap TabMembers",
        "tap ButtonClan/Button; skip 2; tap TabSettings",
        "tap ButtonInventory/Button; skip 1.5; tap ButtonAbility",
        "tap ButtonInventory/Button; skip 1.5; tap ButtonWar",
        "tap ButtonRaids; skip 1.5; tap Standing/ButtonRanks",
        "tap Campaign/ButtonPlay; wait Area: The Dry Well (20) 10; skip 14; tap Area: The Dry Well (20)",
    };
    return screens;
}

void Roamer::Measure(const std::string& place, std::set<std::string>& small) {
    // The least width and height of any control, in fingertips. It is not 1 because the buttons on cards have
    // a little less: a tap between such a button and the card's middle may mean the card.
    constexpr float Enough = 0.9F;
    std::istringstream rooms(Ask("rooms").substr(2));
    for (std::string room; std::getline(rooms, room, ';');) {
        const size_t down = room.rfind(' '), across = room.rfind(' ', down - 1);
        for (const std::string& size : {room.substr(across + 1, down - across - 1), room.substr(down + 1)})
            if (std::stof(size) < Enough && !size.ends_with('|'))
                small.insert(room.substr(1) + " on " + place);
    }
}

std::string Roamer::MeasureControls(const std::filesystem::path& folder) {
    std::set<std::string> small;
    const std::string fault = Tell(
        [&] {
            SpendAMonth();
            AdmitAVillager();
            ReturnToMenu();
            Measure("the menu", small);
            for (const Way& way : Ways()) {
                Do("tap " + way.Button + "; skip 2");
                Measure(way.Opens, small);
                ReturnToMenu();
            }
            for (const char* way : FurtherScreens()) {
                Do(std::string(way) + "; skip 2");
                Measure(way, small);
                ReturnToMenu();
            }
            for (const KnownBox& box : KnownBoxes()) {
                GoTo(box);
                Measure(box.Name, small);
            }
        },
        folder);
    std::string report = fault;
    for (const std::string& each : small) report += each + "\n";
    return report;
}
