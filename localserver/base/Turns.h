#pragma once
#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <deque>
#include <map>
#include <mutex>
#include <string>
#include <vector>

// One after the other, in the order in which they have come. But whoever has had much of the time lately
// waits behind whoever has had little.
class Turns {
    using Clock = std::chrono::steady_clock;

  public:
    // So many have their turn at once.
    explicit Turns(int places = 1) : _free(places) {}

    // It begins when it is made, and ends when it is destroyed.
    class Turn {
      public:
        explicit Turn(Turns& turns);
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;
        ~Turn();
        // Whose it is, by all his names: his own, and that of the address which he shares with others. For
        // each that has had much lately he steps back once.
        void BelongsTo(std::vector<std::string> names);

      private:
        Turns& _turns;
        std::vector<std::string> _names{};
        Clock::time_point _since{};
    };

  private:
    struct Waiting {
        std::condition_variable Called{};
        bool IsCalled = false;
    };
    struct Use {
        double Seconds = 0;  // those of long ago hardly count
        Clock::time_point Noted{};
    };
    // These need the lock.
    void Wait(std::unique_lock<std::mutex>& lock, std::size_t row);
    void CallNext();
    double Lately(const std::string& name, Clock::time_point now) const;  // seconds that he has had
    void Note(const std::vector<std::string>& names, Clock::time_point since);

    std::mutex _mutex{};
    int _free;
    std::map<std::size_t, std::deque<Waiting*>> _rows{};  // none of them is empty
    std::map<std::string, Use> _uses{};
    Clock::time_point _nextLook{};
};
