#include "engine/app/Driver.h"

#include "engine/app/Finger.h"
#include "engine/app/Loop.h"
#include "engine/core/Answers.h"
#include "engine/core/Clock.h"
#include "engine/core/Completions.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/device/ScriptedVideo.h"
#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/render/Window.h"
#include "engine/ui/PointerEvents.h"
#include "engine/ui/ShowsText.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <map>
#include <optional>
#include <semaphore>
#include <sstream>
#include <thread>
#include <vector>

namespace engine::Driver {
namespace {

#ifndef QUILLVANE_STORE

constexpr double LongestWait = 10;  // seconds that a command waits if it names no time
constexpr int MostFrames = 600;     // most frames that one "skip" runs
constexpr double SkipStep = 0.1;
constexpr double TapTime = 0.05;

std::map<std::string, std::function<std::string()>> answers;  // by question, such as "screen"
std::vector<std::string> lines;                               // the log after the line that "log" found last
double skipped = 0;
std::binary_semaphore answered{0};  // the reading thread waits here until a command has got its answer
std::optional<glm::vec2> held;      // where "press" and "move" have left the finger; empty after "release"

struct Command {
    std::string Verb{}, Rest{};
    std::vector<std::string> Words{};

    // "NAME [seconds]": a name may have blanks.
    std::pair<std::string, double> NameAndSeconds(double otherwise) const {
        if (Words.size() < 2) return {Rest, otherwise};
        char* end = nullptr;
        const double seconds = std::strtod(Words.back().c_str(), &end);
        if (*end != '\0') return {Rest, otherwise};
        std::string name = Rest.substr(0, Rest.rfind(Words.back()));
        while (!name.empty() && name.back() == ' ') name.pop_back();
        return {name, seconds};
    }
    std::optional<std::vector<float>> Numbers(size_t count) const {
        std::vector<float> numbers;
        for (const std::string& word : Words) {
            char* end = nullptr;
            numbers.push_back(std::strtof(word.c_str(), &end));
            if (*end != '\0') return {};
        }
        return numbers.size() == count ? std::optional(numbers) : std::nullopt;
    }
};

Command Parse(const std::string& line) {
    Command command;
    std::istringstream stream(line);
    stream >> command.Verb >> std::ws;
    std::getline(stream, command.Rest);
    std::istringstream words(command.Rest);
    for (std::string word; words >> word;) command.Words.push_back(word);
    return command;
}

void Answer(const std::string& text) {
    std::string one = text;
    std::replace(one.begin(), one.end(), '\n', ' ');
    std::printf("%s\n", one.c_str());
    std::fflush(stdout);
    answered.release();
}

void Touch(InputEvent::Kind what, glm::vec2 at) { Input::Feed({.What = what, .Position = at}); }

// Widgets ignore taps that come too early: waits until a tap at this point counts, for two seconds at most.
Routine Look(glm::vec2 at) {
    constexpr double Longest = 2;
    const double end = Clock::UnscaledTime() + Longest;
    while (Pointer::IsTooSoon(at) && Clock::UnscaledTime() < end) co_await NextFrame();
}

Routine PressAtOnce(glm::vec2 at, double seconds) {
    Touch(InputEvent::Kind::Press, at);
    co_await NextFrame();
    const bool isHeard = Pointer::MayClick();
    co_await RealSeconds(seconds);
    Touch(InputEvent::Kind::Release, at);
    co_await NextFrame();
    co_await NextFrame();
    Answer(isHeard ? "ok" : "ok too early");
}

Routine PressFor(glm::vec2 at, double seconds) {
    RoutineHandle looking = StartRoutine(Look(at));
    co_await looking;
    StartRoutine(PressAtOnce(at, seconds));
}

Routine Slide(glm::vec2 from, glm::vec2 to) {
    constexpr int Steps = 12;
    for (int i = 1; i <= Steps; ++i) {
        co_await NextFrame();
        Touch(InputEvent::Kind::Move, from + (to - from) * (static_cast<float>(i) / Steps));
    }
    co_await NextFrame();
}

Routine Drag(glm::vec2 from, glm::vec2 to) {
    Touch(InputEvent::Kind::Press, from);
    RoutineHandle sliding = StartRoutine(Slide(from, to));
    co_await sliding;
    Touch(InputEvent::Kind::Release, to);
    co_await NextFrame();
    co_await NextFrame();
    Answer("ok");
}

Routine Move(glm::vec2 from, glm::vec2 to) {
    RoutineHandle sliding = StartRoutine(Slide(from, to));
    co_await sliding;
    Answer("ok");
}

Routine PutDown(glm::vec2 at) {
    RoutineHandle looking = StartRoutine(Look(at));
    co_await looking;
    Touch(InputEvent::Kind::Press, at);
    co_await NextFrame();
    co_await NextFrame();
    Answer("ok");
}

Routine LiftUp(glm::vec2 at) {
    Touch(InputEvent::Kind::Release, at);
    co_await NextFrame();
    co_await NextFrame();
    Answer("ok");
}

// A time limit in seconds of the client's clock. It stands still while a server's answer is awaited: a busy
// machine fails no command.
class Patience {
  public:
    explicit Patience(double seconds) : _left(seconds) {}
    // Call it once in each frame.
    bool Ends() {
        if (!Answers::AreUnderWay()) _left -= static_cast<double>(Clock::UnscaledDelta());
        return _left < 0;
    }

