#pragma once
#include "base/Json.h"

#include <deque>
#include <string>
#include <utility>

struct Call;

// The latest requests and reports to the server, for tests and developers. Of a request's values only "a",
// the user and "netID" are kept; of a repeated answer, the user and the number of the question.
class Journal {
  public:
    void AddRequest(const Call& call, bool isCarriedOut);
    void AddStatistics(const Call& call) { AddForm(_statistics, call); }
    void AddError(const Call& call) { AddForm(_errors, call); }
    // The request has changed the player's money or cards. Within one run of a client, each "netID" must have
    // at most one such entry.
    void AddEffect(const Call& call);
    // A client has sent the answer to a question of a battle again.
    void AddRepetition(const Call& call);
    Json Content() const;

  private:
    struct Entries {
        std::deque<std::pair<Json, std::size_t>> All{};  // with the size of each in bytes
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
