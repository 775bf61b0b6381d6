#pragma once
#include "house/DrivenClient.h"

#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <random>
#include <string>
#include <utility>
#include <vector>

// What players who tap at random have in common: their random numbers, the controls that a tap reaches, and
// the report of a failure.
class RandomPlayer {
  protected:
    static constexpr size_t Width = 1280, Height = 720;

    struct Control {
        std::string Path{}, Point{};
        bool Is(const std::string& name) const { return Path.ends_with("/" + name); }
        bool IsBelow(const std::string& name) const {
            return Path.find("/" + name + "/") != std::string::npos;
        }
    };
    struct Place {  // the answer of "battle"
        std::string Screen{}, Box{};
        int Battle = 0, Turn = 0, Actions = 0;
        bool operator==(const Place&) const = default;
    };

    explicit RandomPlayer(uint32_t seed, std::vector<std::string> options = {})
        : _game(std::move(options)), _chance(seed) {}

    // Returns what went wrong, or nothing. After a failure the folder has a picture and the client's log.
    std::string Tell(const std::function<void()>& play, const std::filesystem::path& folder);
    [[noreturn]] static void Fail(const std::string& what);

    std::string Ask(const std::string& command);
    void Do(const std::string& commands);  // several commands, with semicolons between them; each has to
                                           // succeed
    void SignIn();
    Place Look();
    std::vector<Control> Reached();
    void CheckLog(bool hasBadLine = false);
    size_t Any(size_t count) { return _chance() % count; }
    // half of the taps don't wait until the target has been visible for a moment
    std::string AnyTap() { return Any(2) == 0 ? "tap " : "poke "; }

    DrivenClient _game;
    std::mt19937 _chance;

  private:
    std::deque<std::string> _last{};  // the latest commands, for the report of a failure
    std::streamoff _logRead = 0;
};
