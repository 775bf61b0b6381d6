/*
 * Plays by text commands and turns the first thing that goes wrong into a report. Ask(), Do() and
 * CheckLog() raise a failure through Fail(), and Tell() catches it and adds the latest commands, a
 * picture and the log. Look() and Reached() ask _game directly, so their queries don't push real
 * steps out of that list.
 */
#include "house/RandomPlayer.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

constexpr size_t Remembered = 60;  // commands that the report of a failure lists

}  // namespace

std::string RandomPlayer::Tell(const std::function<void()>& play, const std::filesystem::path& folder) {
    try {
        play();
        return {};
    } catch (const std::runtime_error& fault) {
        std::string report = std::string(fault.what()) + ", after\n";
        for (const std::string& command : _last) report += "    " + command + "\n";
        std::filesystem::create_directories(folder);
        // Asks _game and not Ask(), which would throw again if the client has died, and the report
        // would be lost.
        _game.Ask("shot " + (folder / "picture.png").string());
        std::filesystem::copy_file(_game.LogFile(), folder / "log",
                                   std::filesystem::copy_options::overwrite_existing);
        return report;
    }
}

void RandomPlayer::Fail(const std::string& what) { throw std::runtime_error(what); }

std::string RandomPlayer::Ask(const std::string& command) {
    _last.push_back(command);
    if (_last.size() > Remembered) _last.pop_front();
    std::string answer = _game.Ask(command);
    if (answer.empty()) Fail("the client has died");
    return answer;
}

void RandomPlayer::Do(const std::string& commands) {
    std::istringstream lines(commands);
    // Blanks before a command are dropped. There must be a command between two semicolons: for
    // blanks alone substr() throws std::out_of_range, which Tell() doesn't catch.
    for (std::string line; std::getline(lines, line, ';');)
        if (const std::string answer = Ask(line.substr(line.find_first_not_of(" \n")));
            !answer.starts_with("ok"))
            Fail(answer);
}

void RandomPlayer::SignIn() {
    Do("wait MessageBoxInput 240; skip 1; tap MessageBoxInput/Panel/Consent/Box;"
       "tap MessageBoxInput/Panel/Buttons/ButtonOK; wait PanelReady/Content 240");
}

RandomPlayer::Place RandomPlayer::Look() {
    Place now;
    std::string ok;
    std::istringstream(_game.Ask("battle")) >> ok >> now.Screen >> now.Box >> now.Battle >> now.Turn >>
        now.Actions;
    return now;
}

std::vector<RandomPlayer::Control> RandomPlayer::Reached() {
    std::vector<Control> reached;
    std::istringstream list(_game.Ask("controls").substr(2));
    for (std::string each; std::getline(list, each, ';');) {
        // Searched from the end, as names may contain spaces. In " Menu/Play 640 500" x is 10,
        // which gives "Menu/Play" and "640 500".
        const size_t y = each.rfind(' '), x = each.rfind(' ', y - 1);
        reached.push_back({each.substr(1, x - 1), each.substr(x + 1)});
    }
    return reached;
}

void RandomPlayer::CheckLog(bool hasBadLine) {
    std::ifstream log(_game.LogFile());
    log.seekg(_logRead);
    for (std::string line; std::getline(log, line);) {
        // Remembers how far the log has been read, with 1 for the newline, so the next call starts
        // behind this line and doesn't report it twice.
        _logRead += static_cast<std::streamoff>(line.size()) + 1;
        if (hasBadLine && line.find("[HttpClient]") != std::string::npos) continue;
        if (line.starts_with("[error]") || line.starts_with("[exception]")) Fail(line);
    }
}