  private:
    double _left;
};

Routine WaitFor(std::string name, bool there, double seconds) {
    Patience patience(seconds);
    while ((Object::FindActive(name) != nullptr) != there) {
        if (patience.Ends()) {
            Answer("error " + name + (there ? " did not come" : " is still there"));
            co_return;
        }
        co_await NextFrame();
    }
    Answer("ok");
}

// Removes the first line of the log with this text and all lines before it. Returns that line.
std::optional<std::string> TakeLogLine(const std::string& text) {
    const auto line = std::find_if(lines.begin(), lines.end(), [&](const std::string& each) {
        return each.find(text) != std::string::npos;
    });
    if (line == lines.end()) return {};
    std::string found = *line;
    lines.erase(lines.begin(), line + 1);
    return found;
}

Routine WaitForLog(std::string text, double seconds) {
    Patience patience(seconds);
    std::optional<std::string> found = TakeLogLine(text);
    while (!found && !patience.Ends()) {
        co_await NextFrame();
        found = TakeLogLine(text);
    }
    Answer(found ? "ok " + *found : "error the log has no line with \"" + text + "\"");
}

Routine AnswerSoon() {
    co_await NextFrame();
    co_await NextFrame();
    Answer("ok");
}

void Tap(const std::string& name, double seconds, bool looks = true) {
    const Object* object = Object::FindActive(name);
    const std::optional<glm::vec2> point = object ? Finger::PointOf(*object) : std::nullopt;
    if (!point) return Answer("error there is no " + name);
    if (const std::string covered = Finger::Covered(*object, *point); !covered.empty())
        return Answer("error " + covered);
    StartRoutine(looks ? PressFor(*point, seconds) : PressAtOnce(*point, seconds));
}

void Press(const Command& command) {
    const bool hold = command.Verb == "hold", looks = command.Verb != "poke";
    if (const auto at = command.Numbers(hold ? 3 : 2)) {
        const glm::vec2 point((*at)[0], (*at)[1]);
        const double seconds = hold ? (*at)[2] : TapTime;
        StartRoutine(looks ? PressFor(point, seconds) : PressAtOnce(point, seconds));
        return;
    }
    if (!hold) return Tap(command.Rest, TapTime, looks);
    const auto [name, seconds] = command.NameAndSeconds(1);
    Tap(name, seconds);
}

// Runs "press", "move" or "release". While the finger is down, "tap", "poke", "hold", "drag" and another
// "press" are refused; all other commands are allowed.
void Hold(const Command& command) {
    const bool isPress = command.Verb == "press";
    if (isPress == held.has_value())
        return Answer(isPress ? "error the finger is down" : "error nothing is pressed");
    if (command.Verb == "release") {
        StartRoutine(LiftUp(*std::exchange(held, {})));
        return;
    }
    const auto at = command.Numbers(2);
    const Object* object = at ? nullptr : Object::FindActive(command.Rest);
    const std::optional<glm::vec2> to = at       ? glm::vec2((*at)[0], (*at)[1])
                                        : object ? Finger::PointOf(*object)
                                                 : std::nullopt;
    if (!to) return Answer("error there is no " + command.Rest);
    if (const std::string covered = isPress && object ? Finger::Covered(*object, *to) : ""; !covered.empty())
        return Answer("error " + covered);
    StartRoutine(isPress ? PutDown(*to) : Move(*held, *to));
    held = to;
}

// Saves a screenshot once the frame is drawn, with all changes of its late steps.
Routine Shoot(std::string file) {
    co_await FrameDrawn();
    Answer(Window::Instance().SavePng(file) ? "ok" : "error " + file + " can't be written");
}

Routine AnswerStale() {
    co_await FrameDrawn();
    Window& window = Window::Instance();
    const int frames = window.DrawnFrames();
    const Bitmap seen = window.ReadShown();
    window.Uncover();
    window.DrawFrame();
    const Bitmap fresh = window.ReadShown();
    int stale = 0;
    for (int y = 0; y < seen.Height(); ++y)
        for (int x = 0; x < seen.Width(); ++x) stale += seen.At(x, y) != fresh.At(x, y);
    Answer(fmt::format("ok {} {}", stale, frames));
}

// Sends the event that the system sends when the player minimises or restores the window.
void TellWindow(uint8_t event) {
    SDL_Event told{};
    told.type = SDL_WINDOWEVENT;
    told.window.event = event;
    SDL_PushEvent(&told);
    Answer("ok");
}

std::string Show(glm::vec2 point) { return fmt::format("{:.0f} {:.0f}", point.x, point.y); }

void AnswerControls() {
    std::string list = "ok";
    for (const Finger::Reached& each : Finger::Controls())
        list += (list.size() > 2 ? "; " : " ") + each.Path + " " + Show(each.Middle);
    Answer(list);
}

void AnswerRooms() {
    std::string list = "ok";
    for (const Finger::Room& each : Finger::Rooms())
        list += fmt::format("{} {} {:.2f}{} {:.2f}{}", list.size() > 2 ? ";" : "", each.Path, each.Size.x,
                            each.IsTightAcross ? "|" : "", each.Size.y, each.IsTightDown ? "|" : "");
    Answer(list);
}

void AnswerPlace(const std::string& name) {
    const Object* object = Object::FindActive(name);
    const std::optional<glm::vec2> point = object ? Finger::PointOf(*object) : std::nullopt;
    Answer(point ? "ok " + Show(*point) : "error there is no " + name);
}

Routine HoldKeys(std::vector<Key> keys) {
    for (const Key key : keys) Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = key});
    co_await NextFrame();  // all keys are held together for a frame
    for (const Key key : keys) Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = key});
    co_await NextFrame();
    co_await NextFrame();
    Answer("ok");
}

