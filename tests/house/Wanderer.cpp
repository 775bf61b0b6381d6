#include "house/Wanderer.h"

#include <algorithm>

namespace {

constexpr int TapsOfATurn = 25;
constexpr double Pause = 0.5;  // seconds after a tap

}  // namespace

std::string Wanderer::Play(int battles, const std::filesystem::path& folder) {
    const std::string fault = Tell(
        [&] {
            SignIn();
            if (_hasBadLine)
                _game.Server.Control("fault", R"({"do":"drop","carriedOut":1,"every":10,"times":1000000})");
            while (_battles <= battles) Step();
        },
        folder);
    return fault.empty() ? fault : "in battle " + std::to_string(_battles) + ": " + fault;
}

void Wanderer::Pass(double seconds) {
    Ask("skip " + std::to_string(seconds));
    for (Rest* rest : {&_sameLine, &_sameBattle}) rest->Seconds += seconds;
}

void Wanderer::Step() {
    Observe();
    Tap(Wanted());
    Pass(Pause);
}

// Fails if nothing has changed for 60 taps and 60 seconds, or only screens and boxes for 300 taps.
void Wanderer::Observe() {
    const Place now = Look();
    const bool same = now.Battle == _place.Battle && now.Turn == _place.Turn && now.Actions == _place.Actions;
    if (!same) _sameBattle = {};
    if (now != _place) _sameLine = {};
    if (now.Turn != _place.Turn) _taps = 0;
    _place = now;
    if (_sameLine.Taps > 60 && _sameLine.Seconds > 60) Fail("stuck");
    if (_sameBattle.Taps > 300) Fail("going in circles");
    if (now.Battle != 0 && now.Battle != _battle) BeginBattle();
}

void Wanderer::BeginBattle() {
    _battle = _place.Battle;
    ++_battles;
    _resigns = Any(10) == 0;
    _lastTurn = 2 + static_cast<int>(Any(8));
    CheckServer();
    CheckLog(_hasBadLine);
}

// The client must not have sent the answer to any question of a battle twice.
void Wanderer::CheckServer() {
    const std::string journal = _game.Server.Control("journal", "{}");
    if (journal.find("\"repetitions\":[]") == std::string::npos) Fail("a question was answered twice");
}

std::vector<Wanderer::Control> Wanderer::Wanted() {
    std::vector<Control> wanted;
    for (const Control& control : Reached()) {
        const bool givesUp = control.Is("ButtonResign") || control.Is("ButtonMainMenu") ||
                             control.Is("ButtonLeave") || (control.Is("ButtonBack") && !IsLost());
        // These buttons don't lead on in a battle, and the tags hide cards that a tutorial points at.
        const bool asksForMore =
            control.Is("ButtonOptions") || control.Is("ButtonChat") || control.Is("ButtonTags");
        if ((_resigns || !givesUp) && !asksForMore) wanted.push_back(control);
    }
    return wanted;
}

// Taps anything for a while, and then what ends the turn: the button, its question, and cards to discard.
void Wanderer::Tap(const std::vector<Control>& reached) {
    const auto find = [&](const char* name) {
        return std::ranges::find_if(reached, [&](const Control& each) { return each.Is(name); });
    };
    const bool ends = ++_taps > TapsOfATurn;
    auto wanted = find("ButtonPlay");
    if (wanted == reached.end()) wanted = find("ButtonEnter");
    // If 20 taps have changed nothing, an open box may want a text: cancels it.
    if (_sameLine.Taps > 20) wanted = find("ButtonCancel");
    for (const char* name : {"ButtonOK", "ButtonSubmit", "ButtonEndTurn"})
        if (ends && wanted == reached.end()) wanted = find(name);
    if (wanted != reached.end() && wanted->Is("ButtonEndTurn") && _place.Turn >= _lastTurn)
        _game.Server.Control("battle", Any(3) == 0 ? R"({"end":"lost"})" : R"({"end":"won"})");

    // In the menu, back would end the game.
    if (IsLost() && _place.Screen != "PanelReady" && Any(2) == 0) wanted = find("ButtonBack");

    // Stays off the chat's button at the right edge.
    std::string point = std::to_string(Any(Width - 60)) + " " + std::to_string(Any(Height));
    const bool isOwnTurn = find("ButtonEndTurn") != reached.end();
    const auto card =
        std::ranges::find_if(reached, [](const Control& each) { return each.IsBelow("CardDisplay"); });
    if (wanted != reached.end())
        point = wanted->Point;
    else if (ends && card != reached.end())  // cards overlap, and the next one covers the middle of most
        point = std::to_string(Width / 4 + Any(Width / 2)) + card->Point.substr(card->Point.find(' '));
    else if (!reached.empty() && Any(isOwnTurn ? 2 : 6) != 0)
        point = reached[Any(reached.size())].Point;
    // The areas of the map are not in the list of controls. The Toll Road is always open.
    if (_place.Screen == "PanelCampaignMap" && _place.Box == "-")
        if (const std::string at = _game.Ask("at Area: The Toll Road (6)"); at.starts_with("ok "))
            point = at.substr(3);
    const bool obeys = IsLost() ? _place.Box == "-" && Any(3) != 0 : Any(2) == 0;
    if (const std::string hint = obeys ? _game.DeckHint() : ""; !hint.empty()) point = hint;
    ++_sameLine.Taps, ++_sameBattle.Taps;
    Ask(Any(10) == 0 ? "hold " + point + " 0.6" : AnyTap() + point);
}
