#include "play/Journal.h"

#include "base/Call.h"

#include <ranges>

namespace {
constexpr std::size_t LongestList = 2000;
// Reports come without a login, so their size is limited.
constexpr std::size_t LongestReport = 64 << 10, LargestList = 4 << 20;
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
    return {{"requests", Print(_requests)},
            {"effects", Print(_effects)},
            {"repetitions", Print(_repetitions)},
            {"statistics", Print(_statistics)},
            {"errors", Print(_errors)}};
}

void Journal::AddForm(Entries& entries, const Call& call) {
    Json entry{{"uid", call.Int("uid", call.Int("userid"))}, {"v", call.Text("v")}};
    for (const char* key : {"msg", "trace", "stats"})
        if (call.Form.contains(key)) entry[key] = call.FormText(key).substr(0, LongestReport);
    Add(entries, std::move(entry));
}

void Journal::Add(Entries& entries, Json entry) {
    const std::size_t size = entry.Print().size();
    entries.All.emplace_back(std::move(entry), size);
    for (entries.Size += size; entries.All.size() > LongestList || entries.Size > LargestList;) {
        entries.Size -= entries.All.front().second;
        entries.All.pop_front();
    }
}

Json Journal::Print(const Entries& entries) { return Json::ListOf(entries.All | std::views::keys); }