// Presses the keys of a name such as "Enter" or "LeftControl+G" together.
void PressKeys(const std::string& names) {
    std::vector<Key> keys;
    std::istringstream list(names);
    for (std::string name; std::getline(list, name, '+');) {
        keys.push_back(EnumFromName(name, Key::None));
        if (keys.back() == Key::None) return Answer("error there is no key " + name);
    }
    StartRoutine(HoldKeys(std::move(keys)));
}

void Run(const Command& command) {
    const std::string& verb = command.Verb;
    if (held && (verb == "tap" || verb == "poke" || verb == "hold" || verb == "drag"))
        return Answer("error the finger is down: release it first");
    if (verb == "wait" || verb == "gone") {
        const auto [name, seconds] = command.NameAndSeconds(LongestWait);
        StartRoutine(WaitFor(name, verb == "wait", seconds));
    } else if (verb == "tap" || verb == "poke" || verb == "hold") {
        Press(command);
    } else if (verb == "at") {
        AnswerPlace(command.Rest);
    } else if (verb == "controls") {
        AnswerControls();
    } else if (verb == "rooms") {
        AnswerRooms();
    } else if (verb == "drag") {
        const auto at = command.Numbers(4);
        if (!at) return Answer("error drag X Y X Y");
        StartRoutine(Drag({(*at)[0], (*at)[1]}, {(*at)[2], (*at)[3]}));
    } else if (verb == "press" || verb == "move" || verb == "release") {
        Hold(command);
    } else if (verb == "type") {
        Input::Feed({.What = InputEvent::Kind::Text, .Text = command.Rest});
        StartRoutine(AnswerSoon());
    } else if (verb == "compose") {
        Keyboard::Compose(command.Rest);
        StartRoutine(AnswerSoon());
    } else if (verb == "key") {
        PressKeys(command.Rest);
    } else if (verb == "text") {
        const Object* object = Object::FindActive(command.Rest);
        const auto* shown = object ? object->GetBelow<ShowsText>() : nullptr;
        Answer(shown ? "ok " + shown->ShownText() : "error there is no text " + command.Rest);
    } else if (verb == "log") {
        const auto [text, seconds] = command.NameAndSeconds(LongestWait);
        StartRoutine(WaitForLog(text, seconds));
    } else if (verb == "skip") {
        const auto seconds = command.Numbers(1);
        if (!seconds || (*seconds)[0] <= 0) return Answer("error skip SECONDS");
        skipped = (*seconds)[0];
    } else if (verb == "video") {
        using Outcome = RewardedVideoService::Outcome;
        const Outcome outcome = EnumFromName(command.Rest, Outcome(-1));
        if (outcome == Outcome(-1)) return Answer("error a video does not end " + command.Rest);
        RewardedVideoService::Use(std::make_unique<ScriptedVideo>(outcome));
        Answer("ok");
    } else if (verb == "shot") {
        if (!Window::Instance().CanDraw()) return Answer("error nothing can be drawn here");
        StartRoutine(Shoot(command.Rest));
    } else if (verb == "stale") {
        StartRoutine(AnswerStale());
    } else if (verb == "paint") {
        const Painting painting = EnumFromName(command.Rest, Painting(-1));
        if (painting == Painting(-1)) return Answer("error nothing is painted " + command.Rest);
        Window::Instance().SetPainting(painting);
        Answer("ok");
    } else if (verb == "minimise" || verb == "restore") {
        TellWindow(verb == "minimise" ? SDL_WINDOWEVENT_MINIMIZED : SDL_WINDOWEVENT_RESTORED);
    } else if (verb == "quit") {
        // The script goes on only when the server has answered all that was sent so far.
        Answers::WaitForAll();
        Answer("ok");
        Quit();
    } else if (const auto answer = answers.find(verb); answer != answers.end()) {
        Answer("ok " + answer->second());
    } else {
        Answer("error unknown command " + verb);
    }
}

