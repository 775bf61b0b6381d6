#include "house/Wanderer.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

constexpr size_t Width = 1280, Height = 720;
constexpr int TapsOfATurn = 25;
constexpr double Pause = 0.5;      // after a tap
constexpr size_t Remembered = 60;  // commands

[[noreturn]] void Fail(const std::string& what) { throw std::runtime_error(what); }

}  // namespace

std::string Wanderer::Play(int battles, const std::filesystem::path& folder) {
    try {
        SignIn();
        while (_battles <= battles) Step();
        return {};
    } catch (const std::runtime_error& fault) {
        std::string report =
            std::string(fault.what()) + " in battle " + std::to_string(_battles) + ", after\n";
        for (const std::string& command : _last) report += "    " + command + "\n";
        std::filesystem::create_directories(folder);
        _game.Ask("shot " + (folder / "picture.png").string());
        std::filesystem::copy_file(_game.LogFile(), folder / "log",
                                   std::filesystem::copy_options::overwrite_existing);
        return report;
    }
}

std::string Wanderer::Ask(const std::string& command) {
    _last.push_back(command);
    if (_last.size() > Remembered) _last.pop_front();
    std::string answer = _game.Ask(command);
    if (answer.empty()) Fail("the client has died");
    return answer;
}

void Wanderer::Pass(double seconds) {
    Ask("skip " + std::to_string(seconds));
    for (Rest* rest : {&_sameLine, &_sameBattle}) rest->Seconds += seconds;
}

void Wanderer::SignIn() {
    for (const char* command : {"wait MessageBoxInput 240", "skip 1", "tap MessageBoxInput/Panel/Consent/Box",
                                "tap MessageBoxInput/Panel/Buttons/ButtonOK", "wait PanelReady/Content 240"})
        if (const std::string answer = Ask(command); answer != "ok") Fail(answer);
}

void Wanderer::Step() {
    Look();
    Tap(Reached());
    Pass(Pause);
}

// Stuck is who sees nothing change however often he taps, or only boxes that come and go.
void Wanderer::Look() {
    Place now;
    std::string ok;
    std::istringstream(_game.Ask("battle")) >> ok >> now.Screen >> now.Box >> now.Battle >> now.Turn >>
        now.Actions;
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
    CheckLog();
}

// Every question of the battle gets one answer.
void Wanderer::CheckServer() {
    const std::string journal = _game.Server.Control("journal", "{}");
    if (journal.find("\"repetitions\":[]") == std::string::npos) Fail("a question was answered twice");
}

void Wanderer::CheckLog() {
    std::ifstream log(_game.LogFile());
    log.seekg(_logRead);
    for (std::string line; std::getline(log, line);) {
        _logRead += static_cast<std::streamoff>(line.size()) + 1;
        if (line.starts_with("[error]") || line.starts_with("[exception]")) Fail(line);
    }
}

std::vector<Wanderer::Control> Wanderer::Reached() {
    std::vector<Control> reached;
    std::istringstream list(_game.Ask("controls").substr(2));
    for (std::string each; std::getline(list, each, ';');) {
        const size_t y = each.rfind(' '), x = each.rfind(' ', y - 1);
        Control control{each.substr(1, x - 1), each.substr(x + 1)};
        const bool givesUp = control.Is("ButtonResign") || control.Is("ButtonMainMenu") ||
                             control.Is("ButtonLeave") || (control.Is("ButtonBack") && !IsLost());
        // A name, a long press, people and their clans: nothing of the battle. Tags hide a lesson's cards.
        const bool asksForMore =
            control.Is("ButtonOptions") || control.Is("ButtonChat") || control.Is("ButtonTags");
        if ((_resigns || !givesUp) && !asksForMore) reached.push_back(std::move(control));
    }
    return reached;
}

// For a while anything, and then whatever ends the turn: the button, what it asks, and cards to discard.
void Wanderer::Tap(const std::vector<Control>& reached) {
    const auto find = [&](const char* name) {
        return std::ranges::find_if(reached, [&](const Control& each) { return each.Is(name); });
    };
    const bool ends = ++_taps > TapsOfATurn;
    auto wanted = find("ButtonPlay");
    if (wanted == reached.end()) wanted = find("ButtonEnter");
    // A box whose OK leads nowhere wants a text.
    if (_sameLine.Taps > 20) wanted = find("ButtonCancel");
    for (const char* name : {"ButtonOK", "ButtonSubmit", "ButtonEndTurn"})
        if (ends && wanted == reached.end()) wanted = find(name);
    if (wanted != reached.end() && wanted->Is("ButtonEndTurn") && _place.Turn >= _lastTurn)
        _game.Server.Control("battle", Any(3) == 0 ? R"({"end":"lost"})" : R"({"end":"won"})");

    // In the menu it would end the game.
    if (IsLost() && _place.Screen != "PanelReady" && Any(2) == 0) wanted = find("ButtonBack");

    // The chat hangs at the right edge.
    std::string point = std::to_string(Any(Width - 60)) + " " + std::to_string(Any(Height));
    const bool isOwnTurn = find("ButtonEndTurn") != reached.end();
    const auto card = std::ranges::find_if(reached, &Control::IsDisplayed);
    if (wanted != reached.end())
        point = wanted->Point;
    else if (ends && card != reached.end())  // they overlap: most have their middle below the next one
        point = std::to_string(Width / 4 + Any(Width / 2)) + card->Point.substr(card->Point.find(' '));
    else if (!reached.empty() && Any(isOwnTurn ? 2 : 6) != 0)
        point = reached[Any(reached.size())].Point;
    // The places of the map are no controls. This one is always open.
    if (_place.Screen == "PanelCampaignMap" && _place.Box == "-")
        if (const std::string at = _game.Ask("at Area: The Toll Road (6)"); at.starts_with("ok "))
            point = at.substr(3);
    const bool obeys = IsLost() ? _place.Box == "-" && Any(3) != 0 : Any(2) == 0;
    if (const std::string hint = obeys ? _game.DeckHint() : ""; !hint.empty()) point = hint;
    ++_sameLine.Taps, ++_sameBattle.Taps;
    Ask(Any(10) == 0 ? "hold " + point + " 0.6" : "tap " + point);
}
