#pragma once
#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <deque>
#include <map>
#include <mutex>
#include <string>
#include <vector>

// One request after the other, in the order in which they have come. But a caller who has made much work
// lately waits behind those who have made little.
class Turns {
    using Clock = std::chrono::steady_clock;

  public:
    // So many seconds of work are much, where the last one counts most. So many have their turn at once.
    explicit Turns(double much, int places = 1) : _much(much), _free(places) {}
    // So many callers wait for their turn.
    std::size_t InLine() const;

    // It begins when it is made, and ends when it is destroyed.
    class Turn {
      public:
        // Whose turn it is, by all names of the caller: the player's own, and that of the address, which is
        // shared with others. For each that has made much work the caller stands one row further back.
        explicit Turn(Turns& turns, std::vector<std::string> names = {});
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;
        ~Turn();
        // When only now it can be found out whether the caller is who he says. He may have to step back.
        void BelongsTo(std::vector<std::string> names);
        // Between the pieces of a long work: callers who have made less go first.
        void LetOthersGo();

      private:
        void StepBack(std::unique_lock<std::mutex>& lock);

        Turns& _turns;
        std::vector<std::string> _names{};
        double _before = 0;  // what this thread had worked when it began
    };

  private:
    struct Waiting {
        const std::vector<std::string>& Names;
        std::condition_variable Called{};
        bool IsCalled = false;
    };
    struct Use {
        double Seconds = 0;  // those of long ago hardly count
        Clock::time_point Noted{};
    };
    // These need the lock.
    std::size_t RowOf(const std::vector<std::string>& names) const;
    void Wait(std::unique_lock<std::mutex>& lock, const std::vector<std::string>& names);
    void CallNext();
    double Lately(const std::string& name, Clock::time_point now) const;  // seconds of work
    void Note(const std::vector<std::string>& names, double seconds);

    const double _much;
    mutable std::mutex _mutex{};
    int _free;
    std::map<std::size_t, std::deque<Waiting*>> _rows{};  // none of them is empty
    std::map<std::string, Use> _uses{};
    Clock::time_point _nextLook{};
};
