/*
 * Keeps lists in memory of what clients have asked and reported, which Content returns as one
 * object. New entries go through Add, which bounds each list, so that a long run does not fill the
 * memory.
 */
#include "frame/Journal.h"

#include "base/Call.h"

namespace {
constexpr std::size_t LongestList = 2000;
constexpr std::size_t LongestReport = 64 << 10;  // whoever reports has not signed in
}  // namespace

void Journal::AddRequest(const Call& call, bool isCarriedOut) {
    Add(_requests, {{"page", call.Page},
                    {"a", call.Text("a")},
                    {"uid", call.Int("uid")},
                    {"netID", call.Text("netID")},
                    {"carriedOut", isCarriedOut}});
}

void Journal::AddEffect(const Call& call) {
    Add(_effects, {{"a", call.Text("a")}, {"uid", call.Int("uid")}, {"netID", call.Text("netID")}});
}

void Journal::AddRepetition(const Call& call) {
    Add(_repetitions, {{"uid", call.Int("uid")}, {"question", call.Int("A0blockid")}});
}

Json Journal::Content() const {
    return {{"requests", Json::ListOf(_requests)},
            {"effects", Json::ListOf(_effects)},
            {"repetitions", Json::ListOf(_repetitions)},
            {"statistics", Json::ListOf(_statistics)},
            {"errors", Json::ListOf(_errors)}};
}

// The player's id may come as "uid" or, failing that, "userid". Only those of the three fields
// that were sent are kept, each cut to 65536 bytes.
void Journal::AddForm(Entries& entries, const Call& call) {
    Json entry{{"uid", call.Int("uid", call.Int("userid"))}, {"v", call.Text("v")}};
    for (const char* key : {"msg", "trace", "stats"})
        if (call.Form.contains(key)) entry[key] = call.FormText(key).substr(0, LongestReport);
    Add(entries, std::move(entry));
}

// The 2001st entry pushes out the oldest, so a list holds the latest 2000.
void Journal::Add(Entries& entries, Json entry) {
    entries.push_back(std::move(entry));
    if (entries.size() > LongestList) entries.pop_front();
}
