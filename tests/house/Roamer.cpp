/*
 * Drives the game with random acts and checks that the player can get back to the menu from
 * wherever they lead. A run starts from a prepared profile; each story then mixes taps, drags,
 * typing and late answers, goes back to the menu, opens what the menu offers and checks the log.
 * Decisions rest on Place, the screen and box that the client reports: two equal places in a row
 * mean that a step had no effect. A broken expectation ends the run through Fail, and Tell turns
 * it into the returned text.
 */
#include "house/Roamer.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace {

constexpr int ActsOfAStory = 30;
constexpr double Pause = 0.5;  // seconds after most acts of the player
// After this many presses of the back button without effect, the player tries another way.
constexpr int Patience = 3;
// Needed besides the idle count, which starts again at each change: two screens that lead to each
// other would otherwise keep the loop going forever.
constexpr int MostPresses = 60;  // presses of back until the player has to be in the menu

// The profile of a player after a month: five heroes who may go to war, a good part of the world, some of
// each kind of card, and a gift.
std::string Month(std::int64_t now) {
    std::string cards, heroes, areas;
    for (const int first : {101, 111, 121, 131, 141, 151})
        for (int card = first; card < first + 4; ++card) cards += "\"" + std::to_string(card) + "\":[4,0],";
    for (const int card : {201, 202, 203, 204, 211, 222, 301, 302, 303, 304, 305,
                           401, 402, 403, 411, 412, 413, 414, 415, 421, 422, 423})
        cards += "\"" + std::to_string(card) + "\":[20,0],";
    // Each entry ends with a comma; the last one has to go, or the JSON is invalid.
    cards.pop_back();
    for (int hero = 11; hero < 16; ++hero)
        heroes += "\"" + std::to_string(hero) + "\":{\"level\":6,\"xp\":0},";
    heroes.pop_back();
    for (const auto& [area, levels] :
         {std::pair(6, 4), {2, 3}, {3, 4}, {10, 3}, {4, 3}, {5, 5}, {11, 3}, {1, 4}})
        areas += "\"" + std::to_string(area) + "\":{\"done\":1,\"won\":" + std::to_string(levels) + "},";
    areas.pop_back();
    // The decks name only heroes and cards from the lists above, so change them together. The gift
    // is 90000 seconds, or 25 hours, old. The login day is yesterday's number: if now falls on day
    // 20000, it is 19999, and the streak can go on today.
    return R"({"uid":1000,"gold":50000,"gems":900,"goldw":300,"cards":{)" + cards + R"(},"heroes":{)" +
           heroes + R"(},"areas":{)" + areas + R"(},
        "decks":{"1":{"name":"First Party","valid":1,"heroes":[11,12,13],"worn":[[202,211,0],[201,222,0],[203,0,0]],
                      "cards":{"101":4,"111":4,"112":4,"121":4}},
                 "2":{"name":"The Quiet Ones","valid":1,"heroes":[14,15,12],"worn":[[204,211,0],[0,222,0],[201,211,0]],
                      "cards":{"101":3,"131":4,"141":4}}},
        "gifts":{"1":{"text":"For the road","at":)" +
           std::to_string(now - 90000) +
           R"(,"list":[{"t":"gold","v":50},{"t":"gems","v":20},{"t":"card","id":104,"n":1}]}},
        "notes":{"battles":60,"war":{"score":500,"stash":400},"rations":{"war":)" +
           std::to_string(now + 24 * 3600) + R"(},"login":{"streak":3,"day":)" +
           std::to_string(now / (24 * 3600) - 1) + "}}}";
}

}  // namespace

// Controls that would end the game or the session, or open another program.
bool Roamer::LeadsOut(const std::string& control) {
    // Finds the name anywhere in the path, so a control below such a button counts too.
    return std::ranges::any_of(
        std::array{"ButtonLogOut", "ButtonAccount", "ButtonReload", "ButtonFullScreen", "ButtonCommunity",
                   "ButtonWiki", "ButtonFacebook"},
        [&](const char* name) { return control.ends_with(name) || control.find(name) != std::string::npos; });
}

std::string Roamer::Play(int stories, const std::filesystem::path& folder) {
    // Lives outside the lambda so that the report can name the story that failed. A failure during
    // the preparation counts as story 1.
    int story = 1;
    const std::string fault = Tell(
        [&] {
            SpendAMonth();
            for (; story <= stories; ++story) {
                if (Any(3) == 0) LetADayPass();
                for (int i = 0; i < ActsOfAStory; ++i) Act();
                ReturnToMenu();
                OpenEverything();
                CheckLog();
            }
        },
        folder);
    return fault.empty() ? fault : "in story " + std::to_string(story) + ": " + fault;
}

void Roamer::SpendAMonth() {
    SignIn();
    Do("skip 2; quit");
    StartWith(Month(_game.Server.Now()));
    ReturnToMenu();
    // Without a clan, ButtonClan would not lead to PanelClan, which Ways() expects.
    Do("tap ButtonClan/Button; skip 1; tap ButtonFound; skip 1; tap PanelClanCreate/Content/Panel/Name/Field;"
       "type Lantern Eaters; tap ButtonSubmit; wait TabSettings 5; skip 1");
}

// The profile is set between the end of the old client and the start of the new one, so that the
// new one starts with it. It may hold just a few entries, as the boxes' Finds do.
void Roamer::StartWith(const std::string& profile) {
    _game.Client->End();
    _game.Server.Control("profile", profile);
    _game.StartClient();
    Do("wait PanelReady/Content/Menu/Regular 60; skip 3");
}

// ---- at random --------------------------------------------------------------------------------------------

void Roamer::Act() {
    // Of 100 draws, 70 tap a control, 6 tap any point, 6 drag, 6 go back, 4 type and 3 make
    // answers late. The remaining 5 do nothing but let time pass. A further draw anywhere shifts
    // all later ones of the same seed.
    const size_t chance = Any(100);
    const auto point = [&] { return std::to_string(Any(Width)) + " " + std::to_string(Any(Height)); };
    if (chance < 70)
        Tap();
    else if (chance < 76)
        Ask("tap " + point());
    else if (chance < 82)
        Ask("drag " + point() + " " + point());
    else if (chance < 88)
        PressBack();
    else if (chance < 92)
        Write();
    else if (chance < 95)
        _game.Server.Control("fault", R"({"do":"late","seconds":0.4,"times":3})");
    // One time in four the next tap comes at once.
    if (Any(4) != 0) Pass(Pause);
    Observe();
}

void Roamer::Tap() {
    std::vector<Control> reached = Reached();
    // In this box OK would end the client, so it is left out below.
    const bool mayEnd = _game.Ask("text MessageBox/Panel/Ribbon/Title") == "ok Exit game?";
    std::erase_if(reached, [&](const Control& control) {
        return LeadsOut(control.Path) || (mayEnd && control.Is("ButtonOK"));
    });
    if (reached.empty()) return;
    std::ranges::shuffle(reached, _chance);
    // Of up to three controls in random order, takes the one tapped least so far: with 5, 0 and 2
    // taps, the second. A new control counts as 0, so rare ones get their turn while the choice
    // stays random.
    const Control& chosen = *std::ranges::min_element(
        reached.begin(), reached.begin() + static_cast<ptrdiff_t>(std::min<size_t>(reached.size(), 3)), {},
        [&](const Control& control) { return _taps[control.Path]; });
    ++_taps[chosen.Path];
    Ask(Any(12) == 0 ? "hold " + chosen.Point + " 1.2" : AnyTap() + chosen.Point);
    if (chosen.Path.ends_with("Input") || chosen.Path.ends_with("Field")) Write();
}

void Roamer::Write() {
    // Covers a single letter, spaces, markup, accents, Chinese and right-to-left script, and 30
    // characters without a space.
    const std::array texts{"x", "Ann", "a word of two", "<b>Ünïcødé</b> 漢字 עברית",
                           "0123456789012345678901234567890"};
    Ask(std::string("type ") + texts[Any(texts.size())]);
    if (Any(3) == 0) Ask("key Enter");
}

// Server and client are both moved by 86400 seconds, so that their clocks stay together.
void Roamer::LetADayPass() {
    _game.Server.Control("clock", R"({"seconds":86400})");
    Ask("skip 86400");
}

void Roamer::Pass(double seconds) { Ask("skip " + std::to_string(seconds)); }

RandomPlayer::Place Roamer::Observe() {
    Place place = Look();
    _seen.insert(place.Screen);
    if (place.Box != "-") _seen.insert(place.Box);
    return place;
}

// ---- back -------------------------------------------------------------------------------------------------

bool Roamer::PressBack() {
    const Place place = Look();
    const std::vector<Control> reached = Reached();
    // With a box open, a control outside it should be out of reach, apart from back and chat. The
    // place is asked again last, since the box may have changed between the two answers.
    for (const Control& control : reached)
        if (place.Box != "-" && !control.IsBelow(place.Box) && !control.Is("ButtonBack") &&
            !control.Is("ButtonChat") && Look() == place)
            Fail("back would close " + place.Box + " below " + control.Path);
    const auto button =
        std::ranges::find_if(reached, [](const Control& control) { return control.Is("ButtonBack"); });
    const bool isLit = button != reached.end();
    Ask(isLit && Any(2) == 0 ? "tap " + button->Point : "key Escape");
    // Tells whether the button was lit even if Escape was pressed: both have to do the same.
    return isLit;
}

void Roamer::ReturnToMenu() {
    // Rounds in a row that left the place as it was. The first 3 press back, the next 12 try other
    // controls, and at 15 the player gives up.
    int idle = 0;
    Place place = Observe();
    for (int presses = 0; presses < MostPresses && idle < 5 * Patience; ++presses) {
        if (place.Screen == "PanelReady" && place.Box == "-") {
            Ask("wait PanelReady/Content/Menu/Regular 60");  // after a restart the menu needs time
            // the next message may open after the last one has closed
            Pass(1);
            // If something has opened meanwhile, the round goes on and presses back on it.
            if (Observe() == place) return;
        }
        bool isLit = false;
        if (place.Screen == "PanelInGamePauseMenu" && place.Box == "-")
            Ask("tap ButtonMainMenu");  // back would resume the battle
        else if (idle < Patience)
            isLit = PressBack();
        else
            Answer(place);
        Pass(Pause);
        const Place now = Observe();
        // The box is still open but the screen below it has changed, so back acted on the wrong
        // one.
        if (now.Box == place.Box && now.Box != "-" && now.Screen != place.Screen)
            Fail("back has gone past " + now.Box + " from " + place.Screen + " to " + now.Screen);
        idle = now == place ? idle + 1 : 0;
        // Judges the third press without effect; single ones are forgiven, as the client may be
        // busy.
        if (isLit && idle == Patience) Fail("back is lit and does nothing: " + now.Screen + " " + now.Box);
        place = now;
    }
    Fail("no way back from " + place.Screen + " " + place.Box);
}

// Called when back has changed nothing: taps any control of the open box, or of the screen if no box is open.
void Roamer::Answer(const Place& place) {
    std::vector<Control> ways = Reached();
    std::erase_if(ways, [&](const Control& control) {
        return LeadsOut(control.Path) || control.Is("ButtonBack") ||
               (place.Box != "-" && !control.IsBelow(place.Box));
    });
    // With no way left nothing is tapped, and the caller's idle count goes on. Any(0) would divide
    // by zero.
    if (!ways.empty()) Ask("tap " + ways[Any(ways.size())].Point);
}

// Button is the end of a control's path, from a whole name on: "ButtonRaids" does not match a path
// that ends in "ButtonRaids/Button". Opens is what has to appear after the tap.
const std::vector<Roamer::Way>& Roamer::Ways() {
    static const std::vector<Way> ways = {
        {"Campaign/ButtonPlay", "PanelCampaignMap/Content"},
        {"ButtonRaids", "PanelWar/Content"},
        {"ButtonRewards/Button", "PanelRewards/Content"},
        {"ButtonDecks/Button", "PanelDeckManagerSelect/Content"},
        {"ButtonQuests/Button", "PanelQuests/Content"},
        {"ButtonShop/Button", "PanelStoreParent/Header"},
        {"ButtonWorkshop/Button", "PanelCrafting/Content"},
        {"ButtonInventory/Button", "PanelInventory/Content"},
        {"ButtonClan/Button", "PanelClan/Content"},
        {"ButtonNews/Button", "ModalTextBox"},
        {"ButtonOptions/Button", "PanelMainOptions/Content"},
        {"Menu/ButtonFeedback", "ModalFeedback"},
        {"Player/ButtonProfile", "ModalUserClanBox"},
        {"InfoBarCampaign/Gems", "NoMoneyBox"},
        {"Chat/ButtonChat", "ModalChatPanel"},
    };
    return ways;
}

void Roamer::OpenEverything() {
    for (const Way& way : Ways()) {
        // Asked anew for each button, since points may have moved after the last visit.
        const std::vector<Control> reached = Reached();
        const auto button =
            std::ranges::find_if(reached, [&](const Control& control) { return control.Is(way.Button); });
        if (button == reached.end()) {
            if (way.Button == "ButtonRewards/Button") continue;  // no reward waits
            Fail("the menu has no " + way.Button);
        }
        Do("tap " + button->Point + "; skip 1");
        // If a battle waits for the player, the button resumes it.
        const std::string screen = Observe().Screen;
        if (screen != "PanelLoadLevel" && screen != "PanelInGame" && Ask("wait " + way.Opens + " 5") != "ok")
            Fail(way.Button + " does not open " + way.Opens);
        // Also tests the way back from each screen, and brings the next button into reach.
        ReturnToMenu();
    }
}
