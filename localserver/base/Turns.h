#pragma once
#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <deque>
#include <map>
#include <mutex>
#include <string>
#include <vector>

// Lets requests work in the order of their arrival, one or a few at a time. Callers who have caused much work
// lately wait behind those who have caused little.
class Turns {
    using Clock = std::chrono::steady_clock;

  public:
    // `much`: seconds of recent work above which a caller waits longer; older work counts less. `places`: how
    // many requests work at the same time.
    explicit Turns(double much, int places = 1) : _much(much), _free(places) {}
    // The number of callers who wait.
    std::size_t InLine() const;

    // The turn lasts as long as this object.
    class Turn {
      public:
        // Waits for its turn. `names`: the player's, and that of the network address, which others may share.
        // Names that have caused much work wait longer.
        explicit Turn(Turns& turns, std::vector<std::string> names = {});
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;
        ~Turn();
        // Call this when the turn began before the player was known. He may have to wait again.
        void BelongsTo(std::vector<std::string> names);
        // Called between the pieces of a long work: callers who have caused less work go first.
        void LetOthersGo();

      private:
        void StepBack(std::unique_lock<std::mutex>& lock);

        Turns& _turns;
        std::vector<std::string> _names{};
        double _before = 0;  // seconds that this thread had worked when its work was last noted
    };

  private:
    struct Waiting {
        const std::vector<std::string>& Names;
        std::condition_variable Called{};
        bool IsCalled = false;
    };
    struct Use {
        double Seconds = 0;  // seconds of work; halved as each second passes
        Clock::time_point Noted{};
    };
    // Call these with `_mutex` locked.
    std::size_t RowOf(const std::vector<std::string>& names) const;
    void Wait(std::unique_lock<std::mutex>& lock, const std::vector<std::string>& names);
    void CallNext();
    double Lately(const std::string& name, Clock::time_point now) const;  // seconds of work
    void Note(const std::vector<std::string>& names, double seconds);

    const double _much;
    mutable std::mutex _mutex{};
    int _free;
    // Waiting callers, by how many of their names have caused much work; no row is empty.
    std::map<std::size_t, std::deque<Waiting*>> _rows{};
    std::map<std::string, Use> _uses{};
    Clock::time_point _nextLook{};
};
