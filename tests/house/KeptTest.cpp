// A player's changes are still there at the next start, however the client has ended.
#include "house/Traveller.h"

#include <gtest/gtest.h>

#include <fstream>
#include <functional>
#include <set>
#include <string>
#include <vector>

namespace {

// Each place is one change a player can make, written as commands for the client, with steps
// parted by semicolons. The test walks `Way`, asks `Shown`, carries out `Change` and asks again,
// then lets the client end in one of the `Ways`, starts it anew and compares the answers.
// `Holders` lists class names parted by blanks, and the test checks at its end that no other class
// has held something back.
struct Place {
    std::string Name{};
    std::string Holders{};  // the classes that may delay sending this change
    std::string Way{};      // the way from the menu
    std::string Change{};
    std::string Shown{};  // commands to the client whose answers show the change
};

const std::vector<Place>& Places() {
    // `text` replaces what the field contains, as Control+A selects it before the typing. It ends
    // with "type ", so the words must follow directly, and the semicolon that opens `ok` ends
    // them.
    const std::string text = "; skip 0.5; tap MessageBoxInput/Panel/Input; key LeftControl+A; type ",
                      ok = "; tap MessageBoxInput/Panel/Buttons/ButtonOK; skip 0.2";
    // The order counts: the clan is founded just before "the clan's message", and "the clan's
    // rules" needs the same clan, so it has to come later.
    static const std::vector<Place> places{
        {"a deck", "PanelDeckManagerEdit GameUserData",
         "tap ButtonDecks/Button; skip 2; tap DeckSelector/DeckSelectItem; skip 2",
         "tap ButtonName" + text + "Lanterns" + ok, "text ButtonName/Text; battle"},
        {"the list of decks", "ServerCampaign", "tap ButtonDecks/Button; skip 2", "drag 363 509 917 509",
         "books"},
        {"the shop", "StoreLists", "tap ButtonShop/Button; skip 2; tap TabGold; skip 1",
         "tap 325 458; tap 325 458; tap 325 458", "books"},
        {"the workshop", "CraftingJob", "tap ButtonWorkshop/Button; skip 2",
         "tap ButtonCraft; skip 1; tap ButtonPotions; skip 2; tap Cards/CR: 0; skip 2;"
         "tap Slot1/Result/ResultCard/ResultCard; skip 2; tap Slot1/Result/ButtonMore",
         "books"},
        {"the options", "GUIOptionsScreen", "tap ButtonOptions/Button; skip 1", "press Music/Slider; release",
         "at Music/Slider/Handle"},
        {"the clan's message", "PanelClan", "tap ButtonClan/Button; skip 2",
         "tap Board/Message" + text + "Raid at eight" + ok, "text Board/Message/View/Content/Words"},
        {"the clan's rules", "PanelClan", "tap ButtonClan/Button; skip 2; tap TabSettings; skip 1",
         "tap Rules/Invite; tap Rules/LeastScore", "text Rules/Invite/Value; text Rules/LeastScore/Value"}};
    return places;
}

// `Go` must end the client, because `Restart` starts the next one right after it. `Name` becomes
// part of the test's name, so it may contain only letters and digits, and the test compares it
// with "Battle".
struct Leaving {
    std::string Name{};
    std::function<void(Traveller&)> Go{};
};

// SIGKILL cannot be caught, so the client gets no chance to send or save anything as it ends.
void Kill(Traveller& player) {
    player.Do("skip 0.5");  // gives the requests time to reach the server
    player.Client->End(SIGKILL);
}

// The orderly way out: the client gets the command to quit, and its exit code has to be 0.
void Close(Traveller& player) {
    player.Do("quit");
    EXPECT_EQ(player.Client->End(), 0);
}

// Taps his own name in the chat, and begins a test raid on himself.
void Fight(Traveller& player) {
    player.Do("tap ButtonChat; skip 0.5; tap ContainerChat/Writing/Input; type Who dares?; key Enter");
    // The chat may show several controls that match, so each is tried until its box has the button
    // for a test raid. A box without it is closed again with Escape.
    const auto hasFoundHimself = [&] {
        player.Do("skip 0.5");
        for (const std::string& name : Traveller::PointsIn(player.Ask("controls"), "Who")) {
            player.Do("tap " + name + "; wait ModalUserClanBox/User/Facts 10; skip 1");
            if (player.Ask("at ButtonRaidTest").starts_with("ok")) return true;
            player.Do("key Escape; skip 0.5");
        }
        return false;
    };
    // The work is done in the condition: up to ten rounds, each starting with half a second for
    // the message to appear.
    for (int i = 0; i < 10 && !hasFoundHimself(); ++i) {
    }
    player.Do("tap ButtonRaidTest; skip 2; tap DeckSelector/DeckSelectItem; skip 3");
    // Makes sure that the client is killed while the battle is loading, and not in the menu.
    EXPECT_TRUE(player.Ask("battle").starts_with("ok PanelLoadLevel - ")) << player.Ask("battle");
    Kill(player);
    // Takes the begun battle out of the profile, as `Restart` waits for the menu next. This comes
    // after the kill, when the client can no longer take part.
    player.Server.Control("profile", R"({"uid":1000,"battle":null})");
}

// The new content waits until the player is back in the menu.
void MeetNewContent(Traveller& player) {
    namespace fs = std::filesystem;
    // Counts over all calls in this process, so that two calls in a row never install the same
    // bundle: the first takes obst.kelb, the second effects.kelb, the third obst.kelb again.
    static int edition = 0;
    const fs::path text = player.Server.Bundles() / "text.kelb",
                   other = ++edition % 2 ? "obst.kelb" : "effects.kelb";
    // `copy_file` fails if its target exists, so the old bundle has to go first.
    fs::remove(text);
    fs::copy_file(player.Server.Bundles() / other, text);
    fs::remove(player.Server.Bundles() / "versions.json");
    player.Do("skip 121; skip 2");
    for (int i = 0; i < 5 && !player.Ask("battle").starts_with("ok PanelReady"); ++i)
        player.Do("key Escape; skip 1");
    // Waiting for the menu alone would succeed at once with the old one. It must be gone first,
    // and then come back.
    player.Do(
        "wait MessageBox 10; skip 1; tap MessageBox/Panel/Buttons/ButtonOK; gone PanelReady/Content 5;"
        "wait PanelReady/Content 30");
    Kill(player);
}

// Every way ends the client itself, most of them through `Kill`. What differs is what the player
// does between the change and the end.
const Leaving Ways[] = {
    {"Back",
     [](Traveller& player) {
         player.Do("tap ButtonBack");
         Kill(player);
     }},
    {"Away",
     [](Traveller& player) {
         player.Do("minimise");
         Kill(player);
     }},
    {"Close", Close},
    {"Battle", Fight},
    {"NewContent", MeetNewContent},
};

class Kept : public testing::TestWithParam<Leaving>, protected Traveller {
  protected:
    void SetUp() override {
        SignIn();
        AcceptName();
        StartRich();
        // Heroes of this level may go on raids.
        Server.Control("profile", R"({"uid":1000,"gold":50000,"heroes":{
            "11":{"level":4,"xp":0},"12":{"level":4,"xp":0},"13":{"level":4,"xp":0}}})");
        // The profile was changed on the server while the client ran, so the tests begin with a
        // client started after that.
        Restart(&Close);
    }
    // `leave` has to end the running client. This returns once the new one shows the menu.
    void Restart(const std::function<void(Traveller&)>& leave) {
        leave(*this);
        StartClient();
        Do("wait PanelReady/Content/Menu/Regular 30; skip 3");
    }
    void FoundClan() {
        GoToMenu();
        Do("tap ButtonClan/Button; skip 1; tap ButtonFound; skip 1; tap "
           "PanelClanCreate/Content/Panel/Name/Field;"
           "type Lantern Eaters; tap ButtonSubmit; wait TabSettings 5; skip 1");
        Restart(&Close);
    }
    // Presses Escape at most five times, and not at all if the menu is already there. It does not
    // report when the menu is still missing after that.
    void GoToMenu() {
        for (int i = 0; i < 5 && !Ask("battle").starts_with("ok PanelReady - "); ++i)
            Do("key Escape; skip 1");
    }
    void GoTo(const Place& place) {
        GoToMenu();
        Do(place.Way);
        // The answer is dropped, since later visits have no such box.
        Ask("tap MessageBoxInfo/Panel/ButtonOK");  // closes the help box of the first visit
        Do("skip 1");
    }
    // Asks each command by itself and puts each answer on its own line: "text ButtonName/Text;
    // battle" gives two lines. `std::ws` skips the blank after a semicolon.
    std::string Shown(const Place& place) {
        std::istringstream questions(place.Shown);
        std::string shown;
        for (std::string question; std::getline(questions >> std::ws, question, ';');)
            shown += Ask(question) + "\n";
        return shown;
    }
};