#endif

}  // namespace

#ifndef QUILLVANE_STORE

void Start() {
    AddLogListener([](const LogLine& line) { lines.push_back(line.Text); });
    // Detached, as nothing can end its blocking read when the process ends.
    std::thread([] {
        for (std::string line; std::getline(std::cin, line);) {
            if (line.find_first_not_of(" \t\r") == std::string::npos) continue;
            const Command command = Parse(line);
            const auto run = [command] {
                if (!Guard("a command", [&] { Run(command); }))
                    Answer("error the client failed: see its log");
            };
            Completions::Post(run, 0);
            answered.acquire();
            if (command.Verb == "quit") return;
        }
        Completions::Post([] { Quit(); }, 0);
    }).detach();
}

bool Skip() {
    if (skipped <= 0) return false;
    const int frames = std::clamp(static_cast<int>(skipped / SkipStep), 1, MostFrames);
    const double step = std::exchange(skipped, 0) / frames;
    for (int i = 0; i < frames; ++i) {
        Answers::WaitForAll();
        World::Instance().Frame(step);
    }
    Answer("ok");
    return true;
}

void Tell(const std::string& question, std::function<std::string()> answer) {
    answers[question] = std::move(answer);
}

#else

void Start() { LogError("This client takes no commands: it was built for a store"); }
bool Skip() { return false; }
void Tell(const std::string&, std::function<std::string()>) {}

#endif

}  // namespace engine::Driver
