#pragma once
#include "base/Json.h"

#include <deque>
#include <string>
#include <utility>

struct Call;

// What has reached the server lately, for tests and for developers. Of a request it holds no value but its
// "a", its user and its number.
class Journal {
  public:
    void AddRequest(const Call& call, bool isCarriedOut);
    void AddStatistics(const Call& call) { AddForm(_statistics, call); }
    void AddError(const Call& call) { AddForm(_errors, call); }
    // It has changed what its player owns: money or cards. Of one number this may happen once in a run.
    void AddEffect(const Call& call);
    // The answer to a question of a battle has come once more.
    void AddRepetition(const Call& call);
    Json Content() const;

  private:
    struct Entries {
        std::deque<std::pair<Json, std::size_t>> All{};  // with the size of each
        std::size_t Size = 0;
    };
    static Json Print(const Entries& entries);
    static void AddForm(Entries& entries, const Call& call);
    static void Add(Entries& entries, Json entry);

    Entries _requests{};
    Entries _effects{};
    Entries _repetitions{};
    Entries _statistics{};
    Entries _errors{};
};