// All places are tried one after another with the same player, so changes pile up from place to
// place. `known` gathers the classes that reported a change not yet sent.
TEST_P(Kept, ChangesAreShownAgainAfterTheNextStart) {
    std::set<std::string> known;
    for (const Place& place : Places()) {
        SCOPED_TRACE(place.Name);
        // The whole of `Holders` is compared, so a clan place that listed a second class would not
        // count as one.
        const bool isClan = place.Holders == "PanelClan";
        // `Fight` needs the button for a test raid, which a clan member's profile has only if he has a score
        // in the war.
        if (isClan && GetParam().Name == "Battle") continue;
        if (place.Name == "the clan's message") FoundClan();
        GoTo(place);
        const std::string before = Shown(place);
        Do(place.Change);
        const std::string shown = Shown(place);
        // Without this check, a change that did nothing would pass the comparison after the
        // restart.
        EXPECT_NE(shown, before);
        // Must be asked before the restart, while the client that made the change still runs.
        // `substr(3)` cuts off "ok ", and the rest is split at blanks into class names.
        std::istringstream held(Ask("untold").substr(3)), named(place.Holders);
        for (std::string holder; held >> holder;) known.insert(holder);
        Restart(GetParam().Go);
        GoTo(place);
        EXPECT_EQ(Shown(place), shown);
    }
    // Goes through all places, also those that the battle run leaves out, so that their classes
    // are not reported as untried.
    for (const Place& place : Places()) {
        std::istringstream holders(place.Holders);
        for (std::string holder; holders >> holder;) known.erase(holder);
    }
    // The message is evaluated only on failure, so `begin` is not dereferenced when the set is
    // empty.
    EXPECT_TRUE(known.empty()) << *known.begin() << " holds something back, and no place here tries it";
}

INSTANTIATE_TEST_SUITE_P(Leaving, Kept, testing::ValuesIn(Ways),
                         [](const auto& way) { return way.param.Name; });

}  // namespace
